#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "engine/core/SceneObject.h"
#include "records/Player.h"
#include "records/Quest.h"

using namespace ObserverSystem;

namespace {

// Shows an object from the moment on at which the hero is paid for a quest.
class ShownAfterQuest final : public engine::Component, public Listener {
 public:
  void OnEnabled() override {
    Handler::RegListner(this, EType::OnUpdateNpcQuest);
    Refresh();
  }
  void OnDisabled() override { Handler::RemoveListner(this); }
  void OnEvent(const Msg::Base&) override { Refresh(); }

  FIELDS(engine::Component, quest, shown)

 private:
  void Refresh() {
    const auto record = HeroOrNull() ? TheHero().GetNpcQuest(quest) : nullptr;
    shown->SetActive(record && record->is_taken_reward);
  }

  int32_t quest = 0;
  engine::Ref<engine::SceneObject> shown;
};
REGISTER_COMPONENT(ShownAfterQuest);

}  // namespace
