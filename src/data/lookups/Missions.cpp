/*
 * Measures how far a hero is in counter quests, guide missions, achievements, prayers and
 * attendance, and says which rewards are due. Guide missions get a text, a count and a fraction:
 * simple counters come from an array, the others from the switch in GoalOf, which adds up stage
 * clears. Achievements take two steps, since a counter's number first finds its value and then its
 * next reward row. Apart from the references handed out for claimed rewards, player records are
 * only read.
 */
#include "data/lookups/Missions.h"

#include "data/lookups/DungeonIds.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "records/Quest.h"
#include "tables/Stage.h"

namespace {

// Quest keys 1 to 20 map to places 0 to 19 in the quest and reward arrays of the player's record.
constexpr int32_t kSlots = 20;

using Counters = DBGame_tb_player_guide_mission;

// The missions that count what the hero has done; their text and their target are in the first parameter.
struct CounterMission {
  GuideMissionType type;
  int32_t text;
  int32_t Counters::*counter;
};
// GoalOf searches this before its switch, so a type listed here never reaches a case there.
constexpr CounterMission kCounterMissions[] = {
    {GuideMissionType::Reinforce, 3304 /* Reinforce equipment */, &Counters::mission_reinforce},
    {GuideMissionType::GradeUp, 3305 /* Grade up equipment */, &Counters::mission_gradeup},
    {GuideMissionType::Produce, 3306 /* Make an item */, &Counters::mission_produce},
    {GuideMissionType::Perk, 3309 /* Learn a perk */, &Counters::mission_perk},
    {GuideMissionType::Upgrade, 3310 /* Buy upgrades */, &Counters::mission_upgrade},
    {GuideMissionType::LearnSkill, 3311 /* Learn a skill */, &Counters::mission_learn_skill},
    {GuideMissionType::Duel, 3328 /* Win an arena match */, &Counters::mission_pvp}};

// All 0 for a hero that the server sent none for.
const Counters& CountersOf(const DBGame_tb_player& player) {
  // Static, because the function returns a reference that must outlive the call.
  static const Counters kNone;
  return player.guide_mission ? *player.guide_mission : kNone;
}

// How often the hero has cleared the stages for which `counts(dungeon, stage)`.
template <class Counts>
int32_t ClearsOf(const DBGame_tb_player& player, Counts counts) {
  int32_t clears = 0;
  for (const auto& stage : player.guide_mission_stage_clear) {
    // Adds up repeated clears, not distinct stages: one stage cleared three times counts as 3.
    if (counts(stage->dungeon_id, stage->stage_no)) clears += stage->clear_count;
  }
  return clears;
}

// The fraction isn't capped: 7 of 5 gives 1.4, and the text shows 7 as well. A target of 0 or less
// counts as fulfilled and avoids a division by zero.
GuideMissionGoal Goal(std::string text, int32_t count, int32_t target) {
  return {std::move(text), TableManager::GetString(3318 /* {0} / {1} */, count, target),
          target <= 0 ? 1 : static_cast<float>(count) / static_cast<float>(target)};
}

// Clears of one stage, or of the stages of its dungeon for which `counts`.
template <class Counts>
GuideMissionGoal StageGoal(const GuideMission& mission, const DBGame_tb_player& player, bool is_one_stage,
                           int32_t stage_text, int32_t dungeon_text, Counts counts) {
  // `counts` matters only in this branch; for a single stage the clears are matched by its id
  // instead.
  if (!is_one_stage) {
    return Goal(TableManager::GetString(dungeon_text, mission._param2), ClearsOf(player, counts), mission._param2);
  }
  const auto* stage = RowOf<Table_Stage_Stage>(mission._param1);
  const std::string& name = TableManager::GetString(stage ? stage->_stage_name : 0);
  // A stage id is the dungeon's id plus the stage number, so dungeon 300 and stage 4 match the
  // parameter 304.
  const auto is_it = [&](int32_t dungeon, int32_t number) { return dungeon + number == mission._param1; };
  return Goal(TableManager::GetString(stage_text, name, mission._param2), ClearsOf(player, is_it), mission._param2);
}

}  // namespace

int32_t ProgressOf(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress) {
  const bool has_slot = quest._key >= 1 && quest._key <= kSlots;
  return has_slot ? progress.quest[static_cast<size_t>(quest._key - 1)] : 0;
}

CounterQuestState StateOf(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress) {
  const bool has_slot = quest._key >= 1 && quest._key <= kSlots;
  // A key outside the slots has no place in the arrays, so such a quest never completes. The check
  // must come before the arrays are read.
  if (!has_slot) return CounterQuestState::Running;
  // Checked before the count, so a quest whose reward was taken stays Taken whatever its progress
  // says.
  if (progress.reward[static_cast<size_t>(quest._key - 1)] != 0) return CounterQuestState::Taken;
  return ProgressOf(quest, progress) >= quest._check_count ? CounterQuestState::Complete : CounterQuestState::Running;
}

