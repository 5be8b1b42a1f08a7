/*
 * Finds buffs by type and perks by group, and steps through the perk trees. Stepping goes over
 * what PerkTrees returns, so trees that are not in use are skipped there as well.
 */
#include "data/lookups/Buffs.h"

#include "core/EnumName.h"
#include "data/lookups/Rows.h"
#include "enums/Combat.h"

namespace {

RowGroups<Table_Buff, &Table_Buff::Values::_type> g_buffs;
RowGroups<Table_Perk, &Table_Perk::Values::_group> g_perks;

// The tree of the nearest key beyond `tree`, else the last one in that direction's order.
const Table_Perk_Group::Values* Leaf(int32_t tree, bool forward) {
  const Table_Perk_Group::Values *nearest = nullptr, *first = nullptr, *last = nullptr;
  for (const auto* row : PerkTrees()) {
    if (!first) first = row;
    last = row;
    // Leaves out `tree` itself and all on the wrong side of it; comparing distances then makes the
    // order of the rows irrelevant.
    if (forward ? row->_key <= tree : row->_key >= tree) continue;
    if (!nearest || std::abs(row->_key - tree) < std::abs(nearest->_key - tree)) nearest = row;
  }
  // Wraps round at the ends: with trees listed as 2, 5 and 9, forward from 9 gives 2, and backward
  // from 2 gives 9. It is null if no tree is in use.
  return nearest ? nearest : forward ? first : last;
}

}  // namespace

const Table_Buff::Values* FindBuff(EBufType type) {
  const auto* row = g_buffs.First(type);
  if (!row) {
    EditorDebug::LogWarning("Table_Buff not found(buff_type = " + EnumName(type) + ")");
  }
  // Null for an unknown type, so callers have to check.
  return row;
}

std::vector<const Table_Perk_Group::Values*> PerkTrees() {
  std::vector<const Table_Perk_Group::Values*> trees;
  for (const auto* row : Table_Perk_Group::_list) {
    if (row->_use) trees.push_back(row);
  }
  return trees;
}

const std::vector<const Table_Perk::Values*>& PerksOfTree(int32_t tree) { return g_perks[tree]; }

int32_t PerkTreeOfClass(int32_t player_class) {
  constexpr int32_t kSignOfCandle = 2, kSignOfBear = 9;
  // Every class value other than Wizard, even an unknown one, gets the second tree.
  return player_class == static_cast<int32_t>(EClass::Wizard) ? kSignOfCandle : kSignOfBear;
}

const Table_Perk_Group::Values* PerkTreeBefore(int32_t tree) { return Leaf(tree, false); }
const Table_Perk_Group::Values* PerkTreeAfter(int32_t tree) { return Leaf(tree, true); }
