// Changing the mirror: stacking, taking away, swapping; and what the collection book makes of it.
#include "core/Analytics.h"
#include "data/PlayedHero.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Items.h"
#include "data/lookups/Rows.h"
#include "game/items/inventory/InventoryRequests.h"
#include "game/map/drops/DropItem.h"
#include "ui/framework/Screens.h"

using namespace InventoryRequests;

namespace {

// Reports an item's movement as a flow of virtual currency, with the item's name standing for the
// currency.
void LogFlow(std::string_view event, int32_t key, int32_t count) {
  Analytics::LogEvent(event, {{"value", count}, {"virtual_currency_name", TableManager::GetItemName(key)}});
}
void LogEarned(int32_t key, int32_t count) { LogFlow("earn_virtual_currency", key, count); }
void LogSpent(int32_t key, int32_t count) {
  // A negative count is reported to the log, but the event still goes out with it.
  if (count < 0) EditorDebug::LogError("ItemCount is Wrong. => " + std::to_string(count));
  LogFlow("spend_virtual_currency", key, count);
}

// How many more of an item a slot can take.
int32_t RoomIn(const Slot& slot, const Table_Item_Base::Values& item) {
  // An empty slot takes a full stack of anything. In a filled one the key must match, and a stack
  // already above the maximum counts as 0: with a maximum of 99 and 120 held it gives 0, not -21,
  // which would eat into the room of other slots when they are summed.
  if (!slot._itemInfo) return item._item_max;
  return slot.ItemKey() == item._key ? std::max(item._item_max - slot._item_count, 0) : 0;
}

// The whole stack is bound, or not, as what is put onto it.
void PutOnto(Slot_Inven& slot, const std::shared_ptr<ItemInfo>& item, int32_t count, bool vested) {
  if (!slot._itemInfo) {
    // Slots filled from one insertion share this one ItemInfo object. A stack that was already
    // there keeps its own.
    slot._itemInfo = item;
    slot._item_count = 0;
  }
  slot._item_count += count;
  slot._vested = vested;
  slot._new = true;
}

// Ids and places stay where they are, so each slot still answers to its row while the contents
// trade places.
void SwapContents(Slot& a, Slot& b) {
  std::swap(a._itemInfo, b._itemInfo);
  std::swap(a._item_count, b._item_count);
  std::swap(a._vested, b._vested);
}

void SwapCells(PagedSlot& a, PagedSlot& b) {
  SwapContents(a, b);
  std::swap(a._new, b._new);
}

void LightCollectionBadge() { Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Collection)); }

}  // namespace

// ---- Stacking ----

bool Bags::CheckInsertAllItemToInventory(const DropItem* dropItem) const {
  const ItemInfo* item = dropItem ? dropItem->pItemInfo().get() : nullptr;
  if (!item || !item->_baseInfo) {
    EditorDebug::Log("DropItem not found");
    return false;
  }
  // Gold passes before the room is counted, since it takes no bag slot.
  return item->Key() == ItemId::kGold || CheckInsertAllItemToInventory(*item->_baseInfo, dropItem->pItemCount());
}

bool Bags::CheckInsertAllItemToInventory(int32_t itemKey, int32_t itemCount) const {
  const Table_Item_Base::Values* item = RowOf<Table_Item_Base>(itemKey);
  return item && CheckInsertAllItemToInventory(*item, itemCount);
}

bool Bags::CheckInsertAllItemToInventory(const Table_Item_Base::Values& baseInfo, int32_t itemCount) const {
  // Summed in 64 bits, because many empty slots of an item with a large maximum could exceed 32
  // bits.
  int64_t room = 0;
  for (const auto& slot : _inven_slots) room += RoomIn(*slot, baseInfo);
  return room >= itemCount;
}