bool CanTakeReward(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress) {
  // With a _check_count of 0, StateOf reports Complete even without progress; the first test keeps
  // such a quest from paying out.
  return quest._check_count >= 1 && StateOf(quest, progress) == CounterQuestState::Complete;
}

GuideMissionGoal GoalOf(const GuideMission& mission, const DBGame_tb_player& player, GuideMissionView view) {
  using enum GuideMissionType;
  const GuideMissionType type = TypeOf(mission);
  const int32_t first = mission._param1, second = mission._param2;
  // Equal to the first parameter when that names a whole dungeon; a difference means that it names
  // one stage.
  const int32_t dungeon = DungeonIdOfStage(first);
  const int32_t level = player.stat ? player.stat->level : 0;
  const Counters& counters = CountersOf(player);
  const auto is_in_dungeon = [&](int32_t id, int32_t) { return id == dungeon; };
  for (const CounterMission& kind : kCounterMissions) {
    if (kind.type == type) return Goal(TableManager::GetString(kind.text, first), counters.*kind.counter, first);
  }
  switch (type) {
    case Level: return Goal(TableManager::GetString(3300 /* Reach level {0} */, first), level, first);
    case Field: {
      constexpr int32_t kClearField = 3301, kClearFields = 3312;
      // The card counts clears in the named field only. The other view counts clears in all
      // fields, and takes the parameter for a single stage only from kFirstFieldId on.
      if (view == GuideMissionView::Card)
        return StageGoal(mission, player, first != dungeon, kClearField, kClearFields, is_in_dungeon);
      return StageGoal(mission, player, first >= kFirstFieldId && first != dungeon, kClearField, kClearFields,
                       [](int32_t id, int32_t) { return IsFieldId(id); });
    }
    case Dungeon:
      return StageGoal(mission, player, first != dungeon, 3302 /* Clear {0} */, 3313 /* Clear {0} dungeon stages */,
                       is_in_dungeon);
    case Boss:
      // Every fourth stage is a boss, so clears of stages 4, 8 and so on count. A parameter that
      // is a multiple of 100 means any boss of the dungeon.
      return StageGoal(mission, player, first % 100 != 0, 3303 /* Defeat the boss of {0} */,
                       3314 /* Defeat {0} dungeon bosses */,
                       [&](int32_t id, int32_t stage) { return id == dungeon && stage % 4 == 0; });
    // Here the target is in the second parameter, unlike the missions of kCounterMissions.
    case Raid:
      return Goal(TableManager::GetString(3307 /* Fight the Sleeping Colossus */, second), counters.mission_raid_clear,
                  second);
    case Mine:
      return Goal(TableManager::GetString(3308 /* Clear the mine */, first),
                  ClearsOf(player, [](int32_t id, int32_t) { return id == kMineId; }), first);
    case RaidToken:
    case MineChest: {  // no mission has these; they are measured by the hero's level
      const int32_t target = type == RaidToken ? second : first;
      GuideMissionGoal goal = Goal(TableManager::GetString(256030 /* Reach level {0} */, first), level, target);
      // Replaces the text that Goal has made, while the fraction stays level / target.
      goal.progress_text = TableManager::GetString(256031 /* Progress {0} / {1} */, level, target);
      if (type == RaidToken && view == GuideMissionView::Card) goal.progress = 0;
      return goal;
    }
    default: return {};
  }
}

// Gives the stage to send the player to, or 0 if the mission has none. A parameter that names a
// whole dungeon is turned into one of its stages: its first, or for bosses its fourth, so 300
// becomes 301 or 304.
int32_t StageOfMission(const GuideMission& mission, const DBGame_tb_player& player) {
  constexpr int32_t kFirstBoss = 4;
  const int32_t named = mission._param1;
  const bool is_any = named % kDungeonIdStep == 0;
  switch (TypeOf(mission)) {
    case GuideMissionType::Field: return is_any ? LastClearedField(player) : named;
    case GuideMissionType::Dungeon: return is_any ? named + 1 : named;
    case GuideMissionType::Boss: return is_any ? named + kFirstBoss : named;
    case GuideMissionType::Raid: return named;
    case GuideMissionType::Mine: return kMineId + 1;
    default: return 0;
  }
}

const GuideMission* CurrentGuideMission(const DBGame_tb_player& player) {
  // Missions are done in the order of their keys: after mission 7 comes key 8, and a hero without
  // counters starts at key 1.
  return Table_Guide_Mission_Main::GetItem(CountersOf(player).clear_mission + 1);
}

