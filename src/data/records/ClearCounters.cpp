#include "data/records/ClearCounters.h"

#include "records/Player.h"
#include "records/Quest.h"
#include "tables/Stage.h"

void CountClearForQuests(DBGame_tb_player& hero, const StageClear& clear) {
  if (clear.dungeon_id < kFirstFieldId) return;
  const auto count = [&](std::initializer_list<size_t> daily_quests, size_t weekly_quest, int32_t amount) {
    for (const size_t quest : daily_quests)
      if (hero.today_quest) hero.today_quest->quest[quest - 1] += amount;
    if (hero.weekly_quest) hero.weekly_quest->quest[weekly_quest - 1] += amount;
  };
  const auto* goal = Table_Stage_Clear_Condition::GetItem(clear.dungeon_id + clear.stage_no);
  if (!goal || clear.dungeon_id < kFirstDungeonId)
    count({6, 7}, 5, 1);  // fields
  else if (goal->_clear_condition == EDungeonClearCondition::BossKill)
    count({3}, 2, 1);
  else if (goal->_clear_condition != EDungeonClearCondition::BossRaid1)
    count({8, 9}, 6, 1);  // dungeons
  count({1, 2}, 1, clear.Kills());
}

void CountClearForMissions(DBGame_tb_player& hero, const StageClear& clear) {
  if (!hero.guide_mission) return;
  DBGame_tb_player_guide_mission& counters = *hero.guide_mission;
  if (clear.dungeon_id == kMineId) {
    ++counters.mission_mine_clear;
    return;
  }
  for (const auto& stage : hero.guide_mission_stage_clear)
    if (stage->dungeon_id == clear.dungeon_id && stage->stage_no == clear.stage_no) ++stage->stage_clear_round;
  if (IsFieldId(clear.dungeon_id)) ++counters.mission_field_clear;
  if (IsDungeonId(clear.dungeon_id)) ++counters.mission_dungeon_clear;
  counters.mission_monster_kill += clear.normal_kills;
  counters.mission_elitemonster_kill += clear.elite_kills;
  counters.mission_boss_kill += clear.boss_kills;
}
