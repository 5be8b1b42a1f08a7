// The hero walks to somebody by itself.
#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "game/hero/Player.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/village/RegionManager.h"
#include "game/village/Villagers.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/tutorial/guides/Guides.h"

namespace {

// Where a walk was heading when it had to change the village; that outlives the scene.
struct UnfinishedWalk {
  EMapObjectType _saved_quest_npc_type = EMapObjectType::None;
};
EMapObjectType& SavedNpc() { return engine::Engine::Current().Get<UnfinishedWalk>()._saved_quest_npc_type; }

// Finds the way out of the hero's room, or from outdoors the way into the house of somebody.
MapObject* DoorTowards(EMapObjectType npc, int32_t from_room) {
  using enum EMapObjectType;
  const MapObjectManager& objects = *MapObjectManager::Instance();
  if (from_room == 0)
    return npc == Npc_Dwarf_scholar      ? objects.GetStaticRegionObject(DwarfVil_Scholar_House)
           : npc == Npc_Dwarf_barhostess ? objects.GetStaticRegionObject(DwarfVil_Pub)
           : npc == InnHost              ? objects.GetStaticRegionObject(Inn)
                                         : nullptr;
  for (const EMapObjectType kind : {Door_To_Village, DwarfVil_Pub_Door, DwarfVil_Scholar_House_Door})
    for (MapObject* door : objects.GetStaticRegionObjectAll(kind))
      if (door->pRoomID() == from_room) return door;
  return nullptr;
}

bool IsFreeToWalk() { return RegionManager::Instance() && RegionManager::Instance()->GetState() == ERegionState::Play; }
void PressAction() { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnBtnAction()); }

}  // namespace

Task<> Guide::RunTo(float x) {
  Player::Instance()->RunToPos({x, 0, 0});
  co_await Until([] { return !IsRunningTo(); });
}

// Walks to a door and through it. False if it stays shut.
Task<bool> Guide::PassDoor(Ref<Component> door) {
  if (!door) co_return false;
  const int32_t room = Player::Instance()->pRoomID();
  co_await RunTo(door->object().Position().x);
  PressAction();
  const bool is_through = co_await Comes([&] { return IsFreeToWalk() && Player::Instance()->pRoomID() != room; }, 5);
  co_await Seconds(0.2f);
  co_return is_through;
}

Task<> Guide::COPlayerMoveToNpcForce(EMapObjectType type, bool opens_menu) {
  if (!IsInVillage() || !Player::Instance()) co_return;
  const Ref<MapObject> npc = MapObjectManager::Instance()->GetStaticRegionObject(type);
  if (!npc) {
    const Villager* villager = FindVillager(type);
    if (!villager || villager->village == TheHero().region) co_return;
    SavedNpc() = type;
    co_return MoveToOtherVillage(villager->village);
  }
  co_await Until(IsFreeToWalk);
  _panel_hud->CancelPadEvent();
  const Lock controls = opens_menu ? Lock([](bool) {}) : LockControls();  // a lesson doesn't let go of him
  while (Player::Instance()->pRoomID() != npc->pRoomID()) {
    const bool is_through = co_await PassDoor(DoorTowards(type, Player::Instance()->pRoomID()));
    if (!is_through) co_return;
  }
  // Half a step short, so that neither hides the other; on top of who cannot be spoken to from there.
  const float there = npc->GetPosV2().x, here = Player::Instance()->GetPosV2().x;
  for (const float place : {there + (here < there ? -kHalfStep : kHalfStep), there}) {
    co_await RunTo(place);
    co_await Seconds(0.2f);
    if (!Player::Instance() || _panel_hud->CurrentMapObjecType() == type) break;
  }
  if (Player* hero = Player::Instance()) hero->SetDirection(hero->GetPosV2().x < there ? 1 : -1);
  if (opens_menu) PressAction();
}

void Guide::MoveToOtherVillage(int32_t region) {
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangeRegion(region, 0));
}

void Guide::MoveToSavedNpcForce() {
  const RegionManager* village = RegionManager::Instance();
  if (!village || village->GetState() == ERegionState::ChangeRegion) return;
  if (SavedNpc() != EMapObjectType::None) QuestTrackingStart(std::exchange(SavedNpc(), EMapObjectType::None));
}

// ---- Following a quest ----

void Guide::QuestTrackingStart(EMapObjectType npc) {
  if (!_init_system) return;
  RestartHelperProcess(0);
  if (!TheHero().tutorial_complete) return;  // the missions do their own walking
  _routine_move_to_npc_force = StartRoutine(COPlayerMoveToNpcForce(npc, true));
  if (!_routine_move_to_npc_force.Done()) StartRoutine(CoHeedPlayer());  // else he has left for another village
}

// Who touches the arrows, or opens a screen, has changed his mind.
Task<> Guide::CoHeedPlayer() {
  const auto sees_screen = [] { return Screens().GetShowingTopPanel() != nullptr; };
  co_await Until([&] { return !sees_screen(); });  // the one that sent him is still closing
  for (; !_routine_move_to_npc_force.Done(); co_await NextFrame())
    if (IsRunningTo() && (Player::Instance()->pClickedMoveType() != EMoveType::None || sees_screen()))
      co_return QuestTrackingStop();
}

bool Guide::IsRunningTo() {
  return Player::Instance() && Player::Instance()->GetCurrentStatePlayer() == EPlayerState::RunTo;
}

void Guide::QuestTrackingStart(const Quest* quest) {
  if (!quest || !IsInVillage()) return;
  const QuestStep step = NpcQuestChecker::NextStep(*quest);
  _quest_for_tracking = HasCompleted(quest->_key) ? nullptr : quest;
  if (step.deed == QuestStep::Enter && step.stage_key == 0) return Tell(385 /* That can't be done right now */);
  if (step.deed == QuestStep::Enter || step.deed == QuestStep::Duel)
    return RestartHelperProcess(1);  // the guides point the way over the map
  if (step.npc != EMapObjectType::None) QuestTrackingStart(step.npc);
}

void Guide::ClickQuestTrackingStart(const Quest* quest) {
  processGuide = true;
  QuestTrackingStart(quest);
}

static Task<> CoShowTheWay(Ref<UIManager> panels, int32_t quest_id) {
  const auto guide = co_await panels->GetPanel<Guide>(EUIPanelType::Panel_SmartTutorial);
  if (guide) guide->ClickQuestTrackingStart(Table_NpcQuest::GetItem(quest_id));
}

void Guide::ShowTheWay(const Quest& quest) {
  if (!IsInVillage()) return Tell(654 /* Only in the village */);
  Detach(CoShowTheWay(UIManager::Instance(), quest._key));
}

void Guide::QuestTrackingStop() {
  _routine_move_to_npc_force.Stop();
  if (Player::Instance()) Player::Instance()->ChangeStateIdle(true);
}
