#pragma once
#include "tables/Monster.h"
#include "tables/Stage.h"

namespace engine {
class Random;
}

// Dungeons, their stages and who lives there. The key of a stage is its dungeon's id plus its number, and
// finds its row in every Table_Stage_ table.

// None when the dungeon has no such stage: the neighbours of a stage are looked for like this.
const Table_Stage_Stage::Values* FindStage(int32_t dungeon_id, int32_t stage_no);
std::vector<const Table_Stage_Stage::Values*> StagesOfDungeon(int32_t dungeon_id);
// The key of the first stage where a monster lives, 0 for none.
int32_t StageOfMonster(int32_t monster_id);

// An item that a stage gives; `options` are written as JSON, or blank.
struct StageReward {
  int32_t item_id, count;
  std::string_view options;
};
std::vector<StageReward> StageRewards(const Table_Stage_Clear_Condition::Values& stage, bool is_first_clear);

// The map objects that a run scatters in its rooms, with their weights.
struct WeightedObject {
  int32_t map_object, weight;
};
std::vector<WeightedObject> CommonMapObjects(const Table_Stage_MapEnv::Values& stage);

// ---- The boss rush

// None, with a line in the log, for a boss that has no row.
const Table_Boss::Values* FindBoss(EBossType type);
// The key of the stage that a boss rules, 0 for none.
int32_t StageOfBoss(EBossType type);
// The cells of a boss's room.
int32_t BossRoomCells(EBossType type);
// The stage that is as hard as a level asks; none below the first.
const Table_Stage_Stage::Values* StageForLevel(int32_t level);
// The boss for that level, 0 for none.
int32_t BossForLevel(int32_t level);
// A map object for its rooms, 0 for nothing.
int32_t DrawBossRushObject(engine::Random& random);
