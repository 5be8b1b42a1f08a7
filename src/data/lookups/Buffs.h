#pragma once
#include "tables/Buff.h"

// The row of a kind of buff; none, with a line in the log, when it has none.
const Table_Buff::Values* FindBuff(EBufType type);

// The perk trees on offer, in their order.
std::vector<const Table_Perk_Group::Values*> PerkTrees();
const std::vector<const Table_Perk::Values*>& PerksOfTree(int32_t tree);
// The tree that makes the attacks of a class stronger: wizards study the sign of the candle, others that of the bear.
int32_t PerkTreeOfClass(int32_t player_class);
// The tree that leafing to the left or to the right from `tree` leads to, round and round. None without
// trees.
const Table_Perk_Group::Values* PerkTreeBefore(int32_t tree);
const Table_Perk_Group::Values* PerkTreeAfter(int32_t tree);
