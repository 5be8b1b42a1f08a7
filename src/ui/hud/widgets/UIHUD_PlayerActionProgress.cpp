#include "core/Messages.h"
#include "game/hero/Player.h"
#include "ui/hud/WorldAnchor.h"

namespace {

// A ring over the hero that runs down while it is busy with something. Whoever shows it also takes it away.
class UIHUD_PlayerActionProgress final : public Component, public ObserverSystem::Listener {
 public:
  void OnCreated() override {
    ObserverSystem::Handler::RegListner(this, EType::ShowActionProgress);
    ObserverSystem::Handler::RegListner(this, EType::HideActionProgress);
  }

  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    if (!_ring) return;  // the hero leaves its last state while the scene is torn down
    const bool shows = msg._type == EType::ShowActionProgress && Player::Instance();
    _ring->SetActive(shows);
    KillTweens(*_progress);
    if (!shows) return;
    WorldAnchor(Player::Instance()).Place(RectTransform::Need(object()), "top", {0, 50});
    TweenTo(*_progress, &Image::fill, 0, maxTime).From(1).With(Ease::Linear);
  }

  FIELDS(Component, _ring, _progress)

 private:
  static constexpr float maxTime = 3;  // seconds

  Ref<SceneObject> _ring;
  Ref<Image> _progress;
};
REGISTER_COMPONENT(UIHUD_PlayerActionProgress);

}  // namespace
