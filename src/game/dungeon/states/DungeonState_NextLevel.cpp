/*
 * Moves the climb on through one chain of coroutines. Enter pauses the game and starts
 * CoClearStage, which fades the old floor, reports it, asks for the next one and shows the score,
 * then hands over to CoEnterStage. That clears the old floor, plans and builds the new one, and
 * leaves BeginLevel to switch to the Game state after the map's opening animation. The report's
 * answer is kept in _clearResult, which the later steps read without a check, so they may run only
 * after it has arrived. Exit takes back the pause and the HUD stop made by Enter.
 */
#include "game/dungeon/states/DungeonState_NextLevel.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/CameraManager.h"
#include "core/time/TimeScaler.h"
#include "data/PlayedHero.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonMapMaker.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/stages/results/UIPanel_InfiniteDungeonClear.h"

using namespace engine;

namespace {

// Enter pauses and Exit resumes under this one owner. The door's pause has an owner of its own and
// is lifted separately in CoClearStage.
constexpr auto kBetweenLevels = TimeScaler::EPauseOwnerType::DungeonStateNextLevel;
constexpr int32_t kWayIsBlocked = 168, kNoMoreThisWeek = 167;

// The hero and the pets: those who go on to the next floor.
std::vector<Entity*> Climbers() {
  std::vector<Entity*> climbers{Player::Instance()};
  for (const Ref<Pet>& pet : PetManager::Instance()->pPets()) climbers.push_back(pet.get());
  return climbers;
}

void LetHudUpdate(bool updates) {
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) hud->pIsUpdate(updates);
}

}  // namespace

bool DungeonState_NextLevel::IsWeekly() { return Run()._dungeonEndType == EDungeonEndType::Infinite_Weekly_Instance; }

// Asks for the score panel ahead of time and drops the answer; CoShowScore asks again when it
// needs the panel itself.
void DungeonState_NextLevel::OnInited() {
  if (Run().IsTower()) UI().GetPanel(EUIPanelType::Panel_InfiniteDungeonClear);
}

void DungeonState_NextLevel::Enter(const StateParameters&) {
  UI().ClearHUDROOT();
  LetHudUpdate(false);
  StopMusic();
  TimeScaler::Instance()->Pause(kBetweenLevels);
  StartRoutine(CoClearStage());
}

void DungeonState_NextLevel::Exit() {
  if (_panelInfiniteDungeonClear) _panelInfiniteDungeonClear->Hide();
  TimeScaler::Instance()->Resume(kBetweenLevels);
  LetHudUpdate(true);
  DungeonState::Exit();
}

// ---- With the server, while the floor fades away ----

Task<> DungeonState_NextLevel::CoClearStage() {
  using namespace WebClientController;
  co_await AllRequestsDone();
  // The callback gets its own copy of this Job, and finishing that copy is what lets the wait for
  // the fade below go on.
  Job<> faded;
  Map::Instance()->DepthAnimation_Inside(Me().pRoomID(), [faded]() mutable {
    // Only the door's pause ends here; the one taken in Enter still holds the game until Exit.
    TimeScaler::Instance()->Resume(TimeScaler::EPauseOwnerType::Door);
    if (MapRoom* room = Map::Instance()->GetRoom(Me().pRoomID())) room->EnableRenderer(false);
    faded.Finish();
  });

  // Each call makes a new Job and sends the kill count again, so the report can be repeated
  // without reusing an old answer.
  const auto report = [] {
    Job<std::shared_ptr<DBGame_DungeonClear_Result>> answer;
    const auto clear = IsWeekly() ? Infinite_ClearStage_Weekly : Infinite_ClearStage;
    clear(MonsterManager::Instance()->KillCount(), Into(answer), false);
    return answer;
  };
  // Kept in a member because CoShowScore reads its experience and CoEnterStage passes it to
  // ShowGains.
  _clearResult = co_await CoReport<DBGame_DungeonClear_Result>(report);
  if (!_clearResult) co_return;

  // The request runs beside the half second and the fade, so the waits overlap instead of adding
  // up. If, from here, the fade needs 0.8 s and the answer 0.6 s, the score follows after about
  // 0.8 s, not 1.9 s.
  const Job<bool> entry = StartRoutine(CoAskForNextLevel());
  co_await RealSeconds(0.5f);
  co_await faded;
  const bool has_entered = co_await entry;
  // CoAskForNextLevel has already told the player why, so there is nothing more to say here.
  if (!has_entered) co_return;
  co_await CoShowScore();
  co_await CoEnterStage();
}

Task<bool> DungeonState_NextLevel::CoAskForNextLevel() {
  using namespace WebClientController;
  const auto climb = IsWeekly() ? TheHero().tomb_dungeon_weekly : TheHero().tomb_dungeon;
  const auto enter = IsWeekly() ? Infinite_EnterStage_Weekly : Infinite_EnterStage;
  Job<WebClientRespose> entry;
  // The level comes from the player's own record, read after the floor was reported; without a
  // record the request is made with level 0.
  enter(climb ? climb->current_level : 0, Into(entry), false);
  const WebClientRespose answer = co_await entry;
  if (answer == WebClientRespose::Success) co_return true;
  // Only a weekly climb that gets NotAvailable is told that the week is used up; every other
  // refusal gives the general message.
  LeaveWithMessage(IsWeekly() && answer == WebClientRespose::NotAvailable ? kNoMoreThisWeek : kWayIsBlocked);
  co_return false;
}