bool Bags::InsertAllItemToInventory(std::shared_ptr<ItemInfo> iteminfo, int32_t item_count, bool vested) {
  if (!iteminfo || !iteminfo->_baseInfo || item_count <= 0) return false;
  // Checked before anything is written, so the loops below always place the whole count and never
  // have to undo a part.
  if (!CheckInsertAllItemToInventory(*iteminfo->_baseInfo, item_count)) return false;
  int32_t left = item_count;
  // Two passes over the same slots: the first skips the empty ones, the second the filled ones.
  // With a maximum of 100, a stack of 70 and 50 to insert, the first pass adds 30 to the stack and
  // the second puts 20 into the first empty slot.
  for (const bool into_empty_slots : {false, true}) {
    for (const auto& slot : _inven_slots) {
      const int32_t share = std::min(left, RoomIn(*slot, *iteminfo->_baseInfo));
      if (share == 0 || !slot->_itemInfo != into_empty_slots) continue;
      PutOnto(*slot, iteminfo, share, vested);
      left -= share;
    }
  }
  LogEarned(iteminfo->Key(), item_count);
  return true;
}

bool Bags::InsertAllItemToInventory_ToTarget(std::shared_ptr<ItemInfo> iteminfo, int32_t item_count, bool vested,
                                             const Slot& target_slot) {
  // Only the id of the target is used. The live slot is looked up by it, so the caller may pass a
  // copy that kept its id.
  const auto slot = GetInvenSlot(target_slot._id);
  if (!slot || !iteminfo || !iteminfo->_baseInfo || item_count <= 0) return false;
  if (RoomIn(*slot, *iteminfo->_baseInfo) < item_count) return false;
  PutOnto(*slot, iteminfo, item_count, vested);
  // PutOnto sets the item only in an empty slot; here the given item also replaces the one of a
  // stack that was topped up.
  slot->_itemInfo = iteminfo;
  LogEarned(iteminfo->Key(), item_count);
  return true;
}

// ---- Taking away ----

void Bags::ReduceInvenItem(Slot_Inven& invenSlot, int32_t count, bool isRemoveWhenEmpty) {
  if (!invenSlot._itemInfo || invenSlot._item_count == 0) return EditorDebug::LogWarning("Invalid item");
  LogSpent(invenSlot.ItemKey(), count);
  invenSlot._new = false;
  invenSlot._item_count -= count;
  // Without this the slot keeps its item at a count of 0 and still passes for a stack of it, until
  // RemoveWhenEmpty is called.
  if (isRemoveWhenEmpty) RemoveWhenEmpty(invenSlot);
}

bool Bags::ReduceInvenItem(int32_t itemKey, int32_t itemCount) {
  if (GetItemCountInInventory(itemKey) < itemCount) return false;
  // The list is a copy of pointers to the live slots, so emptying one does not disturb the loop.
  // To take 30 from stacks of 20 and 25, it empties the first and leaves 15 in the second, logging
  // 20 and 10 as spent.
  for (const auto& slot : GetInvenItemSlotsAll(itemKey)) {
    if (itemCount == 0) break;
    const int32_t share = std::min(itemCount, slot->_item_count);
    LogSpent(itemKey, share);
    slot->_item_count -= share;
    itemCount -= share;
    RemoveWhenEmpty(*slot);
  }
  return true;
}

void Bags::RemoveWhenEmpty(Slot_Inven& invenSlot) {
  if (invenSlot._itemInfo && invenSlot._item_count < 1) invenSlot.Empty();
}

bool Bags::ReduceEquipItem(int32_t equipId) {
  const auto slot = GetEquipSlot(equipId);
  if (!slot || slot->ItemKey() == 0) return false;
  // Logged first, since Empty clears both the key and the count.
  LogSpent(slot->ItemKey(), slot->_item_count);
  slot->Empty();
  return true;
}

void Bags::EmptyInvenSlot(int32_t invenSlotId) {
  if (const auto slot = GetInvenSlot(invenSlotId)) slot->Empty();
}

// ---- Swapping ----

