#pragma once
#include "tables/Mine.h"

struct DBGame_tb_player_mine_chest;

// The mine: its stages grow by upgrades, and its chests hold more than others.

// What an upgrade level of a mine stage costs and does; none when there is no such level.
const Table_MineUpgrade::Values* FindMineUpgrade(int32_t dungeon_id, int32_t stage_no, int32_t level);
int32_t HighestMineLevel(int32_t dungeon_id, int32_t stage_no);

// How many star picks a chest's lock is worth; its time goes by them, too.
int32_t PicksOfLock(int32_t chest_id);
// How many open it at once: one for each minute begun that it still takes, but never more than before its clock was
// started. 0 if it is ready.
int32_t PicksToOpen(const DBGame_tb_player_mine_chest& chest);

// The items that a chest may hold, for the player to look forward to.
std::vector<int32_t> MineChestItems(int32_t chest_id);
