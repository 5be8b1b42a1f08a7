/*
 * Plays dungeon runs from the entrance to the result or back to the village, and checks doors,
 * kills, gold, falling, leaving and the use of items. Each test goes in by Enter or EnterStage,
 * which get a stage from the server, prepare DungeonInfo with it, load the scene and wait until
 * the hero can act. After that the test moves him, kills monsters or broadcasts the messages that
 * buttons would send, and lets frames pass with Until or Advance. The state of the run lies in
 * single instances such as DungeonManager, Map and MonsterManager; some are replaced with the
 * scene, others filled anew for the next floor.
 */
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "data/lookups/Items.h"
#include "data/tables/TableManager.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonManager.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/dungeon/TravellingGoblin.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/dungeon/states/DungeonState_Result.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/map/Lantern.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/monsters/MonsterManager.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "server/rules/Buffs.h"
#include "tests/game/OnServer.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/stages/results/UIPanel_StageFailed.h"

namespace {

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// The real dungeon scene on the local server. The hero only does what the test tells it to.
struct DungeonRunTest : OnServer {
  // The dungeon is built from its real layout. The village is no more than an object with a
  // UIManager, since the tests only need to see that the scene has changed and which messages are
  // shown there.
  DungeonRunTest() {
    engine.DefineScene("Dungeon", [this] { engine.Get<engine::LayoutFiles>().Make("Scene_Dungeon"); });
    engine.DefineScene("WorldRegion", [this] { engine.Create("UI").AddComponent<UIManager>(); });
  }

  static Player& player() { return *Player::Instance(); }
  static bool IsSafe() { return player().pBuffs().HasBuff(EBufType::Bf_Invincibility); }
  // There may be no manager while scenes change, so this is also false then and can be used as a
  // condition to wait for.
  static bool IsIn(EDungeonState state) {
    return DungeonManager::Instance() && DungeonManager::Instance()->GetCurrentStateId() == state;
  }

