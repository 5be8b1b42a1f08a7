#pragma once
#include "data/lookups/DungeonIds.h"
#include "tables/Monster.h"
#include "tables/Stage.h"

struct DBGame_tb_player;
struct DBGame_tb_player_stage_clear;
struct DBGame_tb_player_stage_limit;

// How stages are numbered, and how far the selected hero has come. The five fields are 1000 to 5000 and the five
// dungeons 6000 to 10000; in those, every fourth stage is a boss's, and the bosses form a series of their own.
namespace StageRules {

using Stage = Table_Stage_Stage::Values;

constexpr bool IsBossStage(int32_t stage_no) { return stage_no % 4 == 0; }
// The number by which players know a dungeon: 1 to 5.
constexpr int32_t Chapter(int32_t dungeon_id) { return dungeon_id / kDungeonIdStep - 5; }
// The number on a stage's door; for a boss that of the door before it.
constexpr int32_t DoorNumber(int32_t stage_no) { return stage_no - stage_no / 4; }

// The neighbours of a dungeon's stage in its series.
constexpr int32_t NextInSeries(int32_t no) { return no + (IsBossStage(no) ? 4 : IsBossStage(no + 1) ? 2 : 1); }
constexpr int32_t PreviousInSeries(int32_t no) { return no - (IsBossStage(no) ? 4 : IsBossStage(no - 1) ? 2 : 1); }

std::string DungeonName(int32_t dungeon_id);
// None where no boss rules.
const Table_Character_Monster::Values* BossOf(const Stage& stage);
// What has to be done to clear it; empty where nothing counts.
std::string GoalText(const Stage& stage);
// The markup's colour for a stage of that level: green below the hero's, yellow up to `reach` above it, then red.
std::string_view LevelColorTag(int32_t stage_level, int32_t reach = 14);

// ---- Progress ----

// None for a stage that was never cleared.
const DBGame_tb_player_stage_clear* FindClear(int32_t dungeon_id, int32_t stage_no);
inline bool HasClear(int32_t dungeon_id, int32_t stage_no) { return FindClear(dungeon_id, stage_no) != nullptr; }
// Tells whether the map lets the hero into a stage. The rule stands with its likes in data/lookups/Stages.h.
bool IsOpen(const Stage& stage);
// Says what has to be cleared before a stage opens.
std::string WhatOpens(const Stage& stage);

// A number that the device keeps for each hero; 0 at first.
struct HeroPreference {
  std::string_view key;  // with {0} for the hero's id

  int32_t Get() const;
  void Set(int32_t value) const;
};

// ---- Entries ----

// None for a stage that can be entered at will.
const DBGame_tb_player_stage_limit* EnterLimit(const Stage& stage);
int32_t ExtraTickets();
int32_t MopupTickets();
// Whether an entry of today is left, or the extra tickets pay for one.
bool CanAffordEntry(const Stage& stage);
// Today's entries, or when those are gone as many as the extra tickets pay for; 0 for a stage without a limit.
int32_t EntriesForMopup(const Stage& stage);
// Says how long it is until the entries come back.
std::string TimeToNewEntries();

}  // namespace StageRules
