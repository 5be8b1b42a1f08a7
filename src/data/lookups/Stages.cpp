/*
 * Answers where stages, monsters and bosses are found, what a stage pays, and how far a hero has
 * come. A stage's key is its dungeon's id plus its number, and look-ups build keys that way.
 * Whether a stage is open is judged in two ways from the hero's clears: IsOpenToEnter goes by the
 * conditions in the tables, while IsOpenOnMap lets the dungeons follow one another in the order of
 * their ids. Several searches stop at the first fitting row, so the order of rows in the tables
 * matters.
 */
#include "data/lookups/Stages.h"

#include "data/lookups/Constants.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Rows.h"
#include "engine/value/Numbers.h"
#include "records/Stage.h"

namespace {

RowGroups<Table_Stage_Clear_Condition, &Table_Stage_Clear_Condition::Values::_boss_type> g_boss_stages;
RowGroups<Table_Boss, &Table_Boss::Values::_boss_type> g_bosses;

bool Contains(const std::array<int32_t, 10>& monsters, int32_t monster_id) {
  return std::find(monsters.begin(), monsters.end(), monster_id) != monsters.end();
}

// Goes in file order and gives the stage's key, or 0 when the monster lives in none.
template <class Table>
int32_t FirstStageWith(int32_t monster_id) {
  constexpr int32_t kFirstStage = 1000;  // before it are tutorials and parades
  for (const auto* stage : Table::_list) {
    if (stage->_key >= kFirstStage && Contains(stage->_id, monster_id)) return stage->_key;
  }
  return 0;
}

// Looks among the five dungeons, whose rows rise by `level_of`; fields, raid and mine have a hardness of their own.
// Between two rows the higher one counts, and above the last one that.
template <class Table, class Row>
const typename Table::Values* RowForLevel(int32_t Row::*level_of, int32_t level) {
  const typename Table::Values* below = nullptr;
  for (const auto* row : Table::_list) {
    if (!IsDungeonId(row->_key)) continue;
    // With rows at 10 and 20, level 10 gives the first, 15 the second and 25 the second again.
    // Level 5, below them all, gives none. Where rows share a level, the last of them counts for
    // it.
    if (row->*level_of > level) return below && below->*level_of < level ? row : below;
    below = row;
  }
  return below;
}

}  // namespace

const Table_Stage_Stage::Values* FindStage(int32_t dungeon_id, int32_t stage_no) {
  // The sum saturates, so that extreme arguments can't overflow.
  const auto* row = Table_Stage_Stage::GetItem(engine::SaturatingAdd(dungeon_id, stage_no));
  // Different pairs can have the same sum, as 1000 + 101 and 1100 + 1 do, so the row has to
  // confirm both parts.
  return row && row->_dungeon_id == dungeon_id && row->_stage_no == stage_no ? row : nullptr;
}

std::vector<const Table_Stage_Stage::Values*> StagesOfDungeon(int32_t dungeon_id) {
  std::vector<const Table_Stage_Stage::Values*> stages;
  for (const auto* row : Table_Stage_Stage::_list) {
    const bool is_here = row->_dungeon_id == dungeon_id;
    // Collecting begins at stage 1 and ends with the first row of another dungeon. The rows of a
    // dungeon must therefore stand together in the table, stage 1 first.
    if (is_here && (!stages.empty() || row->_stage_no == 1)) stages.push_back(row);
    if (!is_here && !stages.empty()) break;
  }
  return stages;
}

int32_t StageOfMonster(int32_t monster_id) {
  const auto* monster = RowOf<Table_Character_Monster>(monster_id);
  // An unknown monster counts as None and ends at 0, like any type without a case.
  switch (monster ? monster->_monster_type : EMonsterType::None) {
    case EMonsterType::Normal: return FirstStageWith<Table_Stage_Monster_Normal>(monster_id);
    case EMonsterType::Elite: return FirstStageWith<Table_Stage_Monster_Elite>(monster_id);
    case EMonsterType::Boss:
      for (const auto* stage : Table_Stage_Monster_Boss::_list) {
        // Only the first place of a boss row is compared, and low keys are not left out here as
        // they are in FirstStageWith.
        if (stage->_id[0] == monster_id) return stage->_key;
      }
      return 0;
    default: return 0;
  }
}

std::vector<StageReward> StageRewards(const Table_Stage_Clear_Condition::Values& stage, bool is_first_clear) {
  const auto& items = is_first_clear ? stage._reward : stage._repeat_reward;
  const auto& counts = is_first_clear ? stage._count : stage._repeat_count;
  const auto& options = is_first_clear ? stage._option : stage._repeat_option;
  std::vector<StageReward> rewards;
  for (size_t i = 0; i < items.size(); ++i) {
    // The three columns belong together by index. Empty places are skipped, so an index in the
    // result need not be the one in the row.
    if (items[i] != 0) rewards.push_back({items[i], counts[i], options[i]});
  }
  return rewards;
}

std::vector<WeightedObject> CommonMapObjects(const Table_Stage_MapEnv::Values& stage) {
  std::vector<WeightedObject> objects;
  for (size_t i = 0; i < stage._id.size(); ++i) {
    // An object needs both an id and a weight; without either it could not be drawn.
    if (stage._id[i] != 0 && stage._w[i] != 0) objects.push_back({stage._id[i], stage._w[i]});
  }
  return objects;
}

// ---- How far a hero has come

