/*
 * Builds an ordinary stage and ends in the Game state; a boss rush is passed on to its own state.
 * Enter makes the managers and plans the spawns, then a routine does the slow work behind the
 * loading screen: it waits for the plan, makes the map, furnishes it, brings the heroes and
 * monsters, and warms up the effects. In a party only the master plans, and the others wait until
 * the plan has arrived. If the party or its room is lost while this is checked, the routine stops
 * after a message that leads to the village.
 */
#include "game/dungeon/states/DungeonState_Enter.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "data/PlayedHero.h"
#include "game/buffs/Buff.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/dungeon/DungeonMapMaker.h"
#include "game/dungeon/EffectPreloader.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/RoomMember.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"
#include "ui/hud/UIPanel_HUD.h"

using namespace engine;

namespace {

// What the loading screen says at each step, as keys of texts, and how it ends. 0 says nothing new.
struct LoadingStory {
  int32_t map = 0, door = 0, monsters = 0, objects = 0, last = 0;
  sound last_sound{};
  float pause_before_last = 0;
};

// A type without a story gets zeros, no sound and no pause; the bar moves on all the same, only
// the text stays.
LoadingStory StoryOf(EDungeonEndType type) {
  switch (type) {
    case EDungeonEndType::Instance:  // "Drawing the map of the dungeon..." to "Lighting your lantern..."
      return {139, 144, 147, 149, 150, sound::Match_Light, 0.4f};
    case EDungeonEndType::Raid1: return {.map = 139, .door = 144, .pause_before_last = 0.4f};
    case EDungeonEndType::Endress:  // "Drawing the map of the field..." to "Planting the trees..."
      return {138, 143, 146, 148};
    case EDungeonEndType::Infinite_Instance:
    case EDungeonEndType::Infinite_Weekly_Instance:  // "Counting the stairs..." to "Footsteps, going down..."
      return {.map = 140, .door = 145, .last = 151, .last_sound = sound::Footsteps};
    default: return {};
  }
}

// At the far end from the first door, and facing it.
void PlaceAtStart(Player& hero, const MapRoom& room) {
  const int32_t cells = room.pCellCount();
  // The start is one cell in from the wall. In a room of 20 cells with the door at 18, 10 < 18
  // puts the hero at cell 1, facing right; with the door at 2 it starts at cell 18, facing left. A
  // room without doors counts as going right.
  const bool goes_right = room.pDoors().empty() || cells / 2 < room.pDoors().front()->pCellID();
  hero.SetPos(room.GetCellPos(goes_right ? 1 : cells - 2));
  hero.SetDirection(goes_right ? 1 : -1);
}

// Gives the hero one of all pets for this run.
void LendPet(Player& hero) {
  const auto& pets = Table_Item_Pet::_list;
  if (pets.size() > 0)
    PetManager::Instance()->Spawn(&hero, pets[Engine::Current().random.Below(pets.size())]->_key, true);
}

}  // namespace

// The order matters: MakeManagers sets the buff ids to 0, so the numbering for a party has to
// follow it, and the managers must exist before spawns are planned. A boss rush leaves before
// anything is made here.
void DungeonState_Enter::Enter(const StateParameters&) {
  engine().clock.time_scale = 1;
  UI().ShowLetterBox();
  if (Run()._dungeonType == EDungeonType::BossRush) return pFsm().ChangeState(EDungeonState::Enter_BossRush);
  MakeManagers();
  NumberAfterPlaceInParty();
  SetSpawnInfo();
  StartRoutine(CoCreateObjects());
}

// Each member of a party has a thousand ids of its own for what it makes.
void DungeonState_Enter::NumberAfterPlaceInParty() {
  const auto* member = Together::IsOn() ? Together::Room().GetMyMemberInfo() : nullptr;
  if (!member) return;
  // The member with index 2 starts at 2000. The ranges stay apart as long as nobody makes more
  // than a thousand of a kind.
  const int32_t first = member->_index * 1000;
  MonsterManager::Instance()->pNewMonsterID(first);
  ProjectileManager::Instance()->pNewProjectileID(first);
  Buff::pNewBuffID(first);
}

// Members who are not the master return at once, without touching the plan that they are to
// receive. The master clears the old one, fills in map, monsters and objects, and corrects the
// monsters' places last, when the obstacles are known. The plan is marked as finished before it is
// sent.
void DungeonState_Enter::SetSpawnInfo() {
  const bool is_party = Together::IsOn();
  if (is_party && !Together::Room().VerifyPartyMarster()) return;
  DungeonSpawnInfo& plan = DungeonSpawnInfo::Instance();
  plan.Clear();
  if (is_party)
    for (const auto& member : Together::Room().pMembers()) plan._positionOrder.push_back(member->_clientID);
  DungeonMapMaker::SetSpawnInfos(false);
  MonsterManager::Instance()->SetSpawnInfos(Run()._dungeonID != DungeonInfo::kTutorialDungeon && Run()._stage_no != 2);
  MapObjectManager::SetSpawnInfos(!is_party && Run()._dungeonEndType == EDungeonEndType::Instance);
  MonsterManager::Instance()->CorrectPositionOnObstacle();
  plan._isFinished = true;
  if (is_party) Together::Tell(&RoomSender::Send_SpawnInfo, plan);
}

