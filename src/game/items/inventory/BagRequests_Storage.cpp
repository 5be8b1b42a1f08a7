// The warehouse of the inn, and the two cases of the house. Nothing moves before the server has agreed. Taking out waits
// for all earlier requests, so that both sides see the same free slots.
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "game/commands/items/HouseCommands.h"
#include "game/items/inventory/InventoryRequests.h"
#include "game/quests/NpcQuestChecker.h"
#include "net/http/WebClient.h"
#include "ui/framework/Screens.h"

using namespace engine;
using namespace InventoryRequests;

namespace {

constexpr int32_t kStorageFailed = 210 /* That didn't work */;

template <class Kind>
bool IsSlotOfKind(const Slot* slot, std::string_view name) {
  const bool is = slot && slot->As<Kind>();
  if (!is) EditorDebug::LogError("no " + std::string(name));
  return is;
}

template <class Kind>
std::shared_ptr<Kind> StoredWithId(const Inventory::Slots<Kind>& slots, int32_t id) {
  const auto found = std::ranges::find(slots, id, &Slot::_id);
  return found == slots.end() ? nullptr : *found;
}

// Fills the slot of the row that a reply names, which is added if the row is new.
template <class Kind, class Row>
void Store(Inventory::Slots<Kind>& slots, const Row& row, const Stack& stack) {
  std::shared_ptr<Kind> slot = StoredWithId(slots, row.id);
  if (!slot) slot = slots.emplace_back(std::make_shared<Kind>());
  slot->_id = row.id;
  slot->_itemInfo = stack.CopyOfItem();
  slot->_item_count = row.item_count;
  slot->_vested = row.vested;
}

// The text for the refusals that all storages share, or 0.
int32_t StorageRefusal(int32_t code) {
  return TextOfRefusal(code, {{-1, 204 /* That item can't be found */},
                              {-2, 205 /* There aren't that many of it */},
                              {-3, 206 /* There is no room for it */}});
}

void NoticeTakingRefused(int32_t code) {
  if (code >= 1) return;
  const int32_t text = code == -4 ? 201 /* Your bags are full */ : StorageRefusal(code);
  Tell(text ? text : kStorageFailed);
}

Job<> RefusedWith(void (*show)(int32_t), int32_t text) {
  show(text);
  return Finished();
}

// ---- The warehouse ----

std::string WhyNotStored(int32_t code, const Stack& stack) {
  const int32_t text = TextOfRefusal(
      code,
      {{-4, 207 /* Not enough gold */}, {-5, 208 /* This item is bound to you */}, {-6, 209 /* {0} can't be stored */}},
      StorageRefusal(code));
  return TableManager::GetString(text ? text : kStorageFailed, TableManager::GetItemName(stack.key));
}

void OnPutIntoWarehouse(const Reply& reply, const Stack& stack, int32_t count) {
  const int64_t fee = reply.HasNumber("gold") ? TheHero().gold - reply.Int64("gold") : 0;
  if (fee > 0) BookGold(-fee);
  Tell(TableManager::GetString(211 /* {0} is now in the warehouse */, stack.NameAsObject()));
  NpcQuestChecker::NoteService(EQuestType::Item_Warehouse_Put);
  const auto row = reply.As<DBGame_tb_player_inn_warehouse>();
  TheHero().UpdateInnWarehouse(row);
  Store(Inventory::Instance()._warehouse_slots, *row, stack);
  stack.Remove(count);
  TellChanged();
}

void OnTakenFromWarehouse(const Reply& reply, const Stack& stack, int32_t count) {
  Inventory& inventory = Inventory::Instance();
  if (const auto slot = StoredWithId(inventory._warehouse_slots, stack.id); slot && (slot->_item_count -= count) < 1)
    std::erase(inventory._warehouse_slots, slot);
  if (const auto row = inventory.GetDBSlot_InnWarehouse(stack.id); row && (row->item_count -= count) < 1)
    std::erase(TheHero().innwarehouse_items, row);
  for (const auto& row : reply.ListOf<DBGame_tb_player_inventory>("inven")) TheHero().UpdateInventory(row);
  Receive(stack.item, count, stack.vested);
  NpcQuestChecker::NoteService(EQuestType::Item_Warehouse_Get);
  Tell(TableManager::GetString(213 /* You took {0} out of the warehouse */, stack.NameAsObject()));
  TellChanged();
}

// ---- The cases ----

// What tells the bookcase from the decoration case.
template <class Kind>
struct HouseCase {
  Inventory::Slots<Kind> Inventory::*slots;
  std::shared_ptr<DBGame_tb_player_inventory> (Inventory::*row_of)(int32_t) const;
  void (DBGame_tb_player::*update_row)(const DBGame_tb_player_inventory&);
  void (*put)(int32_t, StorageCallback);
  void (*get)(int32_t, StorageCallback);
  int32_t text_when_put;
};
constexpr HouseCase<Slot_HouseBookcase> kBookcase{
    &Inventory::_house_bookcase_slots, &Inventory::GetDBSlot_HouseBookcase, &DBGame_tb_player::UpdateBookcase,
    RequestToPutItemInBookcase,        RequestToGetItemInBookcase,          217 /* {0} is now in the bookcase */};
constexpr HouseCase<Slot_HouseDecocase> kDecocase{
    &Inventory::_house_decocase_slots, &Inventory::GetDBSlot_HouseDecocase,
    &DBGame_tb_player::UpdateDecocase, RequestToPutItemInDecocase,
    RequestToGetItemInDecocase,        260021 /* {0} is now in the display case */};

void ShowCaseRefused(int32_t code) {
  if (code >= 1) return;
  const int32_t text =
      TextOfRefusal(code, {{-4, 215 /* No room on the shelves */}, {-6, 216 /* This can't be put on a shelf */}},
                    StorageRefusal(code));
  text ? TellInBox(text) : Tell(kStorageFailed);
}

template <class Kind>
Job<> PutIntoCase(const HouseCase<Kind>& house_case, const Slot& slot) {
  PlaySound(sound::UI_Inventory_Icon_DragNDrop);
  const Pending pending;
  house_case.put(slot._id, [pending, house_case, stack = Stack(slot)](const ValueMap* result) {
    if (!result) return;
    if (!Reply(result).IsSuccess()) return ShowCaseRefused(Reply(result).Code());
    const DBGame_tb_player_inventory row(result);
    (TheHero().*house_case.update_row)(row);
    Store(Inventory::Instance().*house_case.slots, row, stack);
    Tell(TableManager::GetString(house_case.text_when_put, stack.NameAsObject()));
    stack.Remove(1);
    TellChanged();
  });
  return pending;
}

template <class Kind>
Job<> TakeFromCase(const HouseCase<Kind>& house_case, const Slot& slot) {
  if (slot._item_count != 1 || !slot._itemInfo) return RefusedWith(Tell, 212 /* Take them out one at a time */);
  PlaySound(sound::UI_Inventory_Icon_DragNDrop);
  const Pending pending;
  const auto on_reply = [pending, house_case, stack = Stack(slot)](const ValueMap* result) {
    if (!result) return;
    if (!Reply(result).IsSuccess()) return NoticeTakingRefused(Reply(result).Code());
    Inventory& inventory = Inventory::Instance();
    TheHero().UpdateInventory(Reply(result).As<DBGame_tb_player_inventory>());
    Receive(stack.item, stack.count, stack.vested);
    Tell(TableManager::GetString(218 /* You took {0} back */, stack.NameAsObject()));
    if (const auto emptied = StoredWithId(inventory.*house_case.slots, stack.id)) emptied->Empty();
    if (const auto row = (inventory.*house_case.row_of)(stack.id)) row->Discard();
    TellChanged();
  };
  WebClient::Instance().WaitForTaskAllDone([get = house_case.get, id = slot._id, on_reply] { get(id, on_reply); });
  return pending;
}

}  // namespace

