#pragma once
#include "records/Player.h"
#include "tables/Achievement.h"
#include "tables/Mission.h"

// Daily and weekly quests, guide missions, achievements and attendance.

// ---- Daily and weekly quests

enum class CounterQuestState { Running, Complete, Taken };
CounterQuestState StateOf(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress);
int32_t ProgressOf(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress);
// Whether the reward waits to be taken.
bool CanTakeReward(const CounterQuestRow& quest, const DBGame_tb_player_quest& progress);

// ---- Guide missions, done one after another

using GuideMission = Table_Guide_Mission_Main::Values;

enum class GuideMissionType : int32_t {
  Level = 100,
  Field = 200,
  Dungeon = 300,
  Boss = 400,
  Reinforce = 500,
  GradeUp = 501,
  Produce = 600,
  Raid = 700,
  RaidToken = 701,
  Mine = 800,
  MineChest = 801,
  Perk = 900,
  Upgrade = 1000,
  LearnSkill = 1100,
  Duel = 1200
};
inline GuideMissionType TypeOf(const GuideMission& mission) { return static_cast<GuideMissionType>(mission._type); }

// What a mission asks, and how far the hero is. A mission without a measure has come no way at all.
struct GuideMissionGoal {
  std::string text;
  std::string progress_text;
  float progress = 0;  // 1 and more when it is reached
};
// The card in the corner and the list of missions count fields differently.
enum class GuideMissionView { List, Card };
GuideMissionGoal GoalOf(const GuideMission& mission, const DBGame_tb_player& player, GuideMissionView view);

// Gives the key of a stage where the hero can work on a mission that asks for stages, 0 for another. Where any field,
// dungeon or part of the mine will do, that is one of them.
int32_t StageOfMission(const GuideMission& mission, const DBGame_tb_player& player);

// The mission that comes next; none after the last.
const GuideMission* CurrentGuideMission(const DBGame_tb_player& player);
// The last mission of a section, 0 when it has none.
int32_t LastMissionOfSection(int32_t section);

// ---- Achievements: fourteen counters, each with steps

// How far a hero is with one of them.
struct Achievement {
  int64_t value;
  int32_t& claimed_steps;  // in the record
};
// `counter` is the number by which its rewards are claimed, from 0; none for another.
std::optional<Achievement> AchievementOf(int32_t counter, const DBGame_tb_player_playing_stat& done,
                                         DBGame_tb_player_playing_stat_reward& claimed);
// The step after so many; none after the last.
const AchievementStepRow* NextAchievementStep(int32_t counter, int32_t claimed_steps);
bool CanClaim(const AchievementStepRow& step, int64_t value, int32_t claimed_steps);

// ---- Prayers

inline constexpr int32_t kPrayersForGift = 5;
// Gives the number of the prayer whose gift waits at the statue; 0 if none does. Gifts are taken one after the other.
int32_t PrayerWithGift(const DBGame_tb_player_pray& pray);

// ---- Attendance

enum class AttendanceState { Done, Claimable, Later };
AttendanceState StateOfDay(int32_t day, int32_t reached_day, int32_t claimed_day);
// Gives the day whose gift waits in a calendar of the hero's record; 0 if none does.
int32_t WaitingDay(const auto& calendar) {
  return calendar && calendar->getcount < calendar->logincount ? calendar->logincount : 0;
}
