/*
 * Carries a piece from one reinforce level to the next and tells which scrolls would protect it on
 * the way. The level goes up first, then the attacks harden, and the options move from the old
 * level to the new.
 */
#include "data/lookups/SmithStep.h"

#include "data/records/ItemOptions.h"
#include "records/Item.h"

void ItemTool::TakeStep(EItemType type, DBGame_tb_item_option& piece) {
  const int32_t level = ++piece.reinforce_level;
  for (int32_t* attack : {&piece.att_min_phy, &piece.att_max_phy, &piece.att_min_mag, &piece.att_max_mag})
    *attack = Hardened(type, *attack);
  if (!piece.options) return;
  // Each option is replaced by a changed copy, so whoever still holds the old one sees its old
  // value.
  for (auto& option : piece.options->options) option = AtLevel(*option, level - 1, level);
}

ItemCount ItemTool::ProtectionOf(const DBGame_tb_item_option& piece) {
  constexpr int32_t kRuneOfTheAnvil = 7006;
  const ReinforceStep* step = NextReinforceStep(piece.reinforce_level);
  if (!step || step->_break_prevention_count == 0 || (piece.runes && piece.runes->HasRune(kRuneOfTheAnvil))) return {};
  return {step->_break_prevention_id, step->_break_prevention_count};
}

std::shared_ptr<ItemRandomOption> ItemTool::AtLevel(ItemRandomOption option, int32_t from, int32_t to) {
  // The value itself cancels out and the difference of the bonuses remains: 12 with a bonus of 2
  // before and 3 after becomes 12 + 15 - 14 = 13.
  if (const auto* row = option._tableInfo)
    option._value += CalculateReinforceOption(row->_equip_option, option._value, to) -
                     CalculateReinforceOption(row->_equip_option, option._value, from);
  return std::make_shared<ItemRandomOption>(option);
}