  // Takes the request that enters a stage, so that dungeons, towers and boss rushes share the
  // rest. The order matters: the answer sets the hero's current stage, Init reads it, and the
  // scene is loaded after that.
  void Enter(const auto& ask) {
    ASSERT_EQ(Hear<WebClientRespose>(ask), WebClientRespose::Success);
    ASSERT_TRUE(DungeonInfo::Instance().Init(*hero().current_stage, false, false));
    SceneController::LoadScene("Dungeon");
    Until([] { return Player::Instance(); });
    // Switched off as soon as there is a hero, before the game begins. A test that wants automatic
    // battle must switch it on after entering.
    GameOption::Instance()._isAutoBattle = false;
    UntilPlaying();
  }
  void EnterStage(int32_t dungeon, int32_t stage) {
    Enter([=](auto done) { WebClientController::EnterStage(dungeon, stage, {}, done); });
  }
  void UntilPlaying() {
    Until([] { return IsIn(EDungeonState::Game) && player().IsIdle(); });
  }
  // Also their parts, and those that rise again.
  void KillAll() {
    // Works on a copy of the monsters, since killing may change the original, and takes a new copy
    // in each frame, so that those who have appeared since are killed as well. It ends once nobody
    // in the copy is left standing, at once if there are no monsters.
    Until([] {
      const auto monsters = MonsterManager::Instance()->pMonsters();
      for (const auto& [id, monster] : monsters) monster->Kill(false);
      return std::ranges::all_of(monsters, [](const auto& entry) { return entry.second->IsGone(); });
    });
  }
  // Puts the hero into the room without a walk and sends the message that a change of rooms sends,
  // on which whoever watches the rooms depends. His position stays as it is.
  MapRoom& WalkInto(int32_t room) {
    const int32_t from = player().pRoomID();
    player().SetMapRoom(room);
    Handler::Broadcast(Msg::OnChangeEndedPlayerMapRoom(from, room));
    return *Map::Instance()->GetRoom(room);
  }
  // Into the hero's room.
  LootProp* PutFullChest(int32_t key, int32_t cell) {
    // Spawning takes some frames, so the result is read only when it is done. The key must belong
    // to a LootProp, or the cast throws.
    const auto spawning = MapObjectManager::Instance()->Spawn(key);
    Until([&] { return spawning.Done(); });
    auto& chest = dynamic_cast<LootProp&>(*spawning.Result().value());
    chest.SetMapRoomID_CellID(player().pRoomID(), cell);
    // One item is enough for the chest not to count as empty.
    chest.SetItems({MapObjItemInfo{}});
    return &chest;
  }
  // The text that the player is asked before the game ends now; 0 if it ends at once.
  int32_t QuestionBeforeLeaving() {
    // Held by a shared pointer because the callback may live longer than this function: when a
    // question is asked, it is still waiting after the return.
    const auto has_left = std::make_shared<bool>();
    LeaveRunThen([has_left] { *has_left = true; });
    if (*has_left) return 0;
    const engine::Ref<UIMessageBox> box = engine.FindFirst<UIMessageBox>();
    Until([&] { return box && box->IsShow(); });
    // Stays -1 if the box shows none of the texts below, which differs both from a known question
    // and from the 0 of leaving at once.
    int32_t question = -1;
    for (const int32_t text : {247080, 247084, 1971, 260120, 260121})
      if (IsOnScreen(text)) question = text;
    // Answers the question with the back button, so the run goes on and can be asked about again.
    engine::Start(box->HideByBackButton());
    return question;
  }
  bool IsOnScreen(const std::string& words) {
    return std::ranges::any_of(engine.FindAll<engine::Text>(),
                               [&](const engine::Text* text) { return text->GetText() == words; });
  }
  bool IsOnScreen(int32_t text_key) { return IsOnScreen(TableManager::GetString(text_key)); }
  // Confirms whatever the player is told until the village is there; tells whether that text was among it.
  bool IsToldOnTheWayHome(int32_t text_key) {
    // The text is looked for before the box is closed, and what was found is kept over the frames,
    // because it may be gone long before the village is there.
    bool was_told = false;
    Until([&] {
      was_told |= IsOnScreen(text_key);
      auto* box = engine.FindFirst<UIMessageBox>();
      if (box && box->IsShow()) engine::Start(box->HideByBackButton());
      return engine.SceneName() == "WorldRegion";
    });
    WebClientController::ReloadBelongings();  // as the real village does: loot of a run that was never reported is lost
    return was_told;
  }
};

TEST_F(DungeonRunTest, DoorsHoldTheHeroUntilTheRoomIsClearAndTheClearIsReported) {
  EnterStage(6000, 1);
  const float clears = hero().GetStageClearCount(6000, 1);
  const int64_t gold = hero().gold;
  // Takes the room of the first monster, because a room with somebody in it is what locks its
  // doors.
  const MapRoom& room = WalkInto(MonsterManager::Instance()->pMonsters().begin()->second->pRoomID());
  EXPECT_TRUE(std::ranges::all_of(room.pDoors(), &Door::pIsLock));

  KillAll();
  // One frame passes so that the doors can notice that the room is clear.
  engine.Advance(0.01);
  for (const Door* door : room.pDoors())
    EXPECT_EQ(door->pIsLock(), door->pLinkedRoomID() < room.pID() && !room.pIsExtra());
  EXPECT_TRUE(DungeonClearManager::Instance()->GetIsSuccess());

  Until([] { return IsIn(EDungeonState::Result); });  // by the portal that opens under the hero
  // The result page may be there before the server has answered, so the count of clears is waited
  // for by itself.
  Until([&] { return hero().GetStageClearCount(6000, 1) > clears; });
  EXPECT_GT(hero().gold, gold);
}

TEST_F(DungeonRunTest, NobodyIsTakenHomeBeforeHeHasSearchedWhatAQuestSendsHimFor) {
  EnterStage(6000, 1);
  MapObject& sought = *Map::Instance()->GetRoom(0)->pMapObjects().front();
  // An object in the first room is marked as the goal of a quest. As long as it bears the key, the
  // victory must not end the run.
  sought.SetQuestProbeKey(4030);
  KillAll();
  // 1500 frames of 0.01 are fifteen seconds, in which the portal would otherwise have taken the
  // hero away.
  for (int32_t frame = 0; frame < 1500; ++frame) engine.Advance(0.01);
  EXPECT_TRUE(IsIn(EDungeonState::Game));
  sought.SetQuestProbeKey(0);
  Until([] { return IsIn(EDungeonState::Result); });
}

TEST_F(DungeonRunTest, AutomaticBattleTakesAVictoryHomeFromAmongMonstersWhateverChestIsThere) {
  constexpr int32_t kSeeAllRooms = 2, kChest = 401;
  EnterStage(6000, kSeeAllRooms);
  for (const auto& room : Map::Instance()->pRooms()) WalkInto(room->pID());
  const auto monsters = MonsterManager::Instance()->pMonsters();
  // Nobody may die here: the stage is won by seeing its rooms, and the hero has to leave from
  // among living monsters.
  for (const auto& [id, monster] : monsters) monster->pStatus()._hp = INT32_MAX;
  WalkInto(monsters.begin()->second->pRoomID());
  PutFullChest(kChest, 3);
  Until([this] { return engine.FindFirst<DungeonState_Game>()->pClearDungeon(); });
  // The greatest damage there is, dealt after the victory. It must not keep the hero from reaching
  // the result.
  player().Damage(INT32_MAX);
  GameOption::Instance()._isAutoBattle = true;
  Until([] { return IsIn(EDungeonState::Result); });
}

TEST_F(DungeonRunTest, AutomaticBattleThatHasWonOpensNothingThatAsksOrIsCursed) {
  constexpr int32_t kPlatinumChest = 403, kCursedChest = 404;
  EnterStage(6000, 1);
  KillAll();
  // The chests are put there only after the victory, so that automatic battle finds them on its
  // way out. One of them asks the player and the other is cursed.
  const std::array risks{PutFullChest(kPlatinumChest, 3), PutFullChest(kCursedChest, 4)};
  GameOption::Instance()._isAutoBattle = true;
  Until([] { return IsIn(EDungeonState::Result); });
  // Neither opened nor asked about: a question that waits for an answer would also hold up the way
  // home.
  for (const LootProp* chest : risks) EXPECT_FALSE(chest->pIsOpen() || chest->_isAsked);
}

TEST_F(DungeonRunTest, WhoIsSummonedIsNoKillOfItsOwn) {
  constexpr int32_t kPudding = 10001;
  EnterStage(6000, 1);
  const DungeonClearManager& score = *DungeonClearManager::Instance();
  MonsterManager& monsters = *MonsterManager::Instance();
  Monster& caller = *monsters.pMonsters().begin()->second;
  // The last argument ties the newcomer to the monster that called it. Its death must leave the
  // score at 0, while that of the caller raises it to 1.
  const auto summon = monsters.Spawn(kPudding, 1, caller.pRoomID(), 0, 1, true, caller.pClientID());
  Until([&] { return summon.Done(); });
  summon.Result().value()->Kill(false);
  EXPECT_EQ(score.pKill_Cur(), 0);
  caller.Kill(false);
  EXPECT_EQ(score.pKill_Cur(), 1);
}

TEST_F(DungeonRunTest, AQuestCountsNoMonsterThatIsOnlyClearedAway) {
  const engine::LogCapture log;
  EnterStage(6000, 1);
  MonsterStatus& quarry = MonsterManager::Instance()->pMonsters().begin()->second->pStatus();
  // There is no quest with this number, so any attempt to count the monster leaves a complaint in
  // the log, which must stay free of it when the monsters are merely cleared away.
  quarry._questId = 999'999;  // whoever counts it complains
  quarry._questOwnerId = hero().id;
  MonsterManager::Instance()->Clear();
  EXPECT_FALSE(log.Contains("there is no quest"));
}

TEST_F(DungeonRunTest, AGoblinComesToOneRunOutOfEightButNotToBeginners) {
  EnterStage(6000, 1);
  DungeonInfo& run = DungeonInfo::Instance();
  hero().tutorial_complete = true;
  const auto visits = [&](int32_t stage) {
    run._stage_no = stage;
    int32_t count = 0;
    // Goes through 80 seeds, so one in eight makes 10 visits. The seed of the run itself is the
    // counter, since IsOnHisWay takes no arguments and reads the run's state.
    for (run._randomSeed = 0; run._randomSeed < 80; ++run._randomSeed) count += TravellingGoblin::IsOnHisWay();
    return count;
  };
  // The fifth stage is the first of these two that he visits, and even there he waits until the
  // tutorial is complete.
  EXPECT_EQ(visits(4), 0);
  EXPECT_EQ(visits(5), 10);
  hero().tutorial_complete = false;
  EXPECT_EQ(visits(5), 0);
}

TEST_F(DungeonRunTest, TheWayBackOpensToAMonsterThatWasLeftBehind) {
  EnterStage(6000, 1);
  const auto monsters = MonsterManager::Instance()->pMonsters();
  // Spares a monster in the room with the lowest number, so that it is left behind when the hero
  // stands in the last room.
  const Monster* spared =
      std::ranges::min(monsters | std::views::values, {}, [](const auto& monster) { return monster->pRoomID(); }).get();
  // KillAll would take the spared one too, so the loop is written out here. It goes over a copy,
  // as killing may change the monsters' map.
  Until([&] {
    bool are_gone = true;
    for (const auto& [id, monster] : std::map(MonsterManager::Instance()->pMonsters())) {
      if (monster.get() == spared) continue;
      monster->Kill(false);
      are_gone &= monster->IsGone();
    }
    return are_gone;
  });

  const MapRoom& last = *Map::Instance()->pRooms().back();
  ASSERT_NE(last.pID(), spared->pRoomID());
  // Locks the doors by hand and then enters the room, in which nobody is left. The doors back must
  // open as well, though a cleared room usually keeps them shut, for otherwise the spared monster
  // could not be reached.
  for (Door* door : last.pDoors()) door->Lock(true);
  WalkInto(last.pID());
  engine.Advance(0.01);
  EXPECT_TRUE(std::ranges::none_of(last.pDoors(), &Door::pIsLock));
}

TEST_F(DungeonRunTest, TheActionKeyOpensWhatWantsAToolAndSpendsTheBestOne) {
  constexpr int32_t kCursedBox = 404, kGemInBrick = 417, kCurseLifter = 1304, kPlainPick = 1305, kFinePick = 1315;
  for (const int32_t tool : {kCurseLifter, kPlainPick, kFinePick}) Give(tool, 1);
  // Counted after the gift, so the check at the end compares with the number the hero carried into
  // the dungeon.
  const int32_t plain_picks = bags().GetItemCountInInventory(kPlainPick);
  EnterStage(6000, 1);
  for (const auto& [key, tool] : {std::pair{kCursedBox, kCurseLifter}, {kGemInBrick, kFinePick}}) {
    // Leaves nothing else within reach, so that the action key can only mean the thing put there
    // next.
    MapObjectManager::Instance()->DespawnAll();
    const LootProp& thing = *PutFullChest(key, 2);
    player().SetPos(thing.GetPosV2().x, player().GetPosV2().y);
    Handler::Broadcast(Msg::OnBtnAction());
    // Waits for both, as the thing may open and the tool be spent in different frames. For the gem
    // it must be the fine pick that goes, though a plain one is there as well.
    Until([&] { return thing.pIsOpen() && bags().GetItemCountInInventory(tool) == 0; });
    UntilPlaying();
  }
  EXPECT_EQ(bags().GetItemCountInInventory(kPlainPick), plain_picks);
}

TEST_F(DungeonRunTest, ALostReportEndsWithAWordAndInTheVillage) {
  EnterStage(6000, 1);
  // The server answers this request with something that can't be read, so the client never learns
  // how the run ended.
  local->Misbehave("rubbish:/stage/giveup");
  Handler::Broadcast(Msg::OnGiveUpDungeon());
  EXPECT_TRUE(IsToldOnTheWayHome(260100 /* The result got lost on its way. */));
  // Time must run normally again, or the village would inherit the slowed or halted clock of the
  // dungeon.
  EXPECT_EQ(engine.clock.time_scale, 1);
}

TEST_F(DungeonRunTest, WhoLeavesHearsWhatIsLostUntilTheRunHasBeenReported) {
  using namespace WebClientController;
  constexpr int32_t kNothing = 0, kEntry = 247080, kVictory = 260120, kRound = 247084, kTicket = 1971, kClimb = 260121;
  const auto go_home = [this] {
    SceneController::LoadScene("WorldRegion");
    Until([this] { return engine.SceneName() == "WorldRegion"; });
    WebClientController::ReloadBelongings();
  };
  EnterStage(6000, 1);
  // Nothing has been done yet, but the entry is already paid, so leaving is asked about from the
  // start.
  EXPECT_EQ(QuestionBeforeLeaving(), kEntry);
  KillAll();
  EXPECT_EQ(QuestionBeforeLeaving(), kVictory);
  // The page appears when the victory has been reported. After that nothing can be lost, and
  // leaving asks nothing.
  Until([this] { return IsOnScreen(247006 /* Stage cleared! */); });
  EXPECT_EQ(QuestionBeforeLeaving(), kNothing);
  go_home();
  EnterStage(1000, 1);
  // This dungeon goes by rounds: there is nothing to lose until the first monster has fallen, and
  // then it is the round.
  EXPECT_EQ(QuestionBeforeLeaving(), kNothing);
  MonsterManager::Instance()->pMonsters().begin()->second->Kill(false);
  // A kill is counted some frames later, so the question is asked only after that.
  Until([] { return MonsterManager::Instance()->KillCount() > 0; });
  EXPECT_EQ(QuestionBeforeLeaving(), kRound);
  go_home();
  Enter([](auto done) { EnterBossRushStage(done); });
  EXPECT_EQ(QuestionBeforeLeaving(), kTicket);
  go_home();
  Enter([](auto done) { Infinite_EnterStage_Weekly(1, done); });
  EXPECT_EQ(QuestionBeforeLeaving(), kClimb);
}

TEST_F(DungeonRunTest, BootyAndRewardTogetherAreTheGoldThatCame) {
  constexpr int32_t kTwiceTheGold = 26;
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    server::ProlongBuff(world, hero, kTwiceTheGold, server::kHour);
  });
  // Noted before the run, so that the difference at the end contains both the booty picked up and
  // the reward.
  const int64_t gold = hero().gold;
  EnterStage(6000, 1);
  KillAll();
  Until([this] { return IsOnScreen(247006 /* Stage cleared! */); });
  for (int32_t frame = 0; frame < 400; ++frame) engine.Advance(0.01);  // the page comes piece by piece
  int64_t rewarded = 0;
  for (const auto& reward : hero()._last_clear_result->rewards)
    if (reward->id == ItemId::kGold) rewarded += reward->count;
  EXPECT_TRUE(IsOnScreen(engine::Format("{0:N0}", rewarded)));
  // The two numbers on the page must add up to what the purse has gained: if it grew by 1500 and
  // the rewards are 1000, the booty has to read 500. The buff must not be counted twice or left
  // out.
  EXPECT_TRUE(IsOnScreen(engine::Format("{0:N0}", hero().gold - gold - rewarded)));
}