Task<> DungeonState_NextLevel::CoShowScore() {
  const DBGame_tb_player& record = TheHero();
  const auto now = IsWeekly() ? record.tomb_dungeon_weekly : record.tomb_dungeon;
  const auto before = IsWeekly() ? record.tomb_dungeon_backup_weekly : record.tomb_dungeon_backup;
  // Without both records there is no difference to show. The score is skipped, and the caller
  // still goes on to the next floor.
  if (!now || !before) co_return;
  _panelInfiniteDungeonClear =
      co_await UI().GetPanel<UIPanel_InfiniteDungeonClear>(EUIPanelType::Panel_InfiniteDungeonClear);
  if (!_panelInfiniteDungeonClear) co_return;
  _panelInfiniteDungeonClear->Show();
  // The third value is what this floor added: a total of 1500 after a backup of 1200 gives 300.
  // The first operand is widened so that the subtraction is done in 64 bits.
  _panelInfiniteDungeonClear->Init(now->rank_total_current, now->rank_total,
                                   int64_t{now->current_total} - before->current_total, _clearResult->exp, IsWeekly());
}

// ---- The next floor ----

Task<> DungeonState_NextLevel::CoEnterStage() {
  TearDown();
  Me().ChangeStateWaiting();
  ShowGains(*_clearResult);
  ShowLevelUp();
  if (!TakeCurrentStage()) co_return LeaveWithMessage(kWayIsBlocked);
  // Planning comes before building, and the map must be made before PlaceAtFirstDoor, which needs
  // room 0 and its cells.
  PlanLevel();
  co_await NextFrame();
  co_await DungeonMapMaker::Make({}, false);
  PlaceAtFirstDoor();
  co_await NextFrame();
  co_await MapObjectManager::Instance()->SpawnDungeonObjects();
  co_await NextFrame();
  co_await MonsterManager::Instance()->SpawnMonsters();
  Map::Instance()->DepthAnimation_Outside(0, Bind(this, &DungeonState_NextLevel::BeginLevel));
}

// The map destroys whatever is still in its rooms.
void DungeonState_NextLevel::TearDown() {
  BeginAfresh();
  HitManager::Instance()->Clear();
  MonsterManager::Instance()->Clear();
  MapObjectManager::Instance()->DespawnAll();
  DropItemManager::Instance()->DespawnAll();
  ProjectileManager::Instance()->DespawnAll();
  ColliderEntityManager::Instance()->DespawnAll();
  NetPlayerManager::Instance()->DespawnAll();
  ResourceManager::Instance().DespawnLooseGbj();
  // The climbers are hung under this state's own object, so that they are in no room when the map
  // is cleared below. PlaceAtFirstDoor later puts them into the new room 0.
  for (Entity* climber : Climbers()) {
    climber->RemoveFromMap();
    climber->pRoomID(0);
    climber->object().SetParent(&object());
  }
  Map::Instance()->Clear();
}

void DungeonState_NextLevel::PlanLevel() {
  // The last floor's plan has to go before the map, the monsters and the objects write theirs.
  // Positions are corrected only after all three are planned.
  DungeonSpawnInfo::Instance().Clear();
  DungeonMapMaker::SetSpawnInfos(true);
  MonsterManager::Instance()->SetSpawnInfos(true);
  MapObjectManager::SetSpawnInfos(false);
  MonsterManager::Instance()->CorrectPositionOnObstacle();
  DungeonClearManager::Instance()->Init();
}

void DungeonState_NextLevel::PlaceAtFirstDoor() {
  Map& map = *Map::Instance();
  const MapRoom& room = *Ref(map.GetRoom(0));
  // The cell of the first door is the starting place, for instance cell 42 if that door stands
  // there; a room without doors uses cell 1.
  const Vec2 place = room.GetCellPos(room.pDoors().empty() ? 1 : room.pDoors().front()->pCellID());
  for (Entity* climber : Climbers()) {
    climber->SetMapRoom(0);
    climber->object().SetLocalScale({1, 1, 1});  // it was taken out of a room that had grown
    climber->SetPos(place);
  }
  map.HideAll();
  CameraManager::Instance()->FollowPlayer();
}

// Runs as the callback of the map's opening animation. The hero, set waiting in CoEnterStage,
// becomes idle again, and the change of state comes last because it ends this state and with it
// the pause.
void DungeonState_NextLevel::BeginLevel() {
  Map::Instance()->Show(0, 2);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnDungeonStarted());
  Player& hero = Me();
  hero.ClearInputInfo();
  hero.ReStateOnInited();
  hero.ChangeStateIdle();
  hero.AddNameText();
  pFsm().ChangeState(EDungeonState::Game);
}
