// Moving items, putting them on and off, and putting the bags in order. Moves show at once, before the server knows.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "engine/core/Finisher.h"
#include "game/commands/items/CraftingCommands.h"
#include "game/commands/items/HouseCommands.h"
#include "game/commands/items/ImprovementCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/items/inventory/InventoryRequests.h"
#include "game/party/NetPlayerClient.h"
#include "net/http/WebClient.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/items/grids/UIInventorySlots.h"

using namespace engine;
using namespace InventoryRequests;

namespace {

// What happens in the tutorial's dungeon is only make-believe.
bool ServerHearsMoves() { return !Scene_Base::Is<Scene_Tutorial>(); }

// Swaps two slots if both are of this kind.
template <class Kind, class Command>
bool MoveWithin(Slot& from, Slot& to, Command tell_server) {
  // False also means that the two slots are not both of this kind, and nothing has happened yet.
  // RequestPacket_Swap relies on that when it tries the kinds one after another.
  if (!from.As<Kind>() || !to.As<Kind>()) return false;
  PlaySound(sound::UI_Inventory_Icon_DragNDrop);
  // The command reads keys and counts straight from the slots, so it has to go out before Swap
  // changes them.
  if (ServerHearsMoves())
    tell_server(from._id, to._id, from.ItemKey(), to.ItemKey(), from._item_count, to._item_count, {});
  Inventory::Instance().Swap(*from.As<Kind>(), *to.As<Kind>());
  return true;
}

// Only the first reason that applies is told: class, then skill, then level. Something that isn't
// equipment, or that belongs in another place, is turned down without a word.
bool MayWear(const ItemInfo& item, const Slot_Equip& place) {
  if (!item.As<EquipInfo>()) return false;
  if (!IsForClass(item.Key(), TheHero().player_class)) {
    Tell(3073 /* Your class can't use this */);
    return false;
  }
  if (!ItemTool::IsAbleToEquipForPlayer(*item._baseInfo, static_cast<EClass>(TheHero().player_class))) {
    Tell(364 /* You aren't skilled enough */);
    return false;
  }
  if (!ItemTool::CanIWearingThis_Level(*item._baseInfo)) {
    Tell(187 /* Your level is too low */);
    return false;
  }
  return item.Type() == place.Type();
}

// What has been worn is bound from then on.
bool Wear(Slot_Inven& in_bag, Slot_Equip& worn, bool broadcast) {
  // An empty bag slot means that something is being taken off, so there is nothing to check.
  if (in_bag._itemInfo && !MayWear(*in_bag._itemInfo, worn)) return false;
  // Picked before the swap, while it is still known which item lies where. When putting on, the
  // item from the bag sounds; when taking off, the worn one. One of the two slots must hold an
  // item, which RequestPacket_Swap has made sure of.
  const sound clank = (in_bag._itemInfo ? in_bag._itemInfo : worn._itemInfo)->_baseInfo->_snd_equip;
  if (ServerHearsMoves()) Item_Wear(in_bag._id, worn._id, in_bag.ItemKey(), worn.ItemKey(), {});
  Inventory::Instance().Swap(in_bag, worn);
  PlaySound(clank);
  worn._vested = true;
  if (broadcast) TellChanged();
  NetPlayerClient::Instance().PlayerEvent_ChangeEquips();
  return true;
}

// Mirrors a combination that the server has agreed to. The target is filled up to the item's limit
// and the rest stays behind: with a limit of 99, 60 put onto 50 make 110, so the target gets 99
// and the source keeps 11. If either stack can't be found any more, neither count changes.
void Heap(const Stack& from, const Stack& onto) {
  Slot* source = from.Find();
  Slot* target = source ? onto.Find() : nullptr;
  if (!target) return;
  const int32_t total = source->_item_count + target->_item_count;
  target->_item_count = std::min(total, from.item->_baseInfo->_item_max);
  source->_item_count = total - target->_item_count;
  if (source->_item_count == 0) source->Empty();

  // The rows must follow the slots. This comes after Empty, because a slot without an item is the
  // sign that its row has to be discarded.
  for (const Slot* slot : {source, target}) {
    const auto row = Inventory::Instance().GetDBSlot_Inven(slot->_id);
    if (row) row->item_count = slot->_item_count;
    if (row && !slot->_itemInfo) row->Discard();
  }
  TellChanged();
}

void ShowOrderingWait(bool show) {
  if (UIManager* ui = UIManager::Instance()) ui->ShowWaitGlobal(show);
}

// Takes the waiting sign down whether or not the ordering worked; only the message depends on
// that.
void EndOrdering(bool is_ordered) {
  TellChanged();
  ShowOrderingWait(false);
  if (is_ordered) Tell(1038 /* Everything is in its place */);
}

}  // namespace