TEST_F(DungeonRunTest, AHeroWhoTriesAgainStandsInTheRoomBefore) {
  EnterStage(6000, 1);
  WalkInto(2);
  // The button is pressed while he lives and released while he lies dead. The release must be
  // noticed in that state too, or he would start running when he gets up.
  Handler::Broadcast(Msg::OnBtnLeft_Down());
  player().Kill(true);
  Until([] { return IsIn(EDungeonState::PlayerDead); });
  Handler::Broadcast(Msg::OnBtnLeft_Up());
  DungeonManager::Instance()->_fsm.ChangeState(EDungeonState::Retry);
  EXPECT_TRUE(player().pStatus().pIsHpMax());
  UntilPlaying();
  // He fell in room 2 and gets up in room 1, with full health.
  EXPECT_EQ(player().pRoomID(), 1);
  EXPECT_EQ(player().pClickedMoveType(), EMoveType::None) << "he runs on, though nobody holds the button any more";
}

TEST_F(DungeonRunTest, ABossWhoHasNotBegunYetGreetsTheHeroWhoGetsUpAgain) {
  constexpr int32_t kLairOfTheSpider = 4;  // who has a way of waiting of its own
  EnterStage(6000, kLairOfTheSpider);
  const Monster& spider = *MonsterManager::Instance()->pBosses().front();
  // The hero falls in the moment he enters the lair, before the spider has begun to fight.
  WalkInto(spider.pRoomID());
  player().Kill(true);
  Until([] { return IsIn(EDungeonState::PlayerDead); });
  // Goes straight back to the game and not by way of Retry, so the hero gets up where he fell and
  // the spider must still make its entrance.
  DungeonManager::Instance()->_fsm.ChangeState(EDungeonState::Game);
  Until([&] { return spider.GetCurrentStateId() == EMonsterState::Spider_Appear; });
}