int32_t LastMissionOfSection(int32_t section) {
  int32_t last = 0;
  for (const GuideMission* mission : Table_Guide_Mission_Main::_list) {
    // The largest key is sought over the whole table, so the rows of a section needn't be sorted.
    // An unknown section gives 0.
    if (mission->_section == section) last = std::max(last, mission->_key);
  }
  return last;
}

std::optional<Achievement> AchievementOf(int32_t counter, const DBGame_tb_player_playing_stat& done,
                                         DBGame_tb_player_playing_stat_reward& claimed) {
  // The position in this list is the counter's number, and NextAchievementStep uses the same
  // number for its own list. Both must keep the same order and length, or a value would be
  // measured against another counter's targets.
  const Achievement all[] = {
      {done.stat_level, claimed.reward_get_level},
      {done.stat_gold_get, claimed.reward_get_gold},
      {done.stat_gold_use, claimed.reward_use_gold},
      {done.stat_monster_kill, claimed.reward_monster_kill},
      {done.stat_elitemonster_kill, claimed.reward_elitemonster_kill},
      {done.stat_boss_kill, claimed.rewrad_boss_kill},
      {done.stat_field_clear, claimed.reward_field_clear},
      {done.stat_dungeon_clear, claimed.reward_dungeon_clear},
      {done.stat_raid_clear, claimed.reward_raid_clear},
      {done.stat_reinforce, claimed.reward_reinforce},
      {done.stat_produce, claimed.reward_produce},
      {done.stat_dead, claimed.reward_dead},
      {done.stat_login, claimed.reward_login},
      {done.stat_mine_box_open, claimed.reward_mine_box_open},
  };
  return counter >= 0 && counter < std::ssize(all) ? std::optional(all[counter]) : std::nullopt;
}

const AchievementStepRow* NextAchievementStep(int32_t counter, int32_t claimed_steps) {
  using Find = const AchievementStepRow* (*)(int32_t key);
  // Each entry is the lookup of one table, which lets the counter pick the table at run time.
  static constexpr Find kFind[] = {Table_PlayerAchievementReward_Level::GetItem,
                                   Table_PlayerAchievementReward_GoldGet::GetItem,
                                   Table_PlayerAchievementReward_GoldUse::GetItem,
                                   Table_PlayerAchievementReward_MonsterKill::GetItem,
                                   Table_PlayerAchievementReward_EliteMonsterKill::GetItem,
                                   Table_PlayerAchievementReward_BossKill::GetItem,
                                   Table_PlayerAchievementReward_FieldClear::GetItem,
                                   Table_PlayerAchievementReward_DungeonClear::GetItem,
                                   Table_PlayerAchievementReward_RaidClear::GetItem,
                                   Table_PlayerAchievementReward_Reinforce::GetItem,
                                   Table_PlayerAchievementReward_Produce::GetItem,
                                   Table_PlayerAchievementReward_Dead::GetItem,
                                   Table_PlayerAchievementReward_Login::GetItem,
                                   Table_PlayerAchievementReward_MineBoxOpen::GetItem};
  if (counter < 0 || counter >= std::ssize(kFind)) return nullptr;
  // The steps of the first counter are the hero's levels, which end.
  const int32_t next = counter == 0 ? std::min(claimed_steps + 1, HighestHeroLevel()) : claimed_steps + 1;
  // At the highest level, say 60 with 60 steps claimed, min(61, 60) gives step 60 again. CanClaim
  // then refuses it, because 60 is not below its key.
  return kFind[counter](next);
}

bool CanClaim(const AchievementStepRow& step, int64_t value, int32_t claimed_steps) {
  // The second test keeps a step from being claimed twice, as the value stays above the target
  // afterwards.
  return value >= step._target_value && claimed_steps < step._key;
}

int32_t PrayerWithGift(const DBGame_tb_player_pray& pray) {
  // Rounds down to the last full set of prayers and goes one set on. If a gift took 10 prayers, a
  // gift_pray_count of 10 would give 20: due at a pray_count of 25, but at 19 the result is 0.
  // Gifts left waiting therefore come one after another, the oldest first.
  const int32_t next = (pray.gift_pray_count / kPrayersForGift + 1) * kPrayersForGift;
  return next <= pray.pray_count ? next : 0;
}

AttendanceState StateOfDay(int32_t day, int32_t reached_day, int32_t claimed_day) {
  if (day > reached_day) return AttendanceState::Later;
  // Only the day reached can be claimed. With day 5 reached and 3 claimed, day 5 is Claimable,
  // while day 4 shows as Done although it was missed.
  const bool is_claimable = day == reached_day && claimed_day < reached_day;
  return is_claimable ? AttendanceState::Claimable : AttendanceState::Done;
}
