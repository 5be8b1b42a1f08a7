#pragma once
#include "tables/Stage.h"

// What stages can drop, for the player to know. The server rolls what really falls.

// The items to look forward to in a stage: skill books, the drops by category, then what its monsters carry.
std::vector<int32_t> BootyOfStage(const Table_Stage_Stage::Values& stage);
// Where an item drops; the last is a raid that gives everything. None when it drops nowhere.
std::vector<const Table_Stage_Stage::Values*> StagesThatDrop(int32_t item_id);
