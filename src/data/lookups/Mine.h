#pragma once
#include "tables/Mine.h"

// The mine: its stages grow by upgrades, and its chests hold more than others.

// What an upgrade level of a mine stage costs and does; none when there is no such level.
const Table_MineUpgrade::Values* FindMineUpgrade(int32_t dungeon_id, int32_t stage_no, int32_t level);
int32_t HighestMineLevel(int32_t dungeon_id, int32_t stage_no);

// The items that a chest may hold, for the player to look forward to.
std::vector<int32_t> MineChestItems(int32_t chest_id);
