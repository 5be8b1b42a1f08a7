/*
 * Finds the upgrade rows of mine stages, works out how many picks a chest takes, and lists what it
 * may hold. Everything is read from the tables on each call.
 */
#include "data/lookups/Mine.h"

#include "data/lookups/Rows.h"
#include "records/Mine.h"
#include "tables/ItemBox.h"

namespace {

// Works for any table whose rows have _item_id; an item in several rows is listed as often.
template <class Table>
std::vector<int32_t> ItemsOf() {
  std::vector<int32_t> items;
  for (const auto* row : Table::_list) items.push_back(row->_item_id);
  return items;
}

}  // namespace

const Table_MineUpgrade::Values* FindMineUpgrade(int32_t dungeon_id, int32_t stage_no, int32_t level) {
  for (const auto* row : Table_MineUpgrade::_list) {
    if (row->_dungeon_id == dungeon_id && row->_stage_no == stage_no && row->_level == level) return row;
  }
  return nullptr;
}

int32_t HighestMineLevel(int32_t dungeon_id, int32_t stage_no) {
  // Stays 0 when the stage has no upgrades.
  int32_t highest = 0;
  for (const auto* row : Table_MineUpgrade::_list) {
    if (row->_dungeon_id == dungeon_id && row->_stage_no == stage_no) highest = std::max(highest, row->_level);
  }
  return highest;
}

int32_t PicksOfLock(int32_t chest_id) {
  const auto* row = RowOf<Table_MineChest>(chest_id);
  // A chest without a row counts as one pick.
  return row ? row->_need_item_count : 1;
}

int32_t PicksToOpen(const DBGame_tb_player_mine_chest& chest) {
  constexpr int32_t kMinute = 60;
  const int32_t whole = PicksOfLock(chest.chest_id);
  if (!chest.unlocked) return whole;
  // With 150 seconds left, 150 / 60 + 1 = 3 picks; at exactly 60 it is 2. The min keeps a full
  // clock from costing one more than the lock.
  return chest.remains > 0 ? std::min(chest.remains / kMinute + 1, whole) : 0;
}

std::vector<int32_t> MineChestItems(int32_t chest_id) {
  switch (chest_id) {
    case 120: return ItemsOf<Table_ItemBox_Mine_1>();
    case 121: return ItemsOf<Table_ItemBox_Mine_2>();
    case 122: return ItemsOf<Table_ItemBox_Mine_3>();
    case 123: return ItemsOf<Table_ItemBox_Mine_4>();
    case 124: return ItemsOf<Table_ItemBox_Mine_5>();
    default: return {};
  }
}
