#pragma once
#include "records/Player.h"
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

// ---- How far a hero has come. A record of clears is there from the first clear on.

// None for a stage that was never cleared.
const DBGame_tb_player_stage_clear* FindStageClear(const DBGame_tb_player& player, int32_t dungeon_id,
                                                   int32_t stage_no);
// The highest stage that the hero has cleared there, 0 for none.
int32_t LastClearedStageNo(const DBGame_tb_player& player, int32_t dungeon_id);
// The key of the field where the hero has won last; of the first field before that.
int32_t LastClearedField(const DBGame_tb_player& player);

// ---- Is a stage open? It depends on who asks. What was cleared once is open to all of them.

// Whether the server lets the hero in: it has cleared the stage that opens this one, or a later one of that dungeon,
// and has the level that the raid and the mine ask for.
bool IsOpenToEnter(const DBGame_tb_player& player, const Table_Stage_Stage::Values& stage);
// Whether it has the level and the clear that a whole dungeon asks for, as the parade and the towers do.
bool IsOpenToEnter(const DBGame_tb_player& player, const Table_Stage_Dungeon::Values& dungeon);
// Whether the map shows its door open. A field's is opened by a stage of a dungeon, a dungeon's by the one before it;
// the first four of the first dungeon always are.
bool IsOpenOnMap(const DBGame_tb_player& player, const Table_Stage_Stage::Values& stage);

// ---- The boss rush

// None, with a line in the log, for a boss that has no row.
const Table_Boss::Values* FindBoss(EBossType type);
// The key of the stage that a boss rules, 0 for none.
int32_t StageOfBoss(EBossType type);
// The cells of a boss's room.
int32_t BossRoomCells(EBossType type);
// The stage of the five dungeons that is as hard as a level asks; none below the first.
const Table_Stage_Stage::Values* StageForLevel(int32_t level);
// The boss who rules there at that level, 0 for none.
int32_t BossForLevel(int32_t level);
// A map object for its rooms, 0 for nothing.
int32_t DrawBossRushObject(engine::Random& random);
