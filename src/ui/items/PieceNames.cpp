/*
 * Puts reinforced levels and lists of pieces into words for the player, and tells which pieces are
 * precious. NamesOf uses NameOfLevel for the pieces that are reinforced, and colours each name by
 * its rarity.
 */
#include "ui/items/PieceNames.h"

#include "data/GlobalColors.h"
#include "data/lookups/Reinforce.h"
#include "data/tables/TableManager.h"
#include "game/items/ItemInfo.h"
#include "ui/items/ItemScreens.h"

using ItemScreens::RowIn;

std::string NameOfLevel(int32_t level) {
  // GradeOfLevel splits the level in two; while the grade is 0 the step stands alone.
  const auto [grade, step] = GradeOfLevel(level);
  const std::string steps = TableManager::GetString(1168 /* +{0} */, step);
  return grade > 0 ? TableManager::GetString(3145 /* Grade {0} */, grade) + " " + steps : steps;
}

bool IsPrecious(const Slot& slot) {
  const auto equip = slot.Equip();
  return equip && equip->_baseInfo && (equip->_baseInfo->_rarity >= EEquipRarity::Epic || equip->_reinforce > 0);
}

std::string NamesOf(std::vector<SlotPointer> slots) {
  constexpr size_t kMostNames = 4;
  // Pieces of equal rarity keep the order they came in. Each slot must hold an item with a table
  // row, since the row is read unchecked here and below.
  std::ranges::stable_sort(slots, std::greater(), [](const SlotPointer& slot) { return RowIn(slot)->_rarity; });
  std::string names;
  for (const SlotPointer& slot : slots | std::views::take(kMostNames)) {
    const auto equip = slot->Equip();
    const std::string level = equip && equip->_reinforce > 0 ? " " + NameOfLevel(equip->_reinforce) : "";
    names += engine::Format("{0}<color=#{1}>{2}{3}</color>", names.empty() ? "" : "\n",
                            GlobalColors::GetColorStringByRarity(RowIn(slot)->_rarity),
                            TableManager::GetItemName(slot->ItemKey()), level);
  }
  // Of six pieces, four are named and the last line counts the other 2.
  if (slots.size() > kMostNames)
    names += "\n" + TableManager::GetString(244903 /* and {0} more */, slots.size() - kMostNames);
  return names;
}