Job<> BagRequests::RequestPacket_PutWarehouse(SlotPointer slot, int32_t count, bool showPopupErrorMessage,
                                              std::function<void()> callback) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_Inven>(slot.get(), "Slot_Inven")) return Finished();
  if (slot->_item_count < count || !slot->_itemInfo) return RefusedWith(Tell, 203 /* There aren't that many */);
  PlaySound(sound::UI_Inventory_Icon_DragNDrop);
  constexpr int32_t kBound = 208;
  if (IsBoundForGood(*slot)) return showPopupErrorMessage ? RefusedWith(TellInBox, kBound) : RefusedWith(Tell, kBound);

  const Pending pending;
  const Stack stack(*slot);
  const auto on_reply = [pending, stack, count, showPopupErrorMessage, callback](const ValueMap* result) {
    const Reply reply(result);
    if (!reply) return;
    if (reply.IsSuccess()) OnPutIntoWarehouse(reply, stack, count);
    if (reply.Code() < 1) {
      const std::string why = WhyNotStored(reply.Code(), stack);
      showPopupErrorMessage ? TellInBox(why) : Tell(why);
    }
    Call(callback);
  };
  CheckCursed(stack.item.get(), [=] { RequestToPutItemInWarehouse(stack.id, stack.key, count, on_reply); });
  return pending;
}