TEST_F(DungeonRunTest, WhoFallsAsHeSeesTheLastRoomHasWon) {
  constexpr int32_t kSeeAllRooms = 2;
  EnterStage(6000, kSeeAllRooms);
  const float clears = hero().GetStageClearCount(6000, kSeeAllRooms);
  for (const auto& room : Map::Instance()->pRooms()) WalkInto(room->pID());
  // No frame passes between the last room and the fall, so the goal and the death are seen
  // together. The victory must win and be reported.
  player().Kill(true);
  Until([&] { return hero().GetStageClearCount(6000, kSeeAllRooms) > clears; });
}

TEST_F(DungeonRunTest, AGoalThatIsReachedWhileTheHeroLiesFallenOpensThePortalAfterwards) {
  EnterStage(6000, 1);
  const float clears = hero().GetStageClearCount(6000, 1);
  // The first kill is made while the hero lives and the others while he lies fallen, so both kinds
  // have to be in the count below.
  MonsterManager::Instance()->pMonsters().begin()->second->Kill(false);
  Until([] { return MonsterManager::Instance()->KillCount() > 0; });
  player().Kill(true);
  Until([this] {
    const auto* offer = engine.FindFirst<UIPanel_StageFailed>();
    return offer && offer->IsShow();
  });
  KillAll();
  EXPECT_EQ(MonsterManager::Instance()->KillCount(), std::ssize(DungeonInfo::Instance()._monsters)) << "all are paid";
  for (int32_t frame = 0; frame < 200; ++frame) engine.Advance(0.01);  // the HUD has told it to nobody
  // Nobody tells the hero of the goal a second time, so getting up again must itself find that it
  // was reached and open the portal.
  DungeonManager::Instance()->_fsm.ChangeState(EDungeonState::Retry);
  Until([&] { return hero().GetStageClearCount(6000, 1) > clears; });
}

