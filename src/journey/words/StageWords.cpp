/*
 * Brings the hero into a stage and through it, either by pressing keys as a player would, by
 * jumping straight to a thing or boss, or by leaving it to automatic battle. Entering asks the
 * server first, then prepares the dungeon from the hero's record, and only then loads the scene.
 * After that the words poll the run's state, the open panels and the room until what they wait for
 * has come. They share the game's own singletons, above all the switch for automatic battle, which
 * many of them change.
 */
#include <iostream>

#include "app/camera/CameraManager.h"
#include "app/scenes/SceneController.h"
#include "core/EnumName.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/core/Finisher.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/monsters/MonsterManager.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"

// Getting into a stage, and through it.
namespace journey {

static void AskToEnter(const Table_Stage_Stage::Values& stage, const WebClientController::EntryCallback& done) {
  using namespace WebClientController;
  // The order of the checks decides: a boss rush is known by its type, whatever its end type, and
  // the two endless kinds by their end type. What remains is entered by dungeon and stage number.
  const auto& dungeon = *Table_Stage_Dungeon::GetItem(stage._dungeon_id);
  if (dungeon._type == EDungeonType::BossRush) return EnterBossRushStage(done);
  if (dungeon._end_type == EDungeonEndType::Infinite_Instance) return Infinite_EnterStage(1, done);
  if (dungeon._end_type == EDungeonEndType::Infinite_Weekly_Instance) return Infinite_EnterStage_Weekly(1, done);
  EnterStage(stage._dungeon_id, stage._stage_no, {}, done);
}

static void EnterByKey(Journey& journey, Arguments key) {
  const auto* stage = Table_Stage_Stage::GetItem(static_cast<int32_t>(key.Number()));
  if (!stage) throw Failure("there is no such stage");
  engine::Job<WebClientRespose> entry;
  // The finisher serves as the callback and completes the job, so the answer can be waited for
  // like anything else.
  AskToEnter(*stage, engine::Finisher(entry));
  journey.Until("the server's answer", [&] { return entry.Done(); });
  const auto& record = TheHero().current_stage;
  // Init runs only after a successful answer, as the second operand is skipped otherwise. It must
  // succeed before the scene is loaded.
  if (entry.Result() != WebClientRespose::Success || !DungeonInfo::Instance().Init(*record, false, false))
    throw Failure("the stage cannot be entered");
  SceneController::LoadScene("Dungeon");
}

// False while there is no manager, so it can be polled before the dungeon's scene is up.
static bool IsRunIn(const std::string& state) {
  return DungeonManager::Instance() && EnumName(DungeonManager::Instance()->GetCurrentStateId()) == state;
}

static void WaitForRunState(Journey& journey, Arguments arguments) {
  const std::string state = arguments.Word();
  journey.Until("the run to be in " + state, [&] { return IsRunIn(state); });
}

// ---- Playing by hand ----

static bool IsAnybodyLeftIn(const MapRoom* room) {
  // No room counts as nobody left, and so does an empty list, for which all_of is true.
  return room && !std::ranges::all_of(room->pMonsters(), &Monster::IsGone);
}

// Picks the door into a side room that has monsters, else the one that leads on, else the way back. Whoever has no key
// passes over what is locked.
static const Door* DoorToTake(const MapRoom& room) {
  // Scores from 2 down to -2. In room 3, a side room 5 with monsters gets 2, the plain room 4 gets
  // 1 and room 2 gets 0, so the hero visits 5 first. Once 5 is cleared it falls to -1, and 4 wins.
  const auto appeal = [&](const Door* door) {
    if (door->pIsLock() && !DungeonInfo::Instance()._haveDoorKey) return -2;
    const MapRoom* behind = Map::Instance()->FindRoom(door->pLinkedRoomID());
    if (!behind) return room.pID() == 0 ? -1 : 1;
    // A lower number means the way back, and is tested before the side rooms, so an earlier side
    // room gets 0 even with monsters in it.
    if (behind->pID() < room.pID()) return 0;
    return !behind->pIsExtra() ? 1 : IsAnybodyLeftIn(behind) ? 2 : -1;
  };
  // The first of equally good doors wins. A door is returned even if all of them score below zero;
  // null means that the room has none.
  return room.pDoors().empty() ? nullptr : std::ranges::max(room.pDoors(), {}, appeal);
}

// Chooses the key that a player would press now: towards the nearest monster or the next door, and there the action.
static engine::Key KeyToPress(const Player& hero, const MapRoom& room) {
  constexpr float kReach = 0.5f;
  const auto way_to = [&](const Entity* other) { return other->GetPosV2().x - hero.GetPosV2().x; };
  const auto towards = [&](const Entity* other) { return way_to(other) < 0 ? engine::Key::Left : engine::Key::Right; };
  const MapObject* here = room.GetCollisionMapObj_WithPlayer();
  if (IsAnybodyLeftIn(&room)) {
    // False sorts before true, so a living monster 3 away comes before a dead one 0.2 away;
    // distance decides only among equals. The list can't be empty here, since somebody is left.
    const Monster* foe = std::ranges::min(room.pMonsters(), {}, [&](const Monster* monster) {
      return std::pair(monster->IsDied(), std::abs(way_to(monster)));
    });
    // The product is negative if the foe is behind: at -0.3 with direction 1 it gives -0.3, so the
    // hero first presses Left to turn round, although the foe is within reach.
    const bool can_strike = std::abs(way_to(foe)) < kReach && way_to(foe) * hero.GetDirection() >= 0;
    return can_strike ? engine::Key::Up : towards(foe);
  }
  const Door* door = DoorToTake(room);
  // Up also serves where there is no door at all. Otherwise the hero walks until the object it
  // touches is the chosen door.
  return !door || door == here ? engine::Key::Up : towards(door);
}

// Where the hero cannot walk on, it strikes at what is in the way.
void PressOneKey(Journey& journey) {
  // Time passes while a key is held, so the hero is kept as a Ref and tested again afterwards. The
  // plain room pointer isn't used after the first Hold.
  const engine::Ref<Player> hero = Player::Instance();
  const MapRoom* room = hero ? hero->FindRoom() : nullptr;
  if (!room) return;
  const float x = hero->GetPosV2().x;
  const engine::Key key = KeyToPress(*hero, *room);
  Hold(journey, key, 0.1);
  // A walk that moved the hero by less than 0.01 counts as blocked.
  if (key != engine::Key::Up && hero && std::abs(hero->GetPosV2().x - x) < 0.01f) Hold(journey, engine::Key::Up);
}

static bool StandsInRoom(const std::string& kind) {
  const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
  return room && std::ranges::any_of(room->pMapObjects(),
                                     [&](const MapObject* thing) { return EnumName(thing->pType()) == kind; });
}

static void PlayByHand(Journey& journey, Arguments arguments) {
  const std::string state = arguments.Word();
  const bool was_automatic = std::exchange(GameOption::Instance()._isAutoBattle, false);
  journey.Until("the keys to bring the run to " + state, [&] {
    // The word may name a state of the run, an open panel or a kind of map object in the hero's
    // room; whichever matches first ends the play.
    if (IsRunIn(state) || std::ranges::count(OpenPanels(), state) > 0 || StandsInRoom(state)) return true;
    const Target finish = FindTarget("Tap to finish");
    // The finishing tap is made only if "Result" is sought; for other goals the hero plays on.
    // Either way the next look decides whether the goal is reached.
    state == "Result" && finish.lack.empty() ? Press(journey, finish.point) : PressOneKey(journey);
    return false;
  });
  GameOption::Instance()._isAutoBattle = was_automatic;
}

static void LimitRounds(Journey&, Arguments count) {
  DungeonInfo::Instance()._field_round_max = static_cast<int32_t>(count.Number());
}

static void LetHeroFall(Journey& journey, Arguments) {
  journey.Until("a hero who can fall", [] { return Player::Instance() && !Player::Instance()->IsDied_EnterPortal(); });
  Player::Instance()->Kill(true);
}

static void PutHeroAt(const MapObject& thing) {
  Player& hero = *Player::Instance();
  hero.SetMapRoom(thing.pRoomID());
  hero.SetPos(thing.GetPosV2());
  Map::Instance()->Show(thing.pRoomID(), 2);
  CameraManager::Instance()->FollowPlayer(false);
}

// Puts the hero before the first thing of that kind, with nobody in the way.
static void SkipToThing(Journey& journey, const std::function<bool(const MapObject&)>& is_sought) {
  GameOption::Instance()._isAutoBattle = false;
  journey.Wait(1);
  for (const auto& entity : MapObjectManager::Instance()->pEntities()) {
    const auto& thing = static_cast<const MapObject&>(*entity);
    if (!is_sought(thing)) continue;
    // Goes over a copy, in case Kill changes the room's list.
    for (Monster* monster : std::vector(thing.FindRoom()->pMonsters())) monster->Kill(true);
    PutHeroAt(thing);
    return journey.Wait(2);
  }
  throw Failure("there is no such thing here");
}

static void SkipToProbe(Journey& journey, Arguments) {
  SkipToThing(journey, [](const MapObject& thing) { return thing.GetQuestProbeKey() != 0; });
}

static void SkipToLoot(Journey& journey, Arguments kind) {
  // The kind is read once into the capture, because the test runs for one thing after another
  // while the argument is there to be taken once.
  SkipToThing(journey, [name = kind.Word()](const MapObject& thing) {
    const auto* prop = dynamic_cast<const LootProp*>(&thing);
    return prop && !prop->pIsOpen() && EnumName(prop->pType()) == name;
  });
}

static void SlayQuestMonsters(Journey& journey, Arguments) {
  GameOption::Instance()._isAutoBattle = false;
  journey.Wait(1);
  // Only monsters of the hero's own quest die, and the others stay. The copy keeps the loop
  // independent of changes to the manager's list.
  for (const auto& entity : std::vector(MonsterManager::Instance()->pEntities()))
    if (auto& monster = static_cast<Monster&>(*entity); monster.pStatus().IsOfOwnQuest()) monster.Kill(true);
}

// ---- Bosses ----

static Monster& TheBoss() {
  const MonsterManager* monsters = MonsterManager::Instance();
  if (!monsters || monsters->pBosses().empty()) throw Failure("there is no boss");
  return *monsters->pBosses().front();
}

static void SkipToBoss(Journey& journey, Arguments) {
  const int32_t boss_room = TheBoss().pRoomID();
  // The first door of the boss's room tells which room lies before it. The door there that leads
  // back is then used through DoDoor, so that the hero enters as through any door instead of being
  // set down beside the boss.
  const MapRoom* before = Map::Instance()->GetRoom(TheBoss().Room()->pDoors().front()->pLinkedRoomID());
  Door* door =
      *std::ranges::find_if(before->pDoors(), [&](const Door* way) { return way->pLinkedRoomID() == boss_room; });
  Player& hero = *Player::Instance();
  PutHeroAt(*door);
  hero.DoDoor(door);
  // The room number alone isn't enough: the hero must also have finished going through the door.
  journey.Until("the hero in the boss's room", [&] { return hero.pRoomID() == boss_room && !hero.IsDoor(); });
}

static void WaitForBossState(Journey& journey, Arguments arguments) {
  const std::string state = arguments.Word();
  journey.Until("the boss to be in " + state, [&] { return EnumName(TheBoss().GetCurrentStateId()) == state; });
}

// Takes a tenth of the present health, not of the maximum: 500 becomes 50, and a second call makes
// it 5.
static void WeakenBoss(Journey&, Arguments) { TheBoss().pStatus().SetHp(TheBoss().pStatus()._hp / 10); }

// Lets automatic battle play to the first end of the run, and prints how it went. In a field that is three rounds.
static void TryStage(Journey& journey, Arguments key) {
  EnterByKey(journey, key);
  // The loop below takes any state but "Game" for the end, so it must not start before the run has
  // reached it.
  journey.Until("the run to begin", [] { return IsRunIn("Game"); });
  DungeonInfo::Instance()._field_round_max = 3;
  GameOption::Instance()._isAutoBattle = true;
  const engine::Clock& clock = journey.engine().clock;
  const double start = clock.time;
  // In the tutorial dungeon the label to tap also counts as the end, even while the state is still
  // "Game".
  const bool waits_for_tap = DungeonInfo::Instance()._dungeonID == DungeonInfo::kTutorialDungeon;
  // Automatic battle goes on neither to the next floor nor to the next boss.
  const bool has_doors_to_take =
      DungeonInfo::Instance().IsTower() || DungeonInfo::Instance()._dungeonType == EDungeonType::BossRush;
  double with_boss = 0;
  float lowest_health = 1;
  journey.Until("the run to end", [&] {
    if (!IsRunIn("Game") || (waits_for_tap && std::ranges::count(Labels(), "Tap to finish") > 0)) return true;
    const Player& hero = *Player::Instance();
    const auto& bosses = MonsterManager::Instance()->pBosses();
    // Adds one frame's time for each look that finds the hero in the first boss's room.
    if (!bosses.empty() && bosses.front()->pRoomID() == hero.pRoomID()) with_boss += clock.frame_time;
    // Keeps the lowest share seen at any look: 30 of 120 gives 0.25, printed as 25 %, even if the
    // hero heals later.
    lowest_health = std::min(
        lowest_health, static_cast<float>(hero.pStatus()._hp) / static_cast<float>(hero.pStatus().pHpMax_Calculated()));
    if (std::ranges::count(OpenPanels(), "Panel_AskEnterBossRush") > 0) return true;
    // It asks before it opens a box of platinum.
    if (UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_MessageBox)) {
      journey.Do("tap _btnConfirm");
      journey.Wait(0.5);
    }
    // Keys are pressed only once the room is empty, so automatic battle does the fighting and this
    // merely walks to the doors.
    if (has_doors_to_take && !IsAnybodyLeftIn(hero.FindRoom())) PressOneKey(journey);
    return false;
  });
  // Won means that health was never seen at zero and the run isn't in "PlayerDead". Stopping at
  // the question about the next boss therefore counts as won too.
  std::cout << engine::Format("{0} after {1:0} s, {2:0} s of them with the boss; health fell to {3:0} %\n",
                              lowest_health > 0 && !IsRunIn("PlayerDead") ? "won" : "lost", clock.time - start,
                              with_boss, lowest_health * 100);
}

AT_START {
  AddShortcut("try-stage", TryStage);
  AddWord("weaken-boss", WeakenBoss);
  AddShortcut("to-probe", SkipToProbe);
  AddShortcut("to-loot", SkipToLoot);
  AddWord("slay-quarry", SlayQuestMonsters);
  AddShortcut("to-boss", SkipToBoss);
  AddWord("boss", WaitForBossState);
  AddShortcut("enter", EnterByKey);
  AddWord("run", WaitForRunState);
  AddWord("fight-on", PlayByHand);
  AddWord("rounds", LimitRounds);
  AddWord("fall", LetHeroFall);
}

}  // namespace journey