// ---- Moves ----

bool BagRequests::RequestPacket_Swap(SlotPointer slot_1, SlotPointer slot_2, bool broadcast) {
  if (RefusesRequests() || !slot_1 || !slot_2 || slot_1 == slot_2) return false;
  // At least one item is needed from here on, since Wear looks into the bag's item or else the
  // worn one.
  if (!slot_1->_itemInfo && !slot_2->_itemInfo) return false;

  // Wear wants the bag slot first and the worn one second, so the callers may name them in either
  // order. With two worn slots, the first is no Slot_Inven and the answer is false.
  if (slot_1->As<Slot_Equip>()) std::swap(slot_1, slot_2);
  if (auto* worn = slot_2->As<Slot_Equip>())
    return slot_1->As<Slot_Inven>() && Wear(*slot_1->As<Slot_Inven>(), *worn, broadcast);
  if (slot_1->As<Slot_Store>() && slot_2->As<Slot_Store>()) return false;

  // The first kind that fits both slots does the move and the others are not tried. A mixed pair,
  // such as a bag slot and a bookcase slot, fits none of them and ends up in the log.
  const bool is_moved = MoveWithin<Slot_Inven>(*slot_1, *slot_2, Item_ChangePosition) ||
                        MoveWithin<Slot_HouseBookcase>(*slot_1, *slot_2, Hose_Bookcase_ChangePosition) ||
                        MoveWithin<Slot_HouseDecocase>(*slot_1, *slot_2, Hose_Decocase_ChangePosition);
  if (!is_moved) EditorDebug::LogError("이건 무슨 경우인가..?");  // how can this be?
  if (broadcast) TellChanged(false);
  return is_moved;
}

void BagRequests::RequestPacket_Equip(SlotPointer slot) {
  if (RefusesRequests() || !slot || !slot->As<Slot_Inven>() || !slot->Equip()) return;
  // The player may take a while to answer, and the bag may change meanwhile. So the slot is looked
  // up again by its id, and nothing happens unless it still holds an item with the same key.
  const auto put_on = [this, stack = Stack(*slot)](bool confirmed) {
    const auto in_bag = GetInvenSlot(stack.id);
    if (confirmed && in_bag && in_bag->ItemKey() == stack.key)
      RequestPacket_Swap(in_bag, GetEquipSlot(stack.item->Type()));
  };
  // These go on without the question, as if the player had already confirmed.
  if (slot->_vested || slot->_itemInfo->_raw_options) return put_on(true);
  if (UIManager* ui = UIManager::Instance())
    ui->ShowMessageBox(TableManager::GetString(184 /* Once worn, this will belong to {0} alone */, TheHero().name),
                       EMessageBoxType::ConfirmCancel, put_on, TableManager::GetString(185 /* Put it on */),
                       TableManager::GetString(186 /* Not yet */));
}

void BagRequests::RequestPacket_Unequip(SlotPointer equipSlot) {
  if (RefusesRequests() || !equipSlot || !equipSlot->As<Slot_Equip>() || !equipSlot->_itemInfo) return;
  // Taking off is a swap with an empty bag slot. With an item in that slot, Wear would try to put
  // it on instead.
  const auto empty = GetInvenEmptySlot();
  if (!empty) return Tell(201 /* Your bags are full. */);
  RequestPacket_Swap(equipSlot, empty);
}

