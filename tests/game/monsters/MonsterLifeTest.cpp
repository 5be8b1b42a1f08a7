/*
 * Follows ordinary monsters from arrival to death, and then the rules by which deaths and visited
 * rooms clear a dungeon. A monster runs on its state machine while the tests push it with damage,
 * buffs or distance. At its end the monster manager books the kill, the room drops it from its
 * lists and its object may be reused. The clear conditions build on that count and on broadcast
 * messages, so Begin sets the goal and the planned monsters before it creates the manager that
 * judges them.
 */
#include "engine/core/Log.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/map/drops/DropItemManager.h"
#include "game/monsters/states/MonsterMoves.h"
#include "tests/game/Arena.h"
#include "ui/framework/panels/UIPanel_MonsterInformation.h"

namespace {

using enum EMonsterState;

struct MonsterLifeTest : Arena {
  // Needed before a monster dies, since its drops are put on file there.
  MonsterLifeTest() { engine.Create("Drops").AddComponent<DropItemManager>(); }

  static MonsterManager& monsters() { return *MonsterManager::Instance(); }
  static DungeonInfo::MonsterInfo Planned(std::string uid, int32_t key = kPudding) {
    return {._uid = std::move(uid), ._tableInfo = Table_Character_Monster::GetItem(key), ._level = 1};
  }
  bool Reaches(const Monster& monster, EMonsterState state, float seconds = 10) {
    return PassUntil([&] { return monster.GetCurrentStateId() == state; }, seconds);
  }
};

TEST_F(MonsterLifeTest, ItArrivesHuntsDiesAndDrops) {
  DungeonInfo::MonsterInfo info = Planned("m1");
  // An item with a count of 0 must not drop, so of these two only one may appear.
  info._items = {{._uid = "oil", ._key = 1301, ._count = 1}, {._uid = "none", ._key = 1301, ._count = 0}};
  Monster& monster = *monsters().Spawn(info, 0, 1, 0, 0.5f, true).Result().value();
  monster.SetPos(3.4f, room().GetPos_Bottom());
  // A monster that is still arriving takes no damage, however much it is.
  monster.Damage(1'000'000);
  EXPECT_TRUE(monster.pStatus().pIsHpMax()) << "it is not there yet";
  EXPECT_EQ(monster.GetCurrentStateId(), SpawnDelay);

  ASSERT_TRUE(Reaches(monster, Chase));
  ASSERT_TRUE(Reaches(monster, Skill));
  // It started at 3.4, so a smaller x shows that it has walked towards the hero.
  EXPECT_LT(monster.GetPosV2().x, 3.4f);
  EXPECT_TRUE(PassUntil([&] { return !hero().pStatus().pIsHpMax(); }, 20));

  monster.Damage(1'000'000);
  EXPECT_EQ(DropItemManager::Instance()->pDropItems().size(), 1u);
  EXPECT_TRUE(PassUntil([&] { return monsters().pMonsters().empty(); }));
  EXPECT_TRUE(room().pMonsters().empty());
  // Being struck down and being removed are two steps, and only one of them may book the kill.
  ASSERT_EQ(monsters().pKillInfos_Nor().size(), 1u) << "counted once";
  EXPECT_EQ(monsters().pKillInfos_Nor()[0]._uid, "m1");
}

TEST_F(MonsterLifeTest, ItSleepsWhileTheHeroIsFarAndWandersWhenNear) {
  hero().SetPos(0.3f, room().GetPos_Bottom());
  Monster& monster = MonsterAt(6.5f);
  monster.pFsm().ChangeState(Idle);
  // At a distance of 6.2 it goes from Idle straight to Lock; at 4.5, after the hero's move, it
  // wakes up and wanders.
  EXPECT_EQ(monster.GetCurrentStateId(), Lock);
  hero().SetPos(2, room().GetPos_Bottom());
  EXPECT_TRUE(Reaches(monster, Move, 3));
}

TEST_F(MonsterLifeTest, LeftAloneItHealsUnlessOthersFightItToo) {
  Monster& monster = MonsterAt(5);
  // Leaves the monster without a hero in its room, which is what lets it heal.
  hero().SetMapRoom(1);
  for (const bool is_raid : {false, true}) {
    DungeonInfo::Instance()._dungeonEndType = is_raid ? EDungeonEndType::Raid1 : EDungeonEndType::Instance;
    monster.pStatus().SetHp(1);
    Pass(1);
    // In an ordinary run it must have gained health after a second; in a raid it must still have
    // exactly 1.
    EXPECT_EQ(monster.pStatus()._hp == 1, is_raid);
  }
}

TEST_F(MonsterLifeTest, TheNextLifeOfAPooledMonsterKnowsNothingOfTheLast) {
  DungeonInfo::Instance()._cover_level = 601;  // makes it far stronger
  Monster& first = MonsterAt(5);
  EXPECT_FLOAT_EQ(first.pStatus()._att_rate_phy, 586 * 0.4f);
  // These values are left behind on purpose; the next life must start without them.
  first._skillSelected = first._skills[0];
  first.pStatus()._skillCoolTime = 9;
  first.Despawn();

  DungeonInfo::Instance()._cover_level = 1;
  Monster& second = MonsterAt(5);
  // Only a reused object can show leftovers, so the test first makes sure that it got the same
  // one.
  ASSERT_EQ(&second, &first);
  EXPECT_EQ(second.pStatus()._att_rate_phy, 0);
  EXPECT_EQ(second.pStatus()._skillCoolTime, 0);
  EXPECT_FALSE(second._skillSelected);
}

TEST_F(MonsterLifeTest, OneWithoutABodyCountsAsKilledAndIsNeverFiled) {
  // The table is shared by the whole program, so the row gets its prefab back as soon as the spawn
  // is over.
  auto& row = const_cast<Table_Character_Monster::Values&>(*Table_Character_Monster::GetItem(kPudding));
  const prefab body = std::exchange(row._res, static_cast<prefab>(987654));
  const engine::LogCapture log;
  EXPECT_FALSE(monsters().Spawn(Planned("m1"), 0, 1, 0, 0, false).Result().value());
  row._res = body;
  EXPECT_TRUE(monsters().pMonsters().empty());
  EXPECT_TRUE(room().pMonsters().empty());
  // The monster can never be killed, so it is counted at once; otherwise the run could not be
  // cleared.
  EXPECT_EQ(monsters().KillCount(), 1);
}

TEST_F(MonsterLifeTest, ItRisesOnceAndStaysDeadWithoutItsGift) {
  for (const bool loses_gift : {false, true}) {
    Monster& monster = MonsterAt(6);
    monster.pBuffs().Add({}, EBufType::Ps_Revive, {1, 0.5f}, &monster);
    monster.Kill(true);
    // With the gift on it, it is not gone yet, even if the gift is taken away a moment later.
    EXPECT_FALSE(monster.IsGone());
    if (loses_gift) {
      monster.pBuffs().Remove_WithType(EBufType::Ps_Revive);
    } else {
      ASSERT_TRUE(Reaches(monster, Idle));
      // The value 0.5 given with the buff is the share of its health that it rises with.
      EXPECT_EQ(monster.pStatus()._hp, monster.pStatus()._hp_max / 2);
      monster.Kill(true);
    }
    EXPECT_TRUE(PassUntil([&] { return !monster.pIsSpawned(); }));
  }
  // Three blows were deadly, but the one it rose from does not count.
  EXPECT_EQ(monsters().KillCount(), 2);
}

TEST_F(MonsterLifeTest, APushEndsInTheHoldOfAStun) {
  Monster& monster = MonsterAt(4);
  monster.Knockback(0.72f, 1);
  monster.pBuffs().Add({}, EBufType::Stun, {1, 1}, &hero());
  // The stun does not break off the push: the monster still travels its 0.72 from 4 to 4.72, and
  // only then does the stun hold it.
  EXPECT_EQ(monster.GetCurrentStateId(), Knockback);
  ASSERT_TRUE(Reaches(monster, ControlCC, 0.3f));
  EXPECT_NEAR(monster.GetPosV2().x, 4.72f, 0.001f);
  EXPECT_TRUE(Reaches(monster, Idle, 1.2f));
}

TEST_F(MonsterLifeTest, SkillsAreDrawnByWeightAmongThoseThatAreReady) {
  Monster& monster = MonsterAt(6);
  const int32_t key = monster._skills[0]->_baseInfo->_key;
  monster._skills.clear();
  for (const int32_t weight : {1, 3, 0, 100})
    monster._skills.push_back(std::make_shared<SkillInfo_Monster>(key, weight));
  // The heaviest skill is not ready, so its weight must not enter the draw at all.
  monster._skills[3]->_curCoolTime = -1;
  std::map<int32_t, int32_t> drawn;
  for (int i = 0; i < 400; ++i) ++drawn[MonsterMoves::GetSkillWithWeight(monster)->_weight];
  // The ready weights add up to 4, so of 400 draws about 100 go to weight 1 and 300 to weight 3;
  // weight 0 is never drawn.
  EXPECT_NEAR(drawn[1], 100, 30);
  EXPECT_EQ(drawn[1] + drawn[3], 400);
}

TEST_F(MonsterLifeTest, ItsPanelTellsWhatCountsForItsSkills) {
  Monster& monster = MonsterAt(6);
  monster.pStatus()._att_min_phy = 20;
  // Opens the panel by a click on the monster and reads the values of its attack lines. Lines that
  // are not in use stay in the layout but are inactive, so they are left out.
  const auto attack_lines = [&] {
    Pass(0.2f);
    monster.OnPointerClick({});
    Pass(0.2f);
    std::vector<std::string> values;
    const engine::Ref panel = UIManager::Instance()->GetShowingPanel(EUIPanelType::Panel_MonsterInformation);
    for (const auto& line : panel->object().FindDeep("_attributes_1")->Children())
      if (line->IsActive()) values.push_back(line->FindDeep("_value")->GetComponent<Text>()->GetText());
    return values;
  };
  const auto lines = attack_lines();
  ASSERT_EQ(lines.size(), monster._skills.size() + 4) << "only one kind of pierce";
  // The minimum attack is multiplied by the skill's factor and cut to a whole number, not rounded.
  EXPECT_EQ(lines[0], std::to_string(static_cast<int>(20 * monster._skills[0]->_activeInfo->_att_tot)));
  // The game stands still while the panel is open.
  EXPECT_EQ(engine.clock.time_scale, 0);
  monster._skills.clear();
  EXPECT_TRUE(attack_lines().empty());
}

// ---- What counts towards a clear ----

struct ClearConditionTest : MonsterLifeTest {
  // Gives the run a goal, and so many monsters of that key.
  DungeonClearManager& Begin(DungeonInfo::ClearConditionInfo goal, int32_t count, int32_t key = kPudding) {
    DungeonInfo& run = DungeonInfo::Instance();
    run._clearCondition = goal;
    // All the entries point to the same plan; the tests here need only their number.
    run._monsters.assign(count, std::make_shared<DungeonInfo::MonsterInfo>(Planned("m", key)));
    // A key other than the default is taken for a boss, so the run lists it among its bosses as
    // well.
    if (key != kPudding) run._monsters_bosse = run._monsters;
    return engine.Create("Clear").AddComponent<DungeonClearManager>();
  }
};

TEST_F(ClearConditionTest, TheTargetIsOnlyShownAndTheClearNeedsAll) {
  const auto& score = Begin({._type = EDungeonClearCondition::MonsterKillCount, ._monster_kill_rate = 50}, 7);
  // Half of 7 is 3.5 and is cut to 3, but the run is cleared only after the seventh kill.
  EXPECT_EQ(score.pKill_target(), 3);
  for (int32_t killed = 0; killed < 7; ++killed) {
    EXPECT_FALSE(score.GetIsSuccess());
    MonsterAt(6).Kill(false);
  }
  EXPECT_TRUE(score.GetIsSuccess());
}

TEST_F(ClearConditionTest, AMonsterAndItsPartsAreOneKill) {
  const auto& score = Begin({._type = EDungeonClearCondition::MonsterKillRate}, 3);
  Monster& splits = MonsterAt(6);
  // The monster is sure to split, into two parts of the default kind.
  splits.pBuffs().Add({}, EBufType::Ps_Divide, {1, 2, kPudding}, &splits);
  splits.Kill(false);
  ASSERT_TRUE(PassUntil([&] { return !splits.pIsSpawned(); }));
  const std::vector<Monster*> parts = monsters().GetMonsterInRoom(0);
  ASSERT_EQ(parts.size(), 2u);
  parts[0]->Kill(false);
  // The first monster and one part are dead, but the other part lives, so nothing is counted yet.
  EXPECT_EQ(score.pKill_Cur(), 0);

  Monster& fails_to_split = MonsterAt(6);
  // With a chance of 0 no parts come, and the monster has to count as a kill of its own.
  fails_to_split.pBuffs().Add({}, EBufType::Ps_Divide, {0, 2, kPudding}, &fails_to_split);
  fails_to_split.Kill(false);
  parts[1]->Kill(false);
  EXPECT_EQ(score.pKill_Cur(), 2);
  EXPECT_EQ(monsters().KillCount(), 2) << "the server knows nothing of the parts";
}

TEST_F(ClearConditionTest, ABossClearsItsStageAndIsOneKillWithItsSummons) {
  constexpr int32_t kCaptainSnaggle = 69993;
  const auto& score = Begin({._type = EDungeonClearCondition::BossKill}, 1, kCaptainSnaggle);
  Monster& boss = MonsterAt(6, kCaptainSnaggle);
  // The id of the boss ties the summon to it, so the two are judged together.
  Monster& summon = *monsters().Spawn(kPudding, 1, 0, 5, 1, true, boss.pClientID()).Result().value();
  EXPECT_FALSE(score.AllDie(boss));
  EXPECT_FALSE(score.AllDie(summon));
  boss.Kill(false);
  EXPECT_TRUE(score.GetIsSuccess());
  // Only the boss was struck, yet the stage is cleared, and the summon adds no second kill.
  EXPECT_EQ(score.pKill_Cur(), 1);
}

TEST_F(ClearConditionTest, ExploringCountsEachRoomOnce) {
  for (int32_t room = 1; room < 10; ++room) Map::Instance()->AddRoom(0, prefab::Dungeon_Tomb1, 8, room);
  const auto& score = Begin({._type = EDungeonClearCondition::ExploringRate, ._explorer_rate = 70}, 0);
  // With the first room there are ten, and 70 percent of them makes 7.
  EXPECT_EQ(score.pRoom_Target(), 7);
  for (const int32_t room : {1, 2, 1, 3, 4, 5, 6, 7, 8, 9}) {
    // Room 1 is entered twice and counts once. The run is still not cleared when rooms 1 to 8 have
    // been seen, although that is past the target; it takes the last room.
    EXPECT_FALSE(score.GetIsSuccess());
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangeEndedPlayerMapRoom(0, room));
  }
  EXPECT_TRUE(score.GetIsSuccess());
}

TEST_F(ClearConditionTest, ARaidEndsOnceByTheClock) {
  struct Ends : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++count; }
    int32_t count = 0;
  } ends;
  ObserverSystem::Handler::RegListner(&ends, EType::OnClearDungeon);
  auto& score = Begin({._type = EDungeonClearCondition::BossRaid1}, 0);
  score.StartRaidTimer();
  Pass(20);
  score.StartRaidTimer();  // the hero has fallen and come back
  Pass(12.5f);
  // In all 32.5 seconds have passed, but only 12.5 since the second start, which began the count
  // anew.
  EXPECT_EQ(ends.count, 0);
  Pass(20);
  // Now 32.5 seconds have passed since the second start. The raid has ended once, so the first
  // start has left no timer running beside it.
  EXPECT_EQ(ends.count, 1);
  EXPECT_EQ(DungeonInfo::Instance()._raid_timer, 31);
  EXPECT_FALSE(score.GetIsSuccess());
}

}  // namespace
