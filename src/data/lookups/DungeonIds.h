#pragma once

// How dungeons are numbered: fields from 1000 and dungeons from 6000, in steps of 1000, then the raid and the mine.
// The key of a stage is the id of its dungeon plus its number.

inline constexpr int32_t kDungeonIdStep = 1000;
inline constexpr int32_t kBossRushId = 500, kFirstFieldId = 1000, kFirstDungeonId = 6000, kLastDungeonId = 10000,
                         kRaidId = 15000, kMineId = 40000;

constexpr bool IsFieldId(int32_t dungeon_id) { return dungeon_id >= kFirstFieldId && dungeon_id < kFirstDungeonId; }
constexpr bool IsDungeonId(int32_t dungeon_id) { return dungeon_id >= kFirstDungeonId && dungeon_id < kRaidId; }
// For the stages of fields and dungeons.
constexpr int32_t DungeonIdOfStage(int32_t stage_key) { return stage_key / kDungeonIdStep * kDungeonIdStep; }
// How many stages each of the five dungeons has.
constexpr int32_t LastStageNo(int32_t dungeon_id) { return dungeon_id == kFirstDungeonId ? 16 : 20; }
