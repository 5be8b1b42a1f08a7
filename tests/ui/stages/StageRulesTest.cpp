/*
 * Checks which stages are open, which words name the one to clear first, and how many entries a
 * hero can pay for. Apart from the first test, which is plain arithmetic, they write records
 * straight into the hero of the test server's fixture and then ask StageRules.
 */
#include "data/GlobalData.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Stages.h"
#include "tests/game/OnServer.h"
#include "ui/stages/StageRules.h"

using namespace StageRules;

TEST(StageSeries, BossesAndDoorsAreSeriesOfTheirOwn) {
  // Every fourth number belongs to a series of its own, so 3 is followed by 5 and 4 by 8. Each
  // pair is tried both ways.
  for (const auto& series : {std::vector{1, 2, 3, 5, 6, 7, 9}, std::vector{4, 8, 12}}) {
    for (size_t i = 1; i < series.size(); ++i) {
      EXPECT_EQ(NextInSeries(series[i - 1]), series[i]);
      EXPECT_EQ(PreviousInSeries(series[i]), series[i - 1]);
    }
  }
}

TEST_F(OnServer, ExtraTicketsPayForEntriesOnceTodaysAreGone) {
  // A copy, because the cost is changed below and the table's own stage must stay as it is.
  Stage stage = *FindStage(kFirstDungeonId, 1);
  const struct {
    int32_t left, tickets, cost, sweeps;
    // Entries left are used before tickets. Without them 5 tickets at a cost of 2 pay for 2
    // sweeps, and 1 ticket for none. A cost of 0 lets the hero in but allows no sweeps, and must
    // not be divided by.
    bool may_enter;
  } cases[] = {{3, 0, 2, 3, true}, {0, 5, 2, 2, true}, {0, 1, 2, 0, false}, {0, 5, 0, 0, true}};
  for (const auto& [left, tickets, cost, sweeps, may_enter] : cases) {
    for (const auto& limit : hero().stages_enter_limit) limit->stage_remain_limit = left;
    hero().stages_extra_enter_ticket->stage_limit_ticket = tickets;
    stage._add_enter_cost = cost;
    EXPECT_EQ(EntriesForMopup(stage), sweeps);
    EXPECT_EQ(CanAffordEntry(stage), may_enter);
  }
  // A stage without a limit record can be entered, but not swept.
  hero().stages_enter_limit.clear();
  EXPECT_TRUE(CanAffordEntry(stage));
  EXPECT_EQ(EntriesForMopup(stage), 0);
}

TEST_F(OnServer, EntriesComeBackWithTheServersNewDay) {
  const Stage& stage = *FindStage(kFirstDungeonId, 1);
  for (const auto& limit : hero().stages_enter_limit) limit->stage_remain_limit = 0;
  // The day ends in two seconds, and the entries have to come back to the stage's full number by
  // themselves.
  GlobalData::Instance().pRemainTimeOfToday(2);
  Until([&] { return EnterLimit(stage)->stage_remain_limit == stage._limit_enter; });
}

TEST_F(OnServer, ALockedStageNamesWhatOpensIt) {
  // The names skip the bosses: 6008 waits for 6007, called 1-6 because 6004 is not counted, and
  // 7001 waits for 6016, the fourth boss.
  const std::pair<int32_t, std::string_view> cases[] = {
      {6003, "Clear The Undercroft, stage 2 first."},
      {6005, "Defeat Old Mother Bobbin (boss 1-1) first."},
      {6008, "Clear stage 1-6 first."},
      {7001, "Defeat Madame Lullaby (boss 1-4) first."},
      {1005, "Defeat Old Mother Bobbin (boss 1-1) first."},  // a field
      {5002, "Clear The Sunken Baths, stage 1 first."}};
  for (const auto& [stage, words] : cases) EXPECT_EQ(WhatOpens(*Table_Stage_Stage::GetItem(stage)), words);
}

TEST_F(OnServer, StagesOpenOneAfterAnother) {
  const struct {
    int32_t cleared, stage;  // keys; 0: nothing
    bool is_open;
  } cases[] = {{0, 6004, true},     {0, 6005, false},    {6004, 6005, true}, {6006, 6008, false},
               {6015, 7001, false}, {6016, 7001, true},  {7020, 8001, true}, {7020, 8002, false},
               {0, 1001, true},     {6003, 2001, false}, {6004, 2001, true}};
  for (const auto& [cleared, stage, is_open] : cases) {
    const auto clear = std::make_shared<DBGame_tb_player_stage_clear>();
    // Splits the key, so 6004 becomes stage 4 of dungeon 6000. It is the hero's only clear, so a
    // stage opens by that one alone.
    clear->dungeon_id = DungeonIdOfStage(cleared);
    clear->stage_no = cleared % kDungeonIdStep;
    clear->clear_count = clear->stage_clear_round = 1;
    hero().stage_clears = {clear};
    EXPECT_EQ(IsOpen(*Table_Stage_Stage::GetItem(stage)), is_open) << stage << " after " << cleared;
  }
}