// What is up for disassembling or for the market follows its item.
void Bags::Swap(Slot_Inven& slot_1, Slot_Inven& slot_2) {
  SwapCells(slot_1, slot_2);
  // Gives the slot where the contents of that id now lie, or null if the swap did not touch it.
  // With ids 7 and 9, a link to 7 becomes 9 and a link to 9 becomes 7; each link is looked up
  // once, so none is turned back.
  const auto new_place_of = [&](int32_t id) {
    return id == slot_1._id ? &slot_2 : id == slot_2._id ? &slot_1 : nullptr;
  };
  for (const auto& registered : _slots_disassemble_registed)
    if (const Slot* place = new_place_of(registered->_linkedSlotID)) registered->_linkedSlotID = place->_id;
  // Registering again copies the new id and place to the counter. It also broadcasts
  // OnChangedInven, before the swap itself is told.
  if (const Slot* place = new_place_of(_slot_market->_id); place && _slot_market->_itemInfo) RegisterMarketSlot(place);
  Handler::Broadcast(Msg::OnSwappedInvenWithInven(&slot_1, &slot_2));
}

void Bags::Swap(Slot_Inven& invenSlot, Slot_Equip& equipSlot) {
  SwapContents(invenSlot, equipSlot);
  // Worn slots have no such mark, so the one left here belonged to the item that has just been put
  // on.
  invenSlot._new = false;
  Handler::Broadcast(Msg::OnSwappedInvenWithEquip(&invenSlot, &equipSlot));
}

// The screens of the cases rebuild them from the records whenever they open, so these follow.
void Bags::Swap(Slot_HouseDecocase& slot_1, Slot_HouseDecocase& slot_2) {
  SwapCells(slot_1, slot_2);
  DBGame_tb_player_inventory::Swap(GetDBSlot_HouseDecocase(slot_1._id).get(),
                                   GetDBSlot_HouseDecocase(slot_2._id).get());
}

void Bags::Swap(Slot_HouseBookcase& slot_1, Slot_HouseBookcase& slot_2) {
  SwapCells(slot_1, slot_2);
  DBGame_tb_player_inventory::Swap(GetDBSlot_HouseBookcase(slot_1._id).get(),
                                   GetDBSlot_HouseBookcase(slot_2._id).get());
}

// ---- The market ----

bool Bags::RegisterMarketSlot(const Slot* slot) {
  const Slot_Inven* offer = slot ? slot->As<Slot_Inven>() : nullptr;
  // Null or a slot that is not a bag slot is refused without a word to the player.
  if (!offer) return false;
  if (!offer->_itemInfo || IsBoundForGood(*offer)) {
    Tell(offer->_itemInfo ? 182 /* This item is bound to you */ : 181 /* There is nothing there */);
    return false;
  }
  // Clears the price and the names of an earlier offer too, not only the fields set below.
  _slot_market->Empty();
  _slot_market->_id = offer->_id;
  _slot_market->_bag_id = offer->_bag_id;
  _slot_market->_slot_id = offer->_slot_id;
  _slot_market->_itemInfo = offer->_itemInfo;
  // The count is a snapshot: later changes to the bag stack do not reach the counter by
  // themselves.
  _slot_market->_item_count = offer->_item_count;
  EditorDebug::Log(engine::Format("slot {0} / _slot_market {1} ", offer->_id, _slot_market->_id));
  TellChanged();
  return true;
}

void Bags::CancelRegisterMarketSlot() {
  _slot_market->Empty();
  TellChanged();
}

// ---- The collection book ----

void Bags::CheckCollection() {
  const auto can_claim = [](const auto& entry) { return CurrentStep(*entry).CanClaim(); };
  if (std::ranges::any_of(TheHero().collection_item, can_claim)) LightCollectionBadge();
}

void Bags::AlertCollection(int32_t itemKey, int32_t itemCount, EItemType) {
  const auto& entries = TheHero().collection_item;
  const auto found = std::ranges::find(entries, itemKey, &DBGame_tb_player_collection_item::item_id);
  // Items without an entry in the book are not counted.
  if (found == entries.end()) return;
  (*found)->collection_count += itemCount;
  if (CurrentStep(**found).CanClaim()) LightCollectionBadge();
}
