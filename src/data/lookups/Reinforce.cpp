/*
 * Works out from table rows what a step of reinforcing or a repair gives, costs and risks, and
 * changes nothing itself. A row of the reinforce table is keyed by the level it leads to, so the
 * price and chance of a step stand in the same row as the bonus that the new level brings. Base
 * values and scrolls both go through the list of slots, so a type that is not in it gets neither
 * bonus nor scroll. A price whose row is missing comes back as an empty optional, which is not the
 * same as a count of 0.
 */
#include "data/lookups/Reinforce.h"

#include "data/lookups/Items.h"
#include "data/lookups/Rows.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"

namespace {

// The number of an equipment slot in Table_ItemReinforceRatio_Reinforce_Range, and its column of flat
// bonuses.
struct ReinforceSlot {
  EItemType type;
  int32_t range;
  // A pointer to the column, so that one calculation serves every slot.
  int32_t ReinforceStep::*bonus;
};
constexpr ReinforceSlot kReinforceSlots[] = {{EItemType::Weapon, 1, &ReinforceStep::_effect_reinforce},
                                             {EItemType::Helm, 2, &ReinforceStep::_effect_helm},
                                             {EItemType::Armor, 3, &ReinforceStep::_effect_armor},
                                             {EItemType::Gloves, 4, &ReinforceStep::_effect_glove},
                                             {EItemType::Shoes, 5, &ReinforceStep::_effect_shoes},
                                             {EItemType::Necklace, 6, &ReinforceStep::_effect_necklace},
                                             {EItemType::Earring, 7, &ReinforceStep::_effect_earring},
                                             {EItemType::Ring, 8, &ReinforceStep::_effect_ring}};

const ReinforceSlot* FindSlot(EItemType type) {
  for (const ReinforceSlot& slot : kReinforceSlots) {
    if (slot.type == type) return &slot;
  }
  return nullptr;
}

// Whole attributes are kept in thousandths.
bool IsInThousandths(EEquipOption option) {
  using enum EEquipOption;
  static constexpr EEquipOption kOptions[] = {Str,     Dex,     Int,     Wis,     Con,       Luk,
                                              Phy_Att, Mag_Att, Phy_Def, Mag_Def, RestoreHp, RestoreMp};
  return std::find(std::begin(kOptions), std::end(kOptions), option) != std::end(kOptions);
}

// These options gain just the table's bonus, while the rest gain at least the level. The last test
// goes by the enum's numeric order: whatever stands above CriDmgReduceRate is plain, so the place
// of a new option there decides its rule.
bool IsPlain(EEquipOption option) {
  using enum EEquipOption;
  return option == None || option == Att || option == ItemRate || option == Accuracy || option > CriDmgReduceRate;
}

}  // namespace

int32_t ItemTool::CalculateReinforceStatus(EItemType equipType, int32_t startValue, int32_t level) {
  const ReinforceSlot* slot = FindSlot(equipType);
  if (!slot || startValue == 0 || level == 0) return startValue;
  const ReinforceStep* step = RowOf<Table_ItemReinforceRatio>(level);
  // The row holds the whole bonus of the level, not the gain of one step, so `startValue` must
  // come without it.
  return step ? startValue + step->*slot->bonus : startValue;
}

int32_t ItemTool::Hardened(EItemType type, int32_t value) {
  constexpr float kShare = 0.03f;
  // Rounded to whole points: 100 becomes 103 and 17 becomes 18, but 16 stays, as 0.48 rounds to 0.
  return type == EItemType::Weapon ? value + engine::ToInt32(std::round(static_cast<float>(value) * kShare)) : value;
}

int32_t ItemTool::CalculateReinforceOption(EEquipOption option, int32_t startValue, int32_t level) {
  if (startValue == 0 || level == 0) return startValue;
  const ReinforceStep* step = RowOf<Table_ItemReinforceRatio>(level);
  const int32_t bonus = step ? step->_effect_stats : 0;
  // Hp and Mp keep their value at any level.
  if (option == EEquipOption::Hp || option == EEquipOption::Mp) return startValue;
  if (IsInThousandths(option)) return startValue + bonus * 1000;
  // With a bonus of 2 at level 5, a plain option gains 2 and another gains 5. Without a row the
  // bonus is 0, yet the other still gains 5.
  return startValue + (IsPlain(option) ? bonus : std::max(bonus, level));
}

// Asks the table directly and not through RowOf, because running out of rows is the normal end and
// needs no line in the log.
const ReinforceStep* NextReinforceStep(int32_t level) { return Table_ItemReinforceRatio::GetItem(level + 1); }

