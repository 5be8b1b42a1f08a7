/*
 * Merges item records into the ones the hero holds, counts purchases, resolves quickslots and
 * keeps the tutorial steps. Updates find the stored slot by id and overwrite its contents in
 * place, so whoever holds a pointer to that slot sees the new state. What happens to an unknown id
 * differs between the collections.
 */
#include "engine/core/Log.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Shop.h"

namespace {

// The first of the records whose id is that one; none if there is none.
template <class Record>
std::shared_ptr<Record> FindById(const std::vector<std::shared_ptr<Record>>& records, int32_t id) {
  const auto found = std::find_if(records.begin(), records.end(), [&](const auto& record) { return record->id == id; });
  return found == records.end() ? nullptr : *found;
}

// The slot stays where it is.
void TakeOver(DBGame_tb_player_inventory& slot, const DBGame_tb_player_inventory& item) {
  slot.item_id = item.item_id;
  slot.item_count = item.item_count;
  // Assigns the pointer, so the slot and the incoming item share one options object from here on.
  slot.item_options = item.item_options;
  slot.vested = item.vested;
  slot.locked = item.locked;
}

template <class Wants>
int32_t CountBought(const DBGame_tb_player& player, const Wants& wants) {
  int64_t sum = 0;
  for (const auto& bought : player.cashitem_buy_log) {
    if (wants(*bought)) sum += bought->item_count;
  }
  // The sum is 64 bits wide and counts only if it fits the result: 3,000,000,000 would give 0
  // instead of a wrapped negative number.
  return sum == static_cast<int32_t>(sum) ? static_cast<int32_t>(sum) : 0;
}

}  // namespace

void DBGame_tb_player::UpdateInventory(const std::shared_ptr<DBGame_tb_player_inventory>& item) {
  if (!item) return;
  if (const auto slot = inventory.Find(item->id)) return TakeOver(*slot, *item);
  // An unknown id is logged but accepted: the caller's object itself becomes the slot.
  engine::LogError("game", "이상한 아이템이다.");  // a strange item
  inventory.Set(item->id, item);
}

void DBGame_tb_player::UpdateBookcase(const DBGame_tb_player_inventory& item) {
  // Unlike the inventory, an id that the bookcase does not have is passed over without a word. The
  // decocase does the same.
  if (const auto slot = FindById(bookcase, item.id)) TakeOver(*slot, item);
}

void DBGame_tb_player::UpdateDecocase(const DBGame_tb_player_inventory& item) {
  if (const auto slot = FindById(decocase, item.id)) TakeOver(*slot, item);
}

void DBGame_tb_player::UpdateInnWarehouse(const std::shared_ptr<DBGame_tb_player_inn_warehouse>& item) {
  if (!item) return;
  const auto stored = FindById(innwarehouse_items, item->id);
  if (stored) {
    // Only the count is taken over for an item already stored.
    stored->item_count = item->item_count;
  } else {
    innwarehouse_items.push_back(item);
  }
}

int32_t DBGame_tb_player::GetBuyCountViaThisPlayer(int32_t item_id) const {
  return CountBought(*this, [&](const DBGame_tb_player_cashitem_buy_log& bought) {
    // The log may also hold purchases of the account's other heroes, so the hero's id has to match
    // as well.
    return bought.item_id == item_id && bought.player_id == id;
  });
}

int32_t DBGame_tb_player::GetBuyCountViaThisAccount(int32_t item_id) const {
  return CountBought(*this, [&](const DBGame_tb_player_cashitem_buy_log& bought) { return bought.item_id == item_id; });
}

template <class Row>
std::shared_ptr<Row> DBGame_tb_player::GetQuickSlotItem(const DBGame_tb_player_quickslot& slot) const {
  // The row type asked for decides where to look, and a slot that points elsewhere gives null.
  // With both flags set the equipment wins, so asking for an inventory row then finds nothing.
  if constexpr (std::is_same_v<Row, DBGame_tb_player_equipment>) {
    return slot.in_equipments ? equipment.Find(slot.item_id) : nullptr;
  } else {
    return slot.in_inventory && !slot.in_equipments ? inventory.Find(slot.item_id) : nullptr;
  }
}
// The template's body is in this source file, so callers elsewhere can link only to the two row
// types instantiated here.
template std::shared_ptr<DBGame_tb_player_equipment> DBGame_tb_player::GetQuickSlotItem(
    const DBGame_tb_player_quickslot&) const;
template std::shared_ptr<DBGame_tb_player_inventory> DBGame_tb_player::GetQuickSlotItem(
    const DBGame_tb_player_quickslot&) const;

// ---- The tutorial ----

int32_t DBGame_tb_player::GetTutorialStep(ETutorialMission mission) const {
  const auto place = static_cast<size_t>(mission);
  // A mission past the end of a shorter list reads as not begun, so the list need not grow for
  // reading.
  return place < tutorial.size() ? tutorial[place] : TUTORIAL_INIT;
}

void DBGame_tb_player::SetTutorialStep(ETutorialMission mission, int32_t step) {
  const auto place = static_cast<size_t>(mission);
  // Grows just far enough: mission 60 in a list of 50 makes 61 entries, and the missions between
  // get TUTORIAL_INIT.
  if (place >= tutorial.size()) tutorial.resize(place + 1, TUTORIAL_INIT);
  tutorial[place] = step;
}

bool DBGame_tb_player::IsTutorialCompleted(ETutorialMission mission) const {
  return GetTutorialStep(mission) == TUTORIAL_COMPLETE;
}
void DBGame_tb_player::SetTutorialCompleted(ETutorialMission mission) { SetTutorialStep(mission, TUTORIAL_COMPLETE); }
// Resets the steps but keeps the list's length.
void DBGame_tb_player::ResetTutorial() { std::fill(tutorial.begin(), tutorial.end(), TUTORIAL_INIT); }
