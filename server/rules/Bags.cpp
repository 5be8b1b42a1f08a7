/*
 * Counts, stacks, adds and removes items in the rows of a hero's inventory. A row with item id 0
 * is empty, and StackSize limits how much a row takes. PutIntoBags and TakeFromBags check the
 * whole amount first, by HasRoom and CountInBags, and only then change rows, so a refusal leaves
 * the bags untouched. Both go through the rows in the order of the inventory, which must not
 * change, as the client repeats the same steps.
 */
#include "server/rules/Bags.h"

#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

namespace server {

int32_t StackSize(int32_t item_id) {
  const auto* item = Table_Item_Base::GetItem(item_id);
  return item ? item->_item_max : 0;
}

BagRow* FindFilled(const HeroRecord& hero, int32_t row_id) {
  BagRow* row = hero.inventory.Find(row_id).get();
  return row && row->item_id != 0 && row->item_count > 0 ? row : nullptr;
}

BagRow* FirstEmptyRow(const HeroRecord& hero) {
  for (const auto& [id, row] : hero.inventory)
    if (row->item_id == 0) return row.get();
  return nullptr;
}

int32_t CountEmptyRows(const HeroRecord& hero) {
  return static_cast<int32_t>(std::ranges::count_if(hero.inventory, [](auto& row) { return !row.second->item_id; }));
}

int64_t CountInBags(const HeroRecord& hero, int32_t item_id) {
  int64_t count = 0;
  for (const auto& [id, row] : hero.inventory)
    if (row->item_id == item_id) count += row->item_count;
  return count;
}

bool HasInBags(const HeroRecord& hero, std::span<const ItemCount> items) {
  // Adds up entries of the same id first; otherwise two demands for 5 would both be met by the
  // same 5 pieces.
  std::map<int32_t, int64_t> wanted;
  for (const ItemCount& item : items) wanted[item.item_id] += item.count;
  return std::ranges::all_of(wanted, [&](const auto& item) { return CountInBags(hero, item.first) >= item.second; });
}

bool HasRoom(const HeroRecord& hero, std::span<const Item> items) {
  std::map<int32_t, int64_t> coming;
  for (const Item& item : items)
    if (TakesSlot(item.id)) coming[item.id] += item.count;

  int64_t rows_needed = 0;
  for (auto [item_id, count] : coming) {
    const int32_t stack = StackSize(item_id);
    // An unknown item has a stack size of 0, which would divide by zero below.
    if (stack < 1) return false;
    for (const auto& [id, row] : hero.inventory)
      if (row->item_id == item_id) count -= std::max(stack - row->item_count, 0);
    // Rounds up to whole rows: 250 pieces with a stack of 100 and a row holding 70 leave 220,
    // which need 3 empty rows.
    if (count > 0) rows_needed += (count + stack - 1) / stack;
  }
  return rows_needed <= CountEmptyRows(hero);
}

std::vector<BagRow*> PutIntoBags(HeroRecord& hero, const Item& item) {
  std::vector<BagRow*> filled;
  if (item.count < 1 || !TakesSlot(item.id) || !HasRoom(hero, item)) return filled;
  const int32_t stack = StackSize(item.id);
  int32_t left = item.count;
  // Moves as much as the row can still hold, and notes the row for the caller.
  const auto pour = [&](BagRow& row) {
    const int32_t poured = std::min(left, stack - row.item_count);
    row.item_count += poured;
    row.vested = item.vested;
    left -= poured;
    filled.push_back(&row);
  };
  for (const auto& [id, row] : hero.inventory)
    if (left > 0 && row->item_id == item.id && row->item_count < stack) pour(*row);
  // HasRoom has counted enough empty rows for what is left, so FirstEmptyRow can't give null here.
  while (left > 0) {
    BagRow& row = *FirstEmptyRow(hero);
    // Each piece has options of its own from now on.
    const engine::ValueMap options = item.options ? item.options->ToMap() : engine::ValueMap();
    // Starts the row with a count of 0, because pour adds the amount and works out the space from
    // it.
    PutInto(row, {item.id, 0, item.options ? std::make_shared<DBGame_tb_item_option>(&options) : nullptr});
    pour(row);
  }
  return filled;
}

// A count of 0 succeeds and changes nothing. Taking 80 from rows of 60 and 50 takes 60 from the
// first and 20 from the second.
bool TakeFromBags(HeroRecord& hero, int32_t item_id, int64_t count) {
  if (count < 0 || CountInBags(hero, item_id) < count) return false;
  for (const auto& [id, row] : hero.inventory) {
    if (count == 0 || row->item_id != item_id) continue;
    const auto taken = static_cast<int32_t>(std::min<int64_t>(count, row->item_count));
    row->Consume(taken);
    count -= taken;
  }
  return true;
}

bool SwapAsTold(const Call& call, BagRow* from, BagRow* to) {
  const auto is_as_told = [&](const BagRow* row, const std::string& side) {
    return row && row->item_id == call.Int(side + "_item_id") && row->item_count == call.Int(side + "_item_count");
  };
  // A missing row or a mismatch on either side stops the chain before Swap, so nothing moves.
  return is_as_told(from, "from") && is_as_told(to, "to") && BagRow::Swap(from, to);
}

}  // namespace server
