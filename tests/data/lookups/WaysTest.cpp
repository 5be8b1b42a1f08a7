/*
 * Walks a hero through the quests, stages and bosses of the game's tables and pins where the
 * lookups send him. A base fixture reads the tables and owns the hero whose state the lookups
 * judge; two fixtures built on it turn the answers into short strings, so that whole tables can be
 * compared with literals. Expected values come from the game's content, so a changed row can fail
 * a test here although no code has changed.
 */
#include "core/EnumName.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Missions.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableFolder.h"
#include "records/Quest.h"
#include "records/Stage.h"

// Where the game's own quests lead, and which of its stages are open to whom. Who changes the content or a rule sees
// here what that does.
namespace {

// Googletest builds a new fixture for each test, so each starts with a fresh hero and reads the
// tables again.
struct Ways : testing::Test {
  Ways() { TableFolder::ReadAll(); }

  // Records as many clears as the stage's row asks for, so that it counts as done. The stage must
  // exist, since its row is read straight away, and each call appends a record.
  void Clear(int32_t dungeon_id, int32_t stage_no) {
    auto clear = std::make_shared<DBGame_tb_player_stage_clear>();
    clear->dungeon_id = dungeon_id;
    clear->stage_no = stage_no;
    clear->clear_count = FindStage(dungeon_id, stage_no)->_stage_clear_round;
    clear->last_clear_date_unix = 200;
    hero.stage_clears.push_back(clear);
  }

  DBGame_tb_player hero;
};

struct QuestWays : Ways {
  // Gives "-" for no step, the stage key for a stage to enter, and otherwise the name of the NPC.
  // What the hero carries is answered from carried, whichever item is asked for.
  std::string Step(const NpcQuest& quest) const {
    const QuestStep step = NextStep(hero, quest, [this](int32_t) { return carried; });
    if (step.deed == QuestStep::Nothing) return "-";
    return step.deed == QuestStep::Enter ? std::to_string(step.stage_key) : std::string(EnumName(step.npc));
  }
  // The steps before it is taken, when it has begun, when its goal is reached, and when it is complete.
  std::string StepsOf(const NpcQuest& quest) {
    // Starts from a blank hero, so nothing of an earlier quest leaks in when one test runs through
    // them all.
    hero = {};
    carried = 0;
    std::string steps = Step(quest);
    const auto record = std::make_shared<DBGame_tb_player_npcquest>();
    record->quest_id = quest._key;
    record->is_begin = true;
    record->begin_time = 100;
    hero.npcquests.Set(quest._key, record);
    steps += " " + Step(quest);
    // Level, prayers, goods and progress are raised together, because quests differ in what their
    // goal counts. A stage quest also needs its clear record, at 200 and so after the begin_time
    // of 100.
    hero.stat->level = 99;
    hero.pray->pray_count = 1;
    carried = 99;
    record->progress = 1;
    if (quest._quest_type == EQuestType::Stage_Clear) Clear(quest._params[0], quest._params[1]);
    steps += " " + Step(quest);
    record->is_complete = true;
    steps += " " + Step(quest);
    // A paid quest leads nowhere. The record stays in the hero afterwards, and
    // WhoAsksForAServiceWaitsUntilItIsDone builds on that.
    record->is_taken_reward = true;
    EXPECT_EQ(Step(quest), "-") << quest._key;
    return steps;
  }

