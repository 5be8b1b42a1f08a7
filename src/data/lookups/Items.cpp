/*
 * Sorts items by ranges of their ids, and compares what an item asks for with what a hero has. The
 * checks keep no state; the stat checks all rest on one fixed order of six values.
 */
#include "data/lookups/Items.h"

#include "data/lookups/Pets.h"
#include "data/records/ItemOptions.h"
#include "records/Item.h"
#include "records/Player.h"

bool IsSkinItem(int32_t item_id) { return item_id >= 2000 && item_id <= 3999; }

bool TakesSlot(int32_t item_id) {
  // Covers ids 1 to 3 and 7 to 99, so 4, 5 and 6 do take a slot.
  const bool is_money = item_id < ItemId::kRedSoulStone || (item_id > 6 && item_id < 100);
  return !is_money && item_id != ItemId::kEntryTicket && item_id != ItemId::kMopUpTicket && item_id != ItemId::kBag &&
         !IsSkinItem(item_id) && !IsPetItem(item_id);
}

bool IsForClass(int32_t item_id, int32_t hero_class) {
  const auto* item = Table_Item_Base::GetItem(item_id);
  return item && (item->_class <= static_cast<int32_t>(EClass::All) || item->_class == hero_class);
}

SixStats StatsOf(const DBGame_tb_player_stat& stat) {
  return {stat.strength, stat.intelligence, stat.dexterity, stat.constitution, stat.wisdom, stat.luck};
}

std::optional<size_t> FirstStatTooLow(const Table_Item_Base::Values& item, const SixStats& stats) {
  const SixStats needs{item._need_str, item._need_int, item._need_dex, item._need_con, item._need_wis, item._need_luk};
  // Compares by index, so this list and StatsOf must keep the same order.
  for (size_t i = 0; i < needs.size(); ++i)
    if (stats[i] < needs[i]) return i;
  return std::nullopt;
}

bool MeetsNeeds(const Table_Item_Base::Values& item, const SixStats& stats) { return !FirstStatTooLow(item, stats); }

bool CanChangeHands(bool is_bound, const DBGame_tb_item_option* options) {
  return !is_bound || (options && options->runes && options->runes->HasRune(ItemId::kRuneOfFreedom));
}

// Rarity 4 gives 2 * 3 = 6; the max keeps rarity 0 from going below zero.
int32_t UsualRuneCapacity(EEquipRarity rarity) { return 2 * std::max(static_cast<int32_t>(rarity) - 1, 0); }