TEST_F(DungeonRunTest, WhoGivesUpOnAGoalThatWasReachedHasWonNothing) {
  EnterStage(6000, 1);
  KillAll();
  player().Kill(true);
  Until([] { return IsIn(EDungeonState::PlayerDead); });
  // What the offer to get up again does when it is declined: the result is shown as a defeat,
  // although the goal of the stage was reached before the fall.
  DungeonManager::Instance()->_fsm.ChangeState(EDungeonState::Result, false, DungeonState_Result::EType::Dead);
  Until([this] { return IsOnScreen(247007 /* Not this time */); });
}

TEST_F(DungeonRunTest, ATowerIsBuiltAnewAroundTheHeroUntilAFloorIsRefused) {
  Enter([](auto done) { WebClientController::Infinite_EnterStage(1, done); });
  // Clears the last room, checks that the way out is open, and sends the message of a hero who
  // goes through it. A linked room below 0 marks a door that leads out of the floor.
  const auto leave_floor = [this] {
    const auto& rooms = Map::Instance()->pRooms();
    const MapRoom& last = WalkInto((*std::ranges::find_if(rooms, &MapRoom::pIsLastRoom))->pID());
    KillAll();
    engine.Advance(0.01);
    EXPECT_TRUE(
        std::ranges::any_of(last.pDoors(), [](Door* door) { return door->pLinkedRoomID() < 0 && !door->pIsLock(); }));
    Handler::Broadcast(Msg::OnEscapeLastRoom());
  };
  // Held over the change of floors to show that the hero is the same object afterwards: the tower
  // is rebuilt around him and the scene is not loaded again.
  const engine::Ref<Player> climber = &player();
  leave_floor();
  UntilPlaying();
  EXPECT_EQ(hero().current_stage->stage_level, 2);
  EXPECT_FALSE(IsSafe());
  EXPECT_EQ(climber, &player());
  EXPECT_TRUE(player().pGbjResource()->IsBelow(Map::Instance()->GetRoom(0)->object()));
  EXPECT_EQ(MonsterManager::Instance()->pMonsters().size(), DungeonInfo::Instance()._monsters.size());
  // The score starts again with each floor; kills carried over from the last one would let the new
  // floor count as cleared too early.
  EXPECT_EQ(DungeonClearManager::Instance()->pKill_Cur(), 0);
  EXPECT_EQ(engine.clock.time_scale, 1);
  for (const Door* reused : Map::Instance()->GetRoom(0)->pDoors()) EXPECT_NEAR(reused->object().Position().z, 0, 20);

  // Spoils the request for the next floor, so this time the way out must end in the village with a
  // word about it.
  local->Misbehave("rubbish:/stage/enter_infinite");
  leave_floor();
  EXPECT_TRUE(IsToldOnTheWayHome(168 /* The way is blocked. */));
}