  int64_t carried = 0;
};

TEST_F(QuestWays, EachQuestLeadsFromItsGiverToItsPay) {
  // Each text holds the four steps of StepsOf in order: quest 2015 is taken from Bard, leads to
  // Statue_Town while it runs and when its goal is reached, and ends at Bard. Quest 6140 has None
  // in second place: there is a step, but it names no NPC, whereas no step at all would read "-".
  const std::map<int32_t, std::string> steps{
      {1010, "InnHost 101 InnHost InnHost"},
      {2015, "Bard Statue_Town Statue_Town Bard"},
      {3010, "Merchant Merchant Merchant Merchant"},
      {3060, "Alchemist 1001 Alchemist Alchemist"},
      {3080, "BlackSmith BlackSmith BlackSmith BlackSmith"},
      {4010, "Vagabond Witchcraft Witchcraft Witchcraft"},
      {4020, "Vagabond 6001 Vagabond Vagabond"},
      {4030, "Witchcraft 6002 Witchcraft Witchcraft"},
      {4040, "Bard Bard Bard Bard"},
      {4050, "Vagabond 6003 Vagabond Vagabond"},
      {4060, "BlackSmith 6005 BlackSmith BlackSmith"},
      {4070, "Witchcraft 6008 Witchcraft Witchcraft"},
      {4080, "Bard Alchemist Alchemist Bard"},
      {4090, "Witchcraft BlackSmith BlackSmith BlackSmith"},
      {4100, "BlackSmith 6010 BlackSmith BlackSmith"},
      {4110, "Witchcraft Statue_Town Witchcraft Witchcraft"},
      {4115, "InnHost 6012 InnHost InnHost"},
      {4120, "Witchcraft 6016 Witchcraft Witchcraft"},
      {4150, "Witchcraft Tailor Tailor Tailor_Normal"},
      {4160, "Vagabond Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead"},
      {4170, "Npc_Dwarf_VillageHead 7001 Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead"},
      {4180, "Npc_Grinery_VillageHead 3002 Npc_Grinery_VillageHead Npc_Grinery_VillageHead"},
      {4210, "Npc_Dwarf_VillageHead 7005 Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead"},
      {4220, "Npc_Dwarf_VillageHead Witchcraft Witchcraft Witchcraft"},
      {4230, "Npc_Dwarf_barhostess 7010 Npc_Dwarf_barhostess Npc_Dwarf_barhostess"},
      {4240, "Witchcraft 7016 Witchcraft Witchcraft"},
      {4250, "Npc_Dwarf_VillageHead 7020 Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead"},
      {4310, "Npc_Dwarf_scholar 8001 Npc_Dwarf_scholar Npc_Dwarf_scholar"},
      {4320, "Npc_Dwarf_scholar 8005 Npc_Dwarf_scholar Npc_Dwarf_scholar"},
      {4330, "Npc_Dwarf_scholar Npc_Dwarf_scholar Npc_Dwarf_scholar Npc_Dwarf_scholar"},
      {4340, "Npc_Dwarf_scholar InnHost InnHost InnHost"},
      {4350, "InnHost 8010 InnHost InnHost"},
      {4360, "InnHost 8020 InnHost InnHost"},
      {4390, "InnHost 1001 InnHost InnHost"},
      {4410, "Vagabond Npc_Grinery_VillageHead Npc_Grinery_VillageHead Npc_Grinery_VillageHead"},
      {4420, "Npc_Knight 9002 Npc_Knight Npc_Knight"},
      {4430, "Tailor_Normal 9009 Tailor_Normal Tailor_Normal"},
      {4440, "Tailor_Normal Witchcraft Witchcraft Tailor_Normal"},
      {4450, "Tailor_Normal 9020 Npc_Grinery_VillageHead Npc_Grinery_VillageHead"},
      {4510, "Npc_Dwarf_scholar 10002 Npc_Dwarf_scholar Npc_Dwarf_scholar"},
      {4520, "InnHost 10006 InnHost InnHost"},
      {4530, "Witchcraft InnHost InnHost Witchcraft"},
      {4540, "Bard Statue_Town Bard Bard"},
      {4550, "Cemetery 10016 Cemetery Cemetery"},
      {4560, "Witchcraft 10020 Witchcraft Witchcraft"},
      {4610, "Witchcraft Vagabond Vagabond Vagabond"},
      {4620, "InnHost Statue_Town Statue_Town Statue_Town"},
      {5003, "Witchcraft Witchcraft Witchcraft Witchcraft"},
      {6010, "BlackSmith BlackSmith BlackSmith BlackSmith"},
      {6020, "BlackSmith BlackSmith BlackSmith BlackSmith"},
      {6030, "Npc_Dwarf_Markers Npc_Dwarf_Markers Npc_Dwarf_Markers Npc_Dwarf_Markers"},
      {6040, "Npc_Dwarf_scholar Npc_Dwarf_Markers Npc_Dwarf_Markers Npc_Dwarf_scholar"},
      {6050, "Merchant Merchant Merchant Merchant"},
      {6060, "InnHost InnHost InnHost InnHost"},
      {6070, "Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead Npc_Dwarf_VillageHead"},
      {6080, "Alchemist BlackSmith Alchemist Alchemist"},
      {6090, "Bard 1001 Bard Bard"},
      {6100, "Witchcraft Witchcraft Witchcraft Witchcraft"},
      {6110, "Merchant Merchant Merchant Merchant"},
      {6120, "Merchant Merchant Merchant Merchant"},
      {6130, "Tailor_Normal Merchant Merchant Tailor_Normal"},
      {6140, "Npc_Knight None Npc_Knight Npc_Knight"},
      {6150, "Alchemist Alchemist Alchemist Alchemist"},
      {6160, "Npc_Grinery_Alchemistgirl Npc_Grinery_Medicinalherb Npc_Grinery_Medicinalherb Npc_Grinery_Medicinalherb"},
      {6170, "Npc_Grinery_Medicinalherb 3003 Npc_Grinery_Medicinalherb Npc_Grinery_Medicinalherb"},
      {6180, "Npc_Dwarf_Markers Npc_Dwarf_Markers Npc_Dwarf_Markers Npc_Dwarf_Markers"},
      {6190, "Cemetery Cemetery Cemetery Cemetery"},
      {6200, "Npc_Grinery_Rookiesoldier 1001 Npc_Grinery_Rookiesoldier Npc_Grinery_Rookiesoldier"},
      {6210, "Npc_Dwarf_Robot 9001 Npc_Dwarf_Robot Npc_Dwarf_Robot"},
  };
  std::map<int32_t, std::string> found;
  for (const NpcQuest* quest : Table_NpcQuest::_list) found[quest->_key] = StepsOf(*quest);
  // Whole maps are compared, so a quest that is new, gone or changed fails until steps is brought
  // into line.
  EXPECT_EQ(found, steps);
}

TEST_F(Ways, WhatAMainQuestWaitsForComesBeforeIt) {
  std::set<int32_t> before{0, 1010 /* the first mission */};
  for (int32_t id = 4010; id != 0; id = Table_NpcQuest::GetItem(id)->_next_mainquest) {
    // Checked before the quest itself is inserted, so one that waits for itself or for a later one
    // fails.
    for (const int32_t needed : OfferOfQuest(id)->_need_quest_complete)
      EXPECT_TRUE(before.contains(needed)) << id << " waits for " << needed;
    // This must be an ASSERT: a quest that came twice would close the chain into a circle, and the
    // loop would never reach 0.
    ASSERT_TRUE(before.insert(id).second) << id << " comes twice";
  }
}

TEST_F(QuestWays, NobodyCanTellWhereToFindWhatNoMonsterCarries) {
  constexpr int32_t kNoBooty = 4081;
  // A copy, so the table keeps its row. Unchanged, quest 3060 gives "Alchemist 1001 Alchemist
  // Alchemist"; with goods that no monster carries, only the second step turns into "-".
  NpcQuest quest = *Table_NpcQuest::GetItem(3060);
  quest._params[0] = kNoBooty;
  EXPECT_EQ(StepsOf(quest), "Alchemist - Alchemist Alchemist");
}

TEST_F(QuestWays, WhoAsksForAServiceWaitsUntilItIsDone) {
  const NpcQuest& lessons = *Table_NpcQuest::GetItem(5003);
  // Called for what it leaves behind: a hero with a begun record of this quest, which is then set
  // back to unfinished and unpaid.
  StepsOf(lessons);
  DBGame_tb_player_npcquest& record = *hero.GetNpcQuest(lessons._key);
  record.is_complete = record.is_taken_reward = false;
  record.progress = 0;
  const auto step = [&] { return NextStep(hero, lessons, [](int32_t) { return 0; }).deed; };
  EXPECT_EQ(step(), QuestStep::Use);
  NoteService(hero, EQuestType::Item_Sell);
  EXPECT_EQ(step(), QuestStep::Use);
  NoteService(hero, EQuestType::Skill_Learn);
  EXPECT_EQ(step(), QuestStep::TalkTo);

  // The key stays 5003, so the copy still finds the same record in the hero and only the type of
  // service differs.
  NpcQuest mending = lessons;
  mending._quest_type = EQuestType::Item_Repair;  // which Granny Nettle leaves to the dwarfs
  record.progress = 0;
  EXPECT_EQ(Step(mending), "Npc_Dwarf_Markers");
  record.progress = 1;
  EXPECT_EQ(Step(mending), "Witchcraft");
}

struct StageWays : Ways {
  using Rule = bool (*)(const DBGame_tb_player&, const Table_Stage_Stage::Values&);
  // The stages that are open by a rule, as "6001-6004 7001".
  std::string OpenBy(Rule rule) const {
    // Walks the stages in table order and joins keys that follow each other. Open keys 6001, 6002,
    // 6003 and 7001 give "6001-6003 7001": 6002 starts the range and 7001 ends it.
    std::string open;
    int32_t last = 0;
    bool is_range = false;
    // Must run before last moves on, since it writes last as the end of the range.
    const auto end_range = [&] {
      if (is_range) open += "-" + std::to_string(last);
      is_range = false;
    };
    for (const auto* stage : Table_Stage_Stage::_list) {
      if (!IsFieldId(stage->_dungeon_id) && stage->_dungeon_id < kFirstDungeonId) continue;
      // A closed stage leaves last alone, so the gap in the keys ends the range at the next open
      // one.
      if (!rule(hero, *stage)) continue;
      if (stage->_key == last + 1) {
        is_range = true;
      } else {
        end_range();
        open += (open.empty() ? "" : " ") + std::to_string(stage->_key);
      }
      last = stage->_key;
    }
    end_range();
    return open;
  }
};

TEST_F(StageWays, EachRuleOpensItsStages) {
  struct Case {
    int32_t level, dungeon, stages;  // the hero has cleared so many of that dungeon, and all before it
    const char *enter, *map;
  };
  // At level 1 the map already shows 15001 and 40001-40002, which cannot be entered yet. At level
  // 30, with 10 stages of dungeon 7000 done, entry reaches 7011, one past the last clear, while
  // 40002 is still on the map alone.
  for (const Case& each :
       {Case{1, 6000, 0, "1001 6001-6004", "1001 6001-6004 15001 40001-40002"},
        {11, 6000, 4, "1001-1005 2001 6001-6005", "1001-1005 2001 6001-6005 15001 40001-40002"},
        {30, 7000, 10, "1001-1005 2001-2005 3001-3005 4001-4005 5001-5005 6001-6016 7001-7011 15001 40001",
         "1001-1005 2001-2005 3001-3005 4001-4005 5001-5005 6001-6016 7001-7011 15001 40001-40002"}}) {
    hero = {};
    hero.stat->level = each.level;
    // Earlier dungeons are cleared up to their last stage, the case's own one only up to stages.
    for (int32_t dungeon = kFirstDungeonId; dungeon <= each.dungeon; dungeon += kDungeonIdStep)
      for (int32_t no = 1; no <= (dungeon < each.dungeon ? LastStageNo(dungeon) : each.stages); ++no)
        Clear(dungeon, no);
    if (each.stages > 0) Clear(kFirstFieldId, 1);
    EXPECT_EQ(OpenBy(IsOpenToEnter), each.enter) << each.level;
    EXPECT_EQ(OpenBy(IsOpenOnMap), each.map) << each.level;
  }
}

TEST_F(Ways, EveryGuideMissionThatAsksForAStageHasOne) {
  using enum GuideMissionType;
  for (const GuideMission* mission : Table_Guide_Mission_Main::_list) {
    // Tested both ways: these five types must lead to a stage that exists, and the others must
    // lead to none.
    const bool asks = std::set{Field, Dungeon, Boss, Raid, Mine}.contains(TypeOf(*mission));
    EXPECT_EQ(Table_Stage_Stage::GetItem(StageOfMission(*mission, hero)) != nullptr, asks) << mission->_key;
  }
}

TEST_F(Ways, TheParadeWantsItsLevelAndItsBoss) {
  // The two conditions are tried apart: stage 11 is too little at level 20, stage 12 opens the
  // parade, and level 19 closes it again although the clear remains.
  const auto& parade = *Table_Stage_Dungeon::GetItem(kBossRushId);
  hero.stat->level = 20;
  Clear(6000, 11);
  EXPECT_FALSE(IsOpenToEnter(hero, parade));
  Clear(6000, 12);
  EXPECT_TRUE(IsOpenToEnter(hero, parade));
  hero.stat->level = 19;
  EXPECT_FALSE(IsOpenToEnter(hero, parade));
}

// The ruler of the chapter lends its strength to whichever boss comes.
TEST_F(Ways, BossesOfTheParadeGrowWithTheHero) {
  // The monster's health times the rate of the stage for that level, so a higher rate can make up
  // for a weaker boss.
  const auto hit_points = [](int32_t level) {
    return Table_Character_Monster::GetItem(BossForLevel(level))->_hp * StageForLevel(level)->_StandRate;
  };
  const int32_t first = Table_Stage_Dungeon::GetItem(500)->_open_condition_player_level;
  // Compares levels ten apart, at the end 90 with 100, so neighbouring levels may tie or even dip.
  for (int32_t level = first; level <= 90; ++level) EXPECT_GT(hit_points(level + 10), hit_points(level)) << level;
  EXPECT_EQ(BossForLevel(30), Table_Stage_Monster_Boss::GetItem(7016)->_id[0]) << "not the raid's";
}

}  // namespace
