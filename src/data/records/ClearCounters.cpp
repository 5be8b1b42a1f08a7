/*
 * Raises a hero's quest and mission counters after a stage is cleared or a deed is done. Quest
 * counters go through CountForQuests, which skips a record that the hero lacks; mission counters
 * are raised directly.
 */
#include "data/records/ClearCounters.h"

#include "engine/value/Numbers.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "tables/Stage.h"

// Quests are numbered from 1; 0 is no weekly quest.
static void CountForQuests(DBGame_tb_player& hero, std::initializer_list<size_t> daily, size_t weekly,
                           int32_t amount = 1) {
  // The numbers from 1 become indexes from 0, so a daily list must not hold 0.
  for (const size_t quest : daily)
    if (hero.today_quest) engine::Increase(hero.today_quest->quest[quest - 1], amount);
  if (hero.weekly_quest && weekly != 0) engine::Increase(hero.weekly_quest->quest[weekly - 1], amount);
}

void CountDeed(DBGame_tb_player& hero, Deed deed) {
  switch (deed) {
    case Deed::Reinforcing: return CountForQuests(hero, {4}, 3);
    case Deed::Producing: return CountForQuests(hero, {5}, 4);
    // Praying shares daily quest 5 with producing but has no weekly quest.
    case Deed::Praying: return CountForQuests(hero, {5}, 0);
  }
}

void CountClearForQuests(DBGame_tb_player& hero, const StageClear& clear) {
  if (clear.dungeon_id < kFirstFieldId) return;
  const auto* goal = Table_Stage_Clear_Condition::GetItem(clear.dungeon_id + clear.stage_no);
  // A stage without a condition row counts as a field, whatever its id. A BossRaid1 stage matches
  // no branch, so only its kills count.
  if (!goal || clear.dungeon_id < kFirstDungeonId)
    CountForQuests(hero, {6, 7}, 5);  // fields
  else if (goal->_clear_condition == EDungeonClearCondition::BossKill)
    CountForQuests(hero, {3}, 2);
  else if (goal->_clear_condition != EDungeonClearCondition::BossRaid1)
    CountForQuests(hero, {8, 9}, 6);  // dungeons
  // Reached by every clear from the first field id on; three kills add 3 to daily quests 1 and 2
  // and weekly quest 1.
  CountForQuests(hero, {1, 2}, 1, clear.Kills());
}

void CountClearForMissions(DBGame_tb_player& hero, const StageClear& clear) {
  if (!hero.guide_mission) return;
  DBGame_tb_player_guide_mission& counters = *hero.guide_mission;
  // The mine has a counter of its own and leaves here, so its kills do not reach the mission
  // counters.
  if (clear.dungeon_id == kMineId) {
    engine::Increase(counters.mission_mine_clear);
    return;
  }
  // Only stages that already have a record are counted; none is added here.
  for (const auto& stage : hero.guide_mission_stage_clear)
    if (stage->dungeon_id == clear.dungeon_id && stage->stage_no == clear.stage_no)
      engine::Increase(stage->stage_clear_round);
  if (IsFieldId(clear.dungeon_id)) engine::Increase(counters.mission_field_clear);
  if (IsDungeonId(clear.dungeon_id)) engine::Increase(counters.mission_dungeon_clear);
  engine::Increase(counters.mission_monster_kill, clear.normal_kills);
  engine::Increase(counters.mission_elitemonster_kill, clear.elite_kills);
  engine::Increase(counters.mission_boss_kill, clear.boss_kills);
}