// Unlike a swap, this changes nothing until the server has agreed. Both stacks are noted down
// beforehand, so that Heap can look them up when the answer comes.
Job<> BagRequests::RequestPacket_CombineInventoryItem(SlotPointer slot_1, SlotPointer slot_2) {
  if (RefusesRequests() || !slot_1 || !slot_2 || !slot_1->_itemInfo || slot_1 == slot_2) return Finished();
  const Pending pending;
  CombineInventoryItem(slot_1->_id, slot_2->_id, [pending, from = Stack(*slot_1), onto = Stack(*slot_2)](bool agreed) {
    if (agreed) Heap(from, onto);
  });
  return pending;
}

Task<> BagRequests::Test_SwapItem() {
  const auto any_slot = [this] { return _inven_slots[engine().random.Below(_inven_slots.size())]; };
  // Drawing the same slot twice uses up a draw without a move or a pause. The list is checked
  // before each draw, as Below needs something to choose from.
  for (int32_t draw = 0; draw < 17 && !_inven_slots.empty(); ++draw) {
    const SlotPointer first = any_slot(), second = any_slot();
    if (first == second) continue;
    RequestPacket_Swap(first, second);
    co_await Seconds(engine().clock.fixed_step);
  }
}

// ---- Order ----

void BagRequests::Ordering_Method_ASC() {
  constexpr double kSecondsBetweenSorts = 3;
  // Despite its name, _last_ordering_time holds the moment until which sorting is blocked. After a
  // sort at second 100 it is 103, and the next one starts only once the clock is past that.
  if (UIInventorySlots::batchJob || RefusesRequests() || engine().clock.real_time <= _last_ordering_time) return;
  _last_ordering_time = engine().clock.real_time + kSecondsBetweenSorts;
  StartRoutine(CoOrdering_Method_ASC());
}

Task<> BagRequests::CoOrdering_Method_ASC() {
  ShowOrderingWait(true);
  Job<bool> sorting;
  InventoryOrdering_ASC(Finisher(sorting));
  const bool is_sorted = co_await sorting;
  EndOrdering(is_sorted);
}

void BagRequests::Ordering_Method_Fill_EmptySlot() {
  if (!RefusesRequests() && !UIInventorySlots::batchJob) StartRoutine(CoOrdering_Method_Fill_EmptySlot());
}

Task<> BagRequests::CoOrdering_Method_Fill_EmptySlot() {
  // Moves one item forward. False ends the filling: there is no gap, no item behind it, or the
  // swap was turned down.
  const auto close_first_gap = [this] {
    // Gaps in bag 0 are left as they are.
    const auto gap =
        std::ranges::find_if(_inven_slots, [](const auto& slot) { return slot->_bag_id != 0 && !slot->_itemInfo; });
    if (gap == _inven_slots.end()) return false;
    // Pairs compare the bag first and then the slot, so (1, 9) comes before (2, 0). If slots 1 and
    // 2 of a bag are empty and slot 3 is full, 3 moves to 1; slot 2 is then the first gap, and
    // with nothing behind it the filling ends.
    const auto next = std::ranges::find_if(_inven_slots, [&](const auto& slot) {
      return slot->_itemInfo && std::pair(slot->_bag_id, slot->_slot_id) > std::pair((*gap)->_bag_id, (*gap)->_slot_id);
    });
    // No broadcast for the single moves; EndOrdering tells of the change once at the end.
    return next != _inven_slots.end() && RequestPacket_Swap(*gap, *next, false);
  };
  ShowOrderingWait(true);
  // A refused move reloads the bags, gap and all; no honest filling takes more moves than there are slots.
  for (size_t moves = 0; moves < _inven_slots.size() && close_first_gap(); ++moves) co_await NextFrame();
  // The moves went out without waiting for their answers, so the waiting sign stays until the last
  // request is done.
  co_await Until([] { return WebClient::Instance().IsAllTaskDone(); });
  EndOrdering(true);
}