Job<> BagRequests::RequestPacket_GetWarehouse(SlotPointer slot, int32_t item_count, std::function<void()> callback,
                                              bool show_loading, bool visible_loading_bar) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_Warehouse>(slot.get(), "Slot_InnWarehouse")) return Finished();
  if (slot->_item_count < item_count) return RefusedWith(Tell, 212 /* Take them out one at a time */);
  PlaySound(sound::UI_Inventory_Icon_DragNDrop);

  const Pending pending;
  const Stack stack(*slot);
  const auto on_reply = [pending, stack, item_count, callback](const ValueMap* result) {
    const Reply reply(result);
    if (!reply) return;
    reply.IsSuccess() ? OnTakenFromWarehouse(reply, stack, item_count) : NoticeTakingRefused(reply.Code());
    Call(callback);
  };
  WebClient::Instance().WaitForTaskAllDone([=] {
    RequestToGetItemInWarehouse(stack.id, stack.key, item_count, on_reply, show_loading, visible_loading_bar);
  });
  return pending;
}

Job<> BagRequests::RequestPacket_PutHouseBookcase(SlotPointer slot) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_Inven>(slot.get(), "Slot_Inven") || !slot->_itemInfo) return Finished();
  if (slot->_itemInfo->Type() != EItemType::SkillBook)
    return RefusedWith(TellInBox, 214 /* Only skill books belong in the bookcase */);
  return PutIntoCase(kBookcase, *slot);
}

Job<> BagRequests::RequestPacket_PutHouseDecocase(SlotPointer slot) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_Inven>(slot.get(), "Slot_Inven") || !slot->_itemInfo) return Finished();
  if (!slot->Equip()) return RefusedWith(TellInBox, 219 /* Only equipment belongs in the display case */);
  return PutIntoCase(kDecocase, *slot);
}

Job<> BagRequests::RequestPacket_GetHouseBookcase(SlotPointer slot) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_HouseBookcase>(slot.get(), "Slot_HouseBookcase")) return Finished();
  return TakeFromCase(kBookcase, *slot);
}

Job<> BagRequests::RequestPacket_GetHouseDecocase(SlotPointer slot) {
  if (RefusesRequests() || !IsSlotOfKind<Slot_HouseDecocase>(slot.get(), "Slot_HouseDecocase")) return Finished();
  return TakeFromCase(kDecocase, *slot);
}