Task<> DungeonState_Enter::CoCreateObjects() {
  constexpr int32_t kDailyTower = 900;
  co_await ShowLoading();
  _loadingPanel->ShowTomb(Run()._dungeonID == kDailyTower);
  co_await Seconds(0.2f);
  Say(StoryOf(Run()._dungeonEndType).map);
  co_await Seconds(0.2f);
  const bool has_plan = co_await CoWaitForPlan();
  // The message has been shown already, and reading it leads to the village, so the routine just
  // ends.
  if (!has_plan) co_return;
  co_await DungeonMapMaker::Make({});
  co_await CoFurnishRooms();
  // Asked again, because the party may have broken up during the waits since the plan came.
  if (!IsPartyStillThere(152 /* Your party has left. */)) co_return;
  co_await CoBringHeroes();

  const bool is_first_lesson = !TheHero().tutorial_complete && Run()._dungeonID == DungeonInfo::kFirstField;
  // The monsters are spawned once in either case: here, or at the end of CoWaitForFirstLesson.
  if (!is_first_lesson) co_await MonsterManager::Instance()->SpawnMonsters();
  EffectPreloader effects(*_poolTrans, EffectPreloader::kStage);
  co_await effects.PreloadEffects();
  // Given back before the stage is shown, so that the fight finds them in the pools.
  effects.GiveBack();
  co_await CoShowStage();
  if (is_first_lesson) co_await CoWaitForFirstLesson();
  pFsm().ChangeState(EDungeonState::Game);
}

// Looks once a frame, with no limit of time. The party and its room are checked before the plan,
// so a plan that arrives as the party breaks up is not used. When playing alone the plan is
// finished already, and the first look succeeds.
Task<bool> DungeonState_Enter::CoWaitForPlan() {
  for (;; co_await NextFrame()) {
    if (!IsPartyStillThere(141 /* Your party has broken up. */)) co_return false;
    if (Run()._isPartyEnterd && Together::Room().pGameState() == ENetGameState::NETGAMESTATE_NONE) {
      LeaveWithMessage(142 /* The party room is gone. */);
      co_return false;
    }
    // Takes the mark away as it reads it; otherwise the next stage could start on this old plan.
    if (std::exchange(DungeonSpawnInfo::Instance()._isFinished, false)) co_return true;
  }
}

// Runs that were not entered as a party pass without a look at the connection. On false the
// message is already up, and the caller only has to stop.
bool DungeonState_Enter::IsPartyStillThere(int32_t text_key) {
  if (!Run()._isPartyEnterd || Together::IsOn()) return true;
  LeaveWithMessage(text_key);
  return false;
}

// Moves the bar on exactly four times, as many steps as ShowLoading has set. The short waits leave
// each text on the screen for a moment. The objects are spawned from the plan, so the map must
// have been made.
Task<> DungeonState_Enter::CoFurnishRooms() {
  const LoadingStory story = StoryOf(Run()._dungeonEndType);
  MakeReferees();
  Advance(story.door);
  co_await Seconds(0.2f);
  Advance(story.monsters);
  co_await Seconds(0.2f);
  co_await MapObjectManager::Instance()->SpawnDungeonObjects();
  Advance(story.objects);
  if (story.pause_before_last > 0) co_await Seconds(story.pause_before_last);
  if (story.last_sound != sound::None) GameSoundManager::Instance().PlaySFX(story.last_sound);
  Advance(story.last);
}

Task<> DungeonState_Enter::CoBringHeroes() {
  co_await MakePlayer();
  // In a field the hero is not put into the waiting state.
  if (Run()._dungeonEndType != EDungeonEndType::Endress) Me().ChangeStateWaiting();
  PlaceAtStart(Me(), *Ref(Map::Instance()->GetRoom(0)));
  Run()._useInstantPet ? LendPet(Me()) : SpawnPet();
  if (!Together::IsOn()) co_return;
  for (const auto& member : Together::Room().pMembers()) {
    NetPlayer* avatar = NetPlayerManager::Instance()->GetNetPlayer(member->_clientID);
    // The player's own pet has been spawned above, so its id is passed over, as are members
    // without an avatar.
    if (avatar && member->_clientID != Me().pClientID()) PetManager::Instance()->Spawn(avatar, member->_petID);
  }
}

// The room and the HUD are put up while the loading screen still covers them. During the tutorial
// only what has been explained is shown of the menu; after it, all five items.
Task<> DungeonState_Enter::CoShowStage() {
  using enum UIPanel_HUD::EHudMenuItem;
  ShowFirstRoom();
  co_await UI().ShowPanel(EUIPanelType::Panel_HUD);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnDungeonStarted());
  _loadingPanel->Hide();
  CameraManager::Instance()->ZoomOut(0, 2.5f);
  if (!TheHero().tutorial_complete) co_return ShowMenuOfTutorial();
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance())
    for (const auto item : {HeroInformation, Skill, BattleHome, Shop, Inventory}) hud->ShowHudMenuItem(item, true);
}

// In the first field the hero waits outside, and the monsters come when the guide has said its piece.
Task<> DungeonState_Enter::CoWaitForFirstLesson() {
  constexpr int32_t kStepOfTheFight = 8;
  // Stands the hero 4 units to the left of cell 3.
  Me().SetPos(Map::Instance()->GetPos(Me().pRoomID(), 3) - Vec2{4, 0});
  const Ref<UIPanel_Base> guide = co_await UI().GetPanel(EUIPanelType::Panel_SmartTutorial);
  if (guide) guide->Show();
  // Reaching the eighth step is enough, and so is completing the lesson or the whole tutorial, so
  // that the wait also ends if the steps are skipped.
  const auto has_not_said_it = [] {
    return TheHero().GetTutorialStep(ETutorialMission::FirstField) < kStepOfTheFight &&
           !TheHero().IsTutorialCompleted(ETutorialMission::FirstField) && !TheHero().tutorial_complete;
  };
  while (guide && has_not_said_it()) co_await NextFrame();
  // Also reached at once when there is no guide, so the field does not stay empty.
  co_await MonsterManager::Instance()->SpawnMonsters();
}