ReinforceGrade GradeOfLevel(int32_t level) {
  ReinforceGrade grade{0, level};
  for (int32_t key = 1; key <= level; ++key) {
    const ReinforceStep* step = Table_ItemReinforceRatio::GetItem(key);
    // A merging row opens a grade and is its first step. If only row 6 merges, level 7 is grade 1,
    // step 7 - 6 + 1 = 2, and level 5 stays grade 0, step 5.
    if (step && step->_merge != 0) grade = {grade.grade + 1, level - key + 1};
  }
  return grade;
}

int32_t ReinforceChance(const ReinforceStep& step, float bonus) {
  // In whole millionths, so that 5 % more is exactly that.
  const double factor = 1e6 + std::round(static_cast<double>(bonus) * 1e6);
  // A ratio of 500,000 with a bonus of 0.05 gives 500,000 * 1,050,000 / 1e6 = 525,000. The cap
  // keeps a large bonus from going past certainty.
  return std::min(engine::ToInt32(engine::RoundToEven(step._success_ratio * factor / 1e6)), 1'000'000);
}

std::string ChanceText(int32_t millionths) {
  return engine::Format("{0:0.####}%", std::min(millionths, 1'000'000) / 10'000.0);
}

std::optional<int64_t> ReinforceGold(const ReinforceStep& step, const Table_Item_Base::Values& item) {
  const auto* grade = RowOf<Table_ItemReinforceRatio_Reinforce_Grade>(item._equip_level);
  if (!grade) return {};
  // The item's equip level picks the factor: 200 gold at a factor of 3 makes 600.
  return step._gold * grade->_value;
}

std::optional<ItemCount> ReinforceScroll(const Table_Item_Base::Values& item) {
  const ReinforceSlot* slot = FindSlot(item._item_type);
  const auto* range = slot ? RowOf<Table_ItemReinforceRatio_Reinforce_Range>(slot->range) : nullptr;
  if (!range) return {};
  // Twenty item levels share a band: 1 to 20 give case 0, 81 to 100 give case 4.
  switch ((item._item_level - 1) / 20) {
    case 0: return ItemCount{range->_range1_need_item, range->_range1_need_count};
    case 1: return ItemCount{range->_range2_need_item, range->_range2_need_count};
    case 2: return ItemCount{range->_range3_need_item, range->_range3_need_count};
    case 3: return ItemCount{range->_range4_need_item, range->_range4_need_count};
    case 4: return ItemCount{range->_range5_need_item, range->_range5_need_count};
    // A known price of nothing, unlike the empty answer above for a missing row.
    default: return ItemCount{};
  }
}

ItemCount DestructionCompensation(int32_t item_id, int32_t level) {
  const auto* for_item = RowOf<Table_ItemReinforceRatio_Equip_Destroyed>(item_id);
  const auto* for_level = RowOf<Table_ItemReinforceRatio_Reinforce_Destroyed>(level);
  // Both amounts add up. A missing row counts as 0 and leaves the other one standing.
  return {ItemId::kSteelSplinters, (for_item ? for_item->_value : 0) + (for_level ? for_level->_value : 0)};
}

std::optional<Repair> FindRepair(const Table_Item_Base::Values& item, int32_t condition) {
  const bool is_weapon = item._item_type == EItemType::Weapon;
  const bool is_armor = item._item_type == EItemType::Helm || item._item_type == EItemType::Armor ||
                        item._item_type == EItemType::Gloves || item._item_type == EItemType::Shoes;
  // Weapons can be repaired from condition 7 and armor pieces from 8; jewellery never passes.
  if (!(is_weapon && condition >= 7) && !(is_armor && condition >= 8)) return {};
  // The chance rows are keyed one below the condition, so a weapon at 7 reads row 6.
  const FixChanceRow* row =
      is_weapon ? RowOf<Table_ItemFixRatio_Weapon>(condition - 1) : RowOf<Table_ItemFixRatio_Defense>(condition - 1);
  const auto* materials = Table_ItemFixRatio::GetItem(item._key);
  if (!row || !materials) return {};
  const float percent = static_cast<float>(row->_success_ratio) * 0.0001f;
  // Whole percents are cut down, but a chance below 1 keeps its fraction so that it doesn't become
  // 0: a ratio of 125,000 gives 12, and 5,000 gives 0.5.
  return Repair{percent >= 1 ? std::floor(percent) : percent,
                int64_t{row->_gold} * item._item_level,
                {{{materials->_need_item_1, materials->_need_item_1_count},
                  {materials->_need_item_2, materials->_need_item_2_count}}}};
}