const DBGame_tb_player_stage_clear* FindStageClear(const DBGame_tb_player& player, int32_t dungeon_id,
                                                   int32_t stage_no) {
  // The pointer handed out still belongs to the player's list, so it must not outlive the entry.
  for (const auto& clear : player.stage_clears)
    if (clear->dungeon_id == dungeon_id && clear->stage_no == stage_no) return clear.get();
  return nullptr;
}

// The highest stage number among the clears, whatever their order; 0 when there are none in that
// dungeon.
int32_t LastClearedStageNo(const DBGame_tb_player& player, int32_t dungeon_id) {
  int32_t last = 0;
  for (const auto& clear : player.stage_clears)
    if (clear->dungeon_id == dungeon_id) last = std::max(last, clear->stage_no);
  return last;
}

int32_t LastClearedField(const DBGame_tb_player& player) {
  // The first stage of the first field stands in for a hero who has cleared no field.
  int32_t key = kFirstFieldId + 1;
  // Later entries overwrite earlier ones, so the last field in the list counts, not the highest.
  for (const auto& clear : player.stage_clears)
    if (IsFieldId(clear->dungeon_id)) key = clear->dungeon_id + clear->stage_no;
  return key;
}

// ---- Is a stage open?

bool IsOpenToEnter(const DBGame_tb_player& player, const Table_Stage_Stage::Values& stage) {
  // The levels for raid and mine come before all else: below them even a stage that was cleared
  // before stays shut.
  if (stage._dungeon_id == kRaidId && player.stat->level < Constants::RaidLevel.Whole()) return false;
  if (stage._dungeon_id == kMineId && player.stat->level < Constants::MineLevel.Whole()) return false;
  // A later stage of the same dungeon will do as well: where stage 5 is asked for, a clear of 7
  // opens it. An entry with a count of 0 opens nothing.
  const auto opens_it = [&](const auto& clear) {
    return clear->clear_count > 0 && clear->dungeon_id == stage._open_condition_dungeon_id &&
           clear->stage_no >= stage._open_condition_stage_no;
  };
  // Three ways lead in: no condition, a condition that is met, or an earlier clear of this very
  // stage.
  return stage._open_condition_dungeon_id == 0 || std::ranges::any_of(player.stage_clears, opens_it) ||
         player.GetStageClearCount(stage._dungeon_id, stage._stage_no) > 0;
}

bool IsOpenToEnter(const DBGame_tb_player& player, const Table_Stage_Dungeon::Values& dungeon) {
  // A condition on stage 0 is met by everybody, since LastClearedStageNo gives 0 where nothing was
  // cleared.
  return player.stat->level >= dungeon._open_condition_player_level &&
         LastClearedStageNo(player, dungeon._open_condition_dungeon_id) >= dungeon._open_condition_stage_no;
}

bool IsOpenOnMap(const DBGame_tb_player& player, const Table_Stage_Stage::Values& stage) {
  const int32_t dungeon = stage._dungeon_id;
  // Places outside the range of fields and dungeons are not held back here, nor is a stage that
  // has an entry among the clears.
  if (dungeon < kFirstFieldId || dungeon > kLastDungeonId || FindStageClear(player, dungeon, stage._stage_no))
    return true;
  if (IsFieldId(dungeon))
    return LastClearedStageNo(player, stage._open_condition_dungeon_id) >= stage._open_condition_stage_no;
  // The first dungeon counts as cleared up to stage 3, so a new hero finds stages 1 to 4 open.
  // That also keeps it from asking below for a dungeon before it.
  const int32_t cleared = std::max(LastClearedStageNo(player, dungeon), dungeon == kFirstDungeonId ? 3 : 0);
  const int32_t before = dungeon - kDungeonIdStep;
  // A dungeon not yet begun opens with the last stage of the one before.
  if (cleared == 0 && !player.IsStageCleared(before, LastStageNo(before))) return false;
  return stage._stage_no <= cleared + 1;
}

// ---- The boss rush

const Table_Boss::Values* FindBoss(EBossType type) {
  const auto* row = g_bosses.First(type);
  // Row groups answer a missing row silently, so the log line is written here.
  if (!row) {
    EditorDebug::LogError("Table_Boss not found(boss_type = " + std::to_string(static_cast<int32_t>(type)) + ")");
  }
  return row;
}

int32_t StageOfBoss(EBossType type) {
  const auto* stage = g_boss_stages.First(type);
  return stage ? stage->_key : 0;
}

int32_t BossRoomCells(EBossType type) {
  constexpr int32_t kUsual = 10;
  const auto* room = Table_Stage_Boss_Room::GetItem(StageOfBoss(type));
  // A boss without a stage asks for key 0, and a row with that key doesn't count as a room.
  return room && room->_key != 0 ? room->_cell_count : kUsual;
}

const Table_Stage_Stage::Values* StageForLevel(int32_t level) {
  return RowForLevel<Table_Stage_Stage>(&Table_Stage_Stage::Values::_stage_level, level);
}

int32_t BossForLevel(int32_t level) {
  const auto* row = RowForLevel<Table_Stage_Monster_Boss>(&Table_Stage_Monster_Boss::Values::_level_min, level);
  // The boss in the row's first place stands for the level; 0 when no row fits.
  return row ? row->_id[0] : 0;
}

int32_t DrawBossRushObject(engine::Random& random) {
  using Row = Table_BossRush_Dungeon_MapObject::Values;
  const Row* row = DrawByWeight(Table_BossRush_Dungeon_MapObject::_list, &Row::_weight, random);
  // 0 when the weights add up to nothing.
  return row ? row->_key : 0;
}