TEST_F(DungeonRunTest, TheWeeklyTowersExitWantsTheKeyThatAMonsterDrops) {
  Enter([](auto done) { WebClientController::Infinite_EnterStage_Weekly(1, done); });
  // The last monster of the stage's list carries the key, and the uid leads from the list to the
  // monster on the map.
  const std::string& bearer = DungeonInfo::Instance()._monsters.back()->_uid;
  const Monster& monster = *MonsterManager::Instance()->GetMonster(bearer);
  WalkInto(monster.pRoomID());
  // The hero stands where the monster falls, so that he picks the key up without having to walk.
  player().SetPos(monster.GetPosV2());
  KillAll();
  Until([] { return DungeonInfo::Instance()._haveDoorKey; });

  const MapRoom& last = WalkInto((*std::ranges::find_if(Map::Instance()->pRooms(), &MapRoom::pIsLastRoom))->pID());
  const Door& exit = *last.pDoors().back();
  player().SetPos(exit.GetPosV2());
  UntilPlaying();
  // Having the key does not open the exit. It takes the action key in front of the door, and the
  // key is gone on the next floor.
  EXPECT_TRUE(exit.pIsLock());
  Handler::Broadcast(Msg::OnBtnAction());
  Until([] { return IsIn(EDungeonState::NextLevel); });
  UntilPlaying();
  EXPECT_EQ(hero().current_stage->stage_level, 2);
  EXPECT_FALSE(DungeonInfo::Instance()._haveDoorKey);
}

