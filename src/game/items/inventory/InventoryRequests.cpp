/*
 * Carries out the shared steps of inventory requests, from remembering a slot to booking the
 * reply. A Stack is taken when a request is sent and later finds its slot again by id and key. If
 * that fails, or a gain cannot be placed in the bags, Reload fetches the hero's belongings anew.
 */
#include "game/items/inventory/InventoryRequests.h"

#include "app/sound/GameSoundManager.h"
#include "core/text/HangulHelper.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/commands/account/CharacterCommands.h"
#include "ui/framework/Screens.h"

bool BagRequests::RefusesRequests() const {
  if (BatchSelectionMode) Tell(183 /* Finish selecting first */);
  return BatchSelectionMode;
}

namespace InventoryRequests {

// Holding the item here keeps it alive for CopyOfItem even after the slot was emptied.
Stack::Stack(const Slot& slot)
    : id(slot._id),
      key(slot.ItemKey()),
      count(slot._item_count),
      vested(slot._vested),
      item(slot._itemInfo),
      _is_worn(slot.As<Slot_Equip>()),
      _is_in_bag(slot.As<Slot_Inven>()) {}

Slot* Stack::Find() const {
  Slot* slot = nullptr;
  if (_is_worn) slot = Inventory::Instance().GetEquipSlot(id).get();
  if (_is_in_bag) slot = Inventory::Instance().GetInvenSlot(id).get();
  if (slot && slot->ItemKey() == key) return slot;
  Reload();
  return nullptr;
}

void Stack::Reduce(int32_t how_many) const {
  Slot* slot = Find();
  if (!slot) return;
  if (auto* in_bag = slot->As<Slot_Inven>()) return Inventory::Instance().ReduceInvenItem(*in_bag, how_many);
  // A worn slot is emptied whole, whatever the count asked for.
  Inventory::Instance().ReduceEquipItem(id);
}

void Stack::Remove(int32_t how_many) const {
  Slot* slot = Find();
  if (!slot) return;
  if (auto* in_bag = slot->As<Slot_Inven>()) in_bag->_new = false;
  slot->_item_count -= how_many;
  if (slot->_item_count < 1) slot->Empty();
}

std::string Stack::NameAsObject() const { return HangulHelper::GetPostString4(TableManager::GetItemName(key), true); }

namespace {
struct BagReload {
  bool is_on_its_way = false;
};
}  // namespace

// One is enough: the server is asked only once it has answered all that was sent before.
void Reload() {
  auto& reload = engine::Engine::Current().Get<BagReload>();
  // The flag is set before the request starts, so a callback that ran at once would still leave it
  // cleared.
  if (!std::exchange(reload.is_on_its_way, true))
    ReloadBelongings([&reload](bool) { reload.is_on_its_way = false; }, false);
}

void Receive(std::shared_ptr<ItemInfo> item, int32_t count, bool vested) {
  // Read before the item is moved away below. A null item also ends in a reload.
  const bool takes_slot = item && TakesSlot(item->Key());
  if (!takes_slot || !Inventory::Instance().InsertAllItemToInventory(std::move(item), count, vested)) Reload();
}

void BookGold(int64_t amount) {
  ShowChange({.gold = amount});
  TheHero().AddGold(amount);
}

bool IsBoundForGood(const Slot& slot) {
  return !CanChangeHands(slot._vested, slot._itemInfo ? slot._itemInfo->_raw_options.get() : nullptr);
}

void PlaySound(sound id) { GameSoundManager::Instance().PlaySFXWithTableNoTask(id); }

}  // namespace InventoryRequests
