#pragma once
#include "data/lookups/ItemCount.h"
#include "tables/Item.h"
#include "tables/Reinforce.h"

// Reinforcing and repairing equipment. The server decides what comes of it; these tell what it takes and
// gives. A price that is not known is none: the step must then be refused, never given away.

namespace ItemTool {

// A base value of an item, and the value of an option, at a reinforce level.
int32_t CalculateReinforceStatus(EItemType equipType, int32_t startValue, int32_t level);
int32_t CalculateReinforceOption(EEquipOption option, int32_t startValue, int32_t level);

// What a base value has become after one more step. Each hardens a weapon's own attack, by the same share in every
// grade; what comes on top by its level is the above.
int32_t Hardened(EItemType type, int32_t value);

}  // namespace ItemTool

using ReinforceStep = Table_ItemReinforceRatio::Values;

// The step that leads on from a level, by grade-up when its `_merge` is not 0; none from the highest level.
const ReinforceStep* NextReinforceStep(int32_t level);

// Levels are shown as a grade and the steps within it: +6 is the first step of grade 1.
struct ReinforceGrade {
  int32_t grade, step;
};
ReinforceGrade GradeOfLevel(int32_t level);

// The chance of a step in millionths, with the hero's bonus (0.05 is 5 % more), and as the player reads it.
int32_t ReinforceChance(const ReinforceStep& step, float bonus);
std::string ChanceText(int32_t millionths);

std::optional<int64_t> ReinforceGold(const ReinforceStep& step, const Table_Item_Base::Values& item);
// Items above level 100 take no scroll: its count is 0.
std::optional<ItemCount> ReinforceScroll(const Table_Item_Base::Values& item);
// What consoles the player for an item that a step from `level` has destroyed.
ItemCount DestructionCompensation(int32_t item_id, int32_t level);

struct Repair {
  float percent;  // chance
  int64_t gold;
  std::array<ItemCount, 2> materials;
};
// None when an item of that condition cannot be repaired, or need not be.
std::optional<Repair> FindRepair(const Table_Item_Base::Values& item, int32_t condition);