TEST_F(DungeonRunTest, AFieldGoesOnRoundAfterRoundUntilItsLast) {
  DungeonInfo& run = DungeonInfo::Instance();
  // Set before entering, so that the run ends after two rounds.
  run._field_round_max = 2;
  EnterStage(1000, 1);
  KillAll();
  // The round's number may rise before the success is taken back, so both are waited for. Killing
  // earlier would fall into the time between the rounds.
  Until([&] { return run._field_round == 2 && !DungeonClearManager::Instance()->GetIsSuccess(); });
  EXPECT_EQ(MonsterManager::Instance()->pMonsters().size(), run._monsters.size());
  // Three seconds for the counter on the screen to finish counting. It must then stand at exactly
  // the hero's gold.
  for (int32_t frame = 0; frame < 300; ++frame) engine.Advance(0.01);
  EXPECT_TRUE(IsOnScreen(engine::Format("{0:N0}", hero().gold))) << "the counter has run past it";
  EXPECT_FALSE(IsSafe());
  KillAll();
  Until([this] { return engine.SceneName() == "WorldRegion"; });
  // The number is raised once more after the last round, so a limit of two ends at three.
  EXPECT_EQ(run._field_round, 3);
}

TEST_F(DungeonRunTest, AFieldTellsOfALostRoundAndStaysOpenUntilTheHeroLeaves) {
  EnterStage(1000, 1);
  // Both reports are spoiled: that of the round, after which the field stays open, and that of
  // leaving, which must end in the village with a word of its own.
  local->Misbehave("rubbish:/stage/clear_v4, rubbish:/stage/giveup");
  KillAll();
  Until([this] { return IsOnScreen(258000 /* The result of this round got lost */); });
  EXPECT_TRUE(IsIn(EDungeonState::Game));
  Handler::Broadcast(Msg::OnGiveUpDungeon());
  EXPECT_TRUE(IsToldOnTheWayHome(260100 /* The result got lost on its way. */));
}

TEST_F(DungeonRunTest, ABossRushLeadsThroughFourRoomsToTheNextBoss) {
  Enter([](auto done) { WebClientController::EnterBossRushStage(done); });
  ASSERT_EQ(Map::Instance()->pRoomCount(), 4);
  EXPECT_EQ(Map::Instance()->GetRoom(2)->pMonsters().size(), 1u);
  const MapRoom& treasury = *Map::Instance()->GetRoom(3);
  // The treasury holds two objects more than the stage's own list names.
  EXPECT_EQ(treasury.pMapObjects().size(), 2 + DungeonInfo::Instance()._mapObjs.size());
  EXPECT_EQ(treasury.pDoors().back()->pLinkedRoomID(), -1);

  KillAll();
  const engine::Ref<DungeonManager> first = DungeonManager::Instance();
  Handler::Broadcast(Msg::OnReEnterBossRush());
  // The old manager may still be in the Game state when the message is sent. The reference becomes
  // empty when it is gone, so the wait can't be satisfied by the old scene.
  Until([&] { return !first && IsIn(EDungeonState::Game); });
  EXPECT_FALSE(DungeonInfo::Instance()._isReEnter);
}

