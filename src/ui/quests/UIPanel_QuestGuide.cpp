/*
 * Points arrows at somebody the hero should go to, or at a door when they aren't in the room. Show
 * clears the view and stops the routine, so it has to come before ShowGoToNpc; SetTarget stores
 * whom to seek. ShowGoToNpc then starts a routine that places the arrows frame by frame. While the
 * panel shows, the clock runs with another fixed step, which Hide puts back.
 */
#include "ui/quests/UIPanel_QuestGuide.h"

#include "app/camera/CameraManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"

REGISTER_COMPONENT(UIPanel_QuestGuide);

namespace {

std::span<MapObject* const> ThingsAroundHero() {
  const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
  if (!room) return {};
  return room->pMapObjects();
}

MapObject* FirstAroundHero(const std::vector<EMapObjectType>& kinds) {
  // The order of the room's list decides, not the distance nor the order of the kinds.
  for (MapObject* thing : ThingsAroundHero())
    if (std::ranges::count(kinds, thing->pType()) > 0) return thing;
  return nullptr;
}

// The house of somebody who lives indoors; for all others, the way out.
std::vector<EMapObjectType> DoorsTowards(EMapObjectType npc) {
  using enum EMapObjectType;
  switch (npc) {
    case Npc_Dwarf_scholar: return {DwarfVil_Scholar_House};
    case InnHost: return {Inn};
    case Npc_Dwarf_barhostess: return {DwarfVil_Pub};
    default: return {Door_To_Village, DwarfVil_Pub_Door, DwarfVil_Scholar_House_Door};
  }
}

void PutAtX(RectTransform& rect, float x) { rect.SetAnchoredPosition({x, rect.AnchoredPosition().y}); }

}  // namespace

void UIPanel_QuestGuide::Show() {
  UIPanel_Base::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnUpdateNpcQuest);
  StopRoutines();
  _gbjGoToNpc->SetActive(false);
}

void UIPanel_QuestGuide::Hide() {
  ObserverSystem::Handler::RemoveListner(this);
  _targetNpc = EMapObjectType::None;
  _gbjGoToNpc->SetActive(false);
  UIPanel_Base::Hide();
  // Comes after the base has hidden the panel, since OnFrame sets the other step whenever IsShow
  // holds.
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
}

void UIPanel_QuestGuide::OnFrame() {
  if (IsShow()) engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
}

void UIPanel_QuestGuide::OnEvent(const ObserverSystem::Msg::Base&) {
  // The content of the news doesn't matter: any that arrives ends the guide, together with the
  // HUD's own cursor if the HUD is showing.
  if (UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_HUD))
    UIPanel_HUD::_Instance()->QuestGuideCoursorSetActive(false);
  Hide();
}

void UIPanel_QuestGuide::SetTarget(EMapObjectType target) {
  _targetNpc = target;
  // A running CoFollowNpc notices another target by itself, as it compares types each frame;
  // `None` has to stop it.
  if (target != EMapObjectType::None) return;
  StopRoutines();
  _gbjGoToNpc_Down->SetActive(false);
  _gbjGoToNpc_Cursors->SetActive(false);
  ShowEdgeArrows(false, false);
}

void UIPanel_QuestGuide::ShowGoToNpc() {
  StopRoutines();
  _gbjGoToNpc_Cursors->SetActive(true);
  StartRoutine(CoFollowNpc());
}

MapObject* UIPanel_QuestGuide::SearchNpc() const {
  if (MapObject* npc = FirstAroundHero({_targetNpc})) return npc;
  if (MapObject* door = FirstAroundHero(DoorsTowards(_targetNpc))) return door;
  EditorDebug::Log(engine::Format("no npc error, _targetNpc = {0}", static_cast<int32_t>(_targetNpc)));
  return nullptr;
}

float UIPanel_QuestGuide::GetScreenWidth() const { return RectTransform::Of(object())->Width(); }

Task<> UIPanel_QuestGuide::CoFollowNpc() {
  ShowEdgeArrows(false, false);
  Ref<MapObject> npc = SearchNpc();
  _gbjGoToNpc->SetActive(bool(npc));
  if (!npc) co_return;
  // Decided once: if what was found lies in another region, the routine ends without placing any
  // arrow.
  const bool is_in_this_village = npc->_region == TheHero().region;
  _gbjGoToNpc_Down->SetActive(is_in_this_village);
  while (is_in_this_village) {
    // A door found instead lacks the target's type, so the search runs again each frame and turns
    // to the person once they are in the room.
    const bool is_found = npc && npc->pType() == _targetNpc && std::ranges::count(ThingsAroundHero(), npc.get()) > 0;
    if (!is_found) npc = SearchNpc();
    if (npc) PointAt(*npc);
    // Whoever talks to somebody has arrived, or is busy.
    _gbjGoToNpc->SetActive(UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_HUD));
    co_await engine::NextFrame();
  }
}

void UIPanel_QuestGuide::PointAt(const MapObject& npc) {
  const Vec2 view = CameraManager::Instance()->pMainCamera().WorldToViewport(npc.object().Position().xy());
  // 0.5 is the middle of the view. With HUD and panel both 1000 wide, a view.x of 1.2 gives x 700
  // and an edge of 500: the right arrow shows, the cursors stop at 500 and the down arrow goes to
  // 700, outside the panel.
  const float x = (view.x - 0.5f) * UIManager::HUDRootRectTransform()->Width();
  const float edge = GetScreenWidth() / 2;
  // Who is being led somewhere isn't told to turn back.
  const Player* hero = Player::Instance();
  const bool is_led = hero && hero->GetCurrentStatePlayer() == EPlayerState::RunTo;
  ShowEdgeArrows(!is_led && x < -edge, !is_led && edge < x);
  PutAtX(*_gbjGoToNpc_Cursors, std::clamp(x, -edge, edge));
  PutAtX(*_gbjGoToNpc_Down, x);
}

void UIPanel_QuestGuide::ShowEdgeArrows(bool left, bool right) {
  _gbjGoToNpc_Left->SetActive(left);
  _gbjGoToNpc_Right->SetActive(right);
}
