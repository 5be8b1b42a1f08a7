/*
 * Shows players as markers on a strip, each at a place worked out from the figure's x in the
 * village. Messages about players who come and go add and destroy markers, which are kept by
 * player id, while a scheduled routine moves them. Show starts the listening and the routine, and
 * Hide ends both and clears the markers.
 */
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/hero/Player.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/UIPanel_Base.h"

namespace {

// A strip that shows where along the village's street the hero and the other players are.
class Panel_HUDUserPositionsMinimap final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override {
    UIPanel_Base::Show();
    // Outside the village the panel closes again at once, before it listens or schedules anything.
    if (!IsInVillage()) {
      EditorDebug::Log("Just call in Village Region = 4");
      return Hide();
    }
    ObserverSystem::Handler::RegListner(this, EType::OnAddNetPlayer);
    ObserverSystem::Handler::RegListner(this, EType::OnRemoveNetPlayer);
    // The routine of an earlier Show is stopped first, so that two of them do not place the same
    // markers.
    StopRoutines();
    CallLater(
        "place", 0, [this] { PlaceMarkers(); }, 1);
  }

  void Hide() override {
    UIPanel_Base::Hide();
    StopRoutines();
    // The map is emptied before the markers are destroyed, so it holds no marker that is already
    // gone, and the next Show starts from nothing.
    for (const auto& [id, marker] : std::exchange(_dic_enemy, {})) marker->Destroy();
    ObserverSystem::Handler::RemoveListner(this);
  }

  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    if (msg._type == EType::OnAddNetPlayer) return Add(msg.As<ObserverSystem::Msg::OnAddNetPlayer>().player_id);
    // Only two kinds of message are registered, so what is not an arrival is a departure. An id
    // without a marker gives an empty node and is ignored.
    if (const auto gone = _dic_enemy.extract(msg.As<ObserverSystem::Msg::OnRemoveNetPlayer>().player_id))
      gone.mapped()->Destroy();
  }

  FIELDS(UIPanel_Base, _prefab_enemy, _me, _parent)

 private:
  void Add(int32_t player_id) {
    auto* hero = HeroOrNull();
    // The hero has the marker _me, and a player who is announced twice keeps the first marker.
    if ((hero && hero->id == player_id) || _dic_enemy.contains(player_id)) return;
    _dic_enemy[player_id] = &Instantiate(*_prefab_enemy, _parent.get());
  }

  // Scales the street to the strip: 24 units of x become 400 of width. A figure at x = 6 is put at
  // 6 / 24 * 400 = 100, one at -12 at -200, and 0 is the anchor itself.
  static void Place(SceneObject& marker, const Entity& figure) {
    constexpr float kStreetWidth = 24, kStripWidth = 400;
    RectTransform::Need(marker).SetAnchoredPosition(
        {figure.object().LocalPosition().x / kStreetWidth * kStripWidth, 0});
    marker.SetActive(true);
  }

  void PlaceMarkers() {
    // Players and markers are matched by id, and a player without a marker is passed over.
    for (const Ref<NetPlayer>& other : NetPlayerManager::All())
      if (const auto marker = _dic_enemy.find(other->pUniqueKey()); marker != _dic_enemy.end())
        Place(*marker->second, *other);
    if (const Player* hero = Player::Instance()) Place(*_me, *hero);
  }

  Ref<SceneObject> _prefab_enemy, _me, _parent;
  std::map<int32_t, Ref<SceneObject>> _dic_enemy;  // markers by player id
};
REGISTER_COMPONENT(Panel_HUDUserPositionsMinimap);

}  // namespace