TEST_F(DungeonRunTest, AnItemThatWouldDoNothingIsNotSpent) {
  constexpr int32_t kHealing = 1001, kStrength = 1021, kStew = 1205, kOil = 1301, kAntidote = 1313;
  for (const int32_t item : {kHealing, kStrength, kStew, kOil, kAntidote}) Give(item, 3);
  EnterStage(6000, 1);
  // Compares the count right after the message, without a frame in between, so the item must be
  // spent or refused at once.
  const auto is_spent = [](int32_t item) {
    const int32_t before = bags().GetItemCountInInventory(item);
    Handler::Broadcast(Msg::OnUseItem(item));
    return bags().GetItemCountInInventory(item) < before;
  };
  // The hero is healthy and not poisoned, so none of these would help. The potion of strength is
  // left out, as it would have an effect even now.
  for (const int32_t item : {kHealing, kStew, kOil, kAntidote}) EXPECT_FALSE(is_spent(item)) << item;

  player().pStatus()._hp = 1;
  player().pBuffs().Add({}, EBufType::Poison, {1, 60, 0}, &player());
  // With one point of health and a poison in his blood, the same items are of use. The strength
  // potion works this time and is refused below while its effect lasts.
  for (const int32_t item : {kStew, kHealing, kAntidote, kStrength}) EXPECT_TRUE(is_spent(item)) << item;
  EXPECT_FALSE(player().pBuffs().HasBuff(EBufType::Poison));
  EXPECT_FALSE(is_spent(kStrength)) << "the same is still working";
}

TEST_F(DungeonRunTest, APotionHealsAsMuchAsItSays) {
  constexpr int32_t kHealing = 1001;
  Give(kHealing, 2);
  EnterStage(6000, 1);
  HeroStatus& status = *player().pHeroStatus();
  status._hp = 1;
  Handler::Broadcast(Msg::OnUseItem(kHealing));
  const float amount = Table_Item_Potion::GetItem(kHealing)->_params[1];
  // The bonus rate is applied to the potion's amount, and the sum is rounded down: 100 with a rate
  // of 0.5 heals 150, so 1 point becomes 151.
  EXPECT_EQ(status._hp, 1 + FloorToInt(amount * (1 + status._hp_potion_rate)));
}

TEST_F(DungeonRunTest, WhateverFitsAQuickSlotIsOfUseToWhoNeedsIt) {
  std::vector<int32_t> items;
  // The list comes from the item table, so an item added there that fits a quick slot is tested
  // without a change here.
  for (const auto* row : Table_Item_Base::_list)
    if (ItemTool::IsAbleToRegQuickSlot(*row)) items.push_back(row->_key);
  Arrange([&](server::World& world, server::HeroRecord& hero) {
    for (const int32_t item : items) server::Give(world, hero, server::MakeItem(world.random, item, 1));
  });
  EnterStage(6000, 1);
  for (const int32_t item : items) {
    // Puts the hero in need of everything again before each item: no effect left over from the one
    // before, hardly any health, no mana, less oil, and the conditions that a remedy could lift.
    player().pBuffs().Clear();
    player().pStatus()._hp = 1;
    player().pHeroStatus()->_mp = 0;
    Lantern::Instance()->SubOil(200, true);
    for (const EBufType need : {EBufType::Poison, EBufType::Blood, EBufType::Burn, EBufType::Bf_Invincibility})
      player().pBuffs().Add({}, need, {1, 60, 0}, &player());

    const int32_t before = bags().GetItemCountInInventory(item);
    // The gift was made on the server, so this makes sure the item is really in the client's bags
    // before its use is judged.
    ASSERT_GT(before, 0) << item;
    Handler::Broadcast(Msg::OnUseItem(item));
    for (int32_t frame = 0; frame < 20; ++frame) engine.Advance(0.01);  // a scroll is read in the hero's next tick
    EXPECT_LT(bags().GetItemCountInInventory(item), before) << item << " is of no use";
    // The next item has to wait until he has finished with this one, as he would not take it while
    // he is busy.
    Until([] { return player().IsIdle(); });
  }
}

}  // namespace
