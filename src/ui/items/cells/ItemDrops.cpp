/*
 * Works out what a drop of one slot on another does from the kinds of both. Accepts tells
 * beforehand whether a pair can work at all, and SwapProcess carries the drop out: it refuses
 * cursed pieces first, then hands wishes for a workbench back to the caller, and otherwise sends a
 * request through Inventory, opens a trade or links a bench slot. Linking moves nothing, for such
 * a slot only keeps the id of a bag slot. Questions and curse checks go on in callbacks, which
 * hold their own copies of the slot pointers.
 */
#include "ui/items/cells/ItemDrops.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"

using namespace ItemScreens;

namespace ItemDrops {
namespace {

template <class... Kinds>
bool IsOneOf(const Slot& slot) {
  return (... || (slot.As<Kinds>() != nullptr));
}

// The wish that a slot of a smith's workbench stands for.
std::optional<EItemButtonType> WishOfWorkbench(const Slot& target, bool is_worn) {
  using enum EItemButtonType;
  if (IsOneOf<Slot_Upgrade, Slot_Fix, Slot_Unseal, Slot_ReformRegisted, Slot_EngraveRegisted>(target)) return Regist;
  if (IsOneOf<Slot_Sacrifice_Upgrade>(target)) return Regist_Sacrifice;
  // The benches above take a worn piece as well as one from the bag; those below never take what
  // is being worn.
  if (is_worn) return {};
  if (IsOneOf<Slot_MakeRedSoul, Slot_EngraveRuneRegisted>(target)) return Regist;
  if (IsOneOf<Slot_UpgradeChanceUp>(target)) return Regist_ChanceUp;
  if (IsOneOf<Slot_UpgradeProtect>(target)) return Regist_Protect;
  return {};
}

// Lets a slot of a workbench point at a bag slot, and no other of its bench.
template <class Kind>
void Link(const Inventory::Slots<Kind>& bench, const SlotPointer& source, Slot& target) {
  // A bag slot is linked at most once per bench. Older links to it are emptied first, so a piece
  // dropped on a second slot moves there; done after the new link is set, this loop would wipe
  // that one too.
  for (const auto& slot : bench)
    if (slot->_linkedSlotID == source->_id) slot->Empty();
  target.As<LinkedSlot>()->_linkedSlotID = source->_id;
  PlayUISound(RowIn(source)->_snd_equip);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven(true));
}

// The text that tells why an item cannot be combined with those that lie there; 0 if it can.
int32_t RefusalOfCombining(const SlotPointer& source, const Slot& target) {
  using enum EEquipRarity;
  constexpr int32_t kLeastLevel = 30;
  const auto& row = *RowIn(source);
  if (row._rarity == Legend) return 1141 /* Legendary items can't be combined */;
  if (row._rarity == Excellent) return 1140 /* Excellent items can't */;
  if (row._rarity == Common) return 1139 /* Common items can't */;
  if (row._item_level < kLeastLevel) return 1142 /* Only items of level 30 and above */;
  // Starts from the piece's own rarity, so a bench without other pieces agrees with it. The
  // target's present piece and an older link of this same source are passed over, since Link
  // replaces both. A rare piece beside an epic one ends with `wanted` at Epic and gets text 1144.
  EEquipRarity wanted = row._rarity;
  for (const auto& slot : Inventory::Instance().pSlots_equipCombineRegisted()) {
    if (slot.get() == &target || slot->_linkedSlotID == source->_id) continue;
    if (const auto* other = RowIn(Inventory::Instance().GetInvenSlot(slot->_linkedSlotID))) wanted = other->_rarity;
  }
  if (wanted == row._rarity) return 0;
  return wanted == Epic ? 1144 /* Add only what matches these */ : wanted == Rare ? 1143 /* Only rare items */ : 0;
}

// A linked slot that is for neither disassembling nor alchemy follows the rules for combining.
// There the refusal is told before the test for equipment.
void DropOnLinkedSlot(const SlotPointer& source, Slot& target) {
  const Inventory& inventory = Inventory::Instance();
  if (target.As<Slot_DisassembleRegisted>()) {
    if (source->Equip()) Link(inventory.pSlots_disassembleRegisted(), source, target);
  } else if (target.As<Slot_EquipdAlchemyRegisted>()) {
    if (RowIn(source)->_rarity != EEquipRarity::Legend) return Tell(1138 /* Only legends can be transmuted */);
    Link(inventory.pSlots_equipAlchemyRegisted(), source, target);
  } else if (const int32_t refusal = RefusalOfCombining(source, target)) {
    Tell(refusal);
  } else if (source->Equip()) {
    Link(inventory.pSlots_equipCombineRegisted(), source, target);
  }
}

// Heaps two stacks of one item while neither is full; all else changes places.
void SwapProcess_InvenToInven(const SlotPointer& source, const SlotPointer& target) {
  const int32_t most = RowIn(source)->_item_max;
  const bool is_same = source->ItemKey() == target->ItemKey();
  // The log says: a wrong limit for a stack.
  if (is_same && most < 1) return EditorDebug::LogError("잘못된 아이템 최대 갯수다 " + std::to_string(most));
  // With a limit of 99, stacks of 60 and 50 are sent to be combined although they exceed it
  // together, while 99 and 50 change places. A limit of 1 means a plain swap, even for equal
  // items.
  if (is_same && most > 1 && source->_item_count != most && target->_item_count != most) {
    Inventory::Instance().RequestPacket_CombineInventoryItem(source, target);
  } else {
    Inventory::Instance().RequestPacket_Swap(source, target);
  }
}

// Slots that stand for a wish do not get this far, as SwapProcess has answered them already. A
// target of no kind named here leaves everything as it was.
void DropFromBag(const SlotPointer& source, const SlotPointer& target) {
  if (target->As<Slot_Inven>()) return SwapProcess_InvenToInven(source, target);
  if (target->As<Slot_Store>()) return Sell(source);
  if (target->As<Slot_HouseDecocase>()) return PutIntoDecocase(source);
  if (target->As<LinkedSlot>()) return DropOnLinkedSlot(source, *target);
  if (target->As<Slot_HouseBookcase>()) Inventory::Instance().RequestPacket_PutHouseBookcase(source);
}

// The piece in the target slot would take the worn one's place, so a cursed piece yields only to
// one of its own type or to an empty slot; otherwise nothing happens and nothing is told.
void TakeOffInto(const SlotPointer& worn, const SlotPointer& target) {
  const ItemInfo* item = worn->_itemInfo.get();
  if (Inventory::IsCursed(item) && target->_itemInfo && target->_itemInfo->Type() != item->Type()) return;
  Inventory::Instance().CheckCursed(item, [worn, target] {
    const auto swap = [worn, target] { Inventory::Instance().RequestPacket_Swap(worn, target); };
    // Without a hero's status there is nothing to compare, and the swap goes out unasked. If the
    // check of the stats fails, the player has to agree first.
    if (!PlayedStatus() || ItemTool::CanIWearingThis_Stat(*PlayedStatus(), *worn)) return swap();
    AskThen(TableManager::GetString(1146 /* Without it, you'll be too weak */), swap);
  });
}

}  // namespace

// Looks at kinds only: curses, rarity and level are left to SwapProcess. Things in the house go to
// the bag or to a slot of exactly their own kind, so a book can't be dropped on the display case.
bool Accepts(const Slot& source, const Slot& target) {
  const bool to_bag = IsOneOf<Slot_Inven>(target);
  if (IsOneOf<Slot_Inven>(source))
    return IsOneOf<PagedSlot, Slot_Store, LinkedSlot>(target) || WishOfWorkbench(target, false);
  if (IsOneOf<Slot_Equip>(source)) return to_bag || WishOfWorkbench(target, true);
  if (IsOneOf<Slot_Store, Slot_DisassembleResult>(source)) return to_bag;
  return IsOneOf<Slot_HouseBookcase, Slot_HouseDecocase>(source) && (to_bag || typeid(source) == typeid(target));
}

std::optional<EItemButtonType> SwapProcess(SlotPointer source, SlotPointer target) {
  const auto holds_curses = IsOneOf<Slot_Inven, Slot_Equip, Slot_HouseDecocase>;
  // Cursed pieces may move only among bag, worn slots and display case, where the steps below see
  // to the curse. With any other kind on either side the drop ends here, after the player has been
  // told.
  if (!(holds_curses(*source) && holds_curses(*target)) && RefuseCursed(*source)) return {};
  const bool is_worn = IsOneOf<Slot_Equip>(*source), to_bag = IsOneOf<Slot_Inven>(*target);
  if (const auto wish = WishOfWorkbench(*target, is_worn)) return wish;
  if (IsOneOf<Slot_DisassembleResult>(*source)) return EItemButtonType::Take;

  if (IsOneOf<Slot_Inven>(*source)) {
    DropFromBag(source, target);
  } else if (is_worn) {
    TakeOffInto(source, target);
  } else if (IsOneOf<Slot_Store>(*source)) {
    Buy(source, target);
  } else if (!to_bag) {
    // Bag, worn and store slots are dealt with above, so this is a move within the house. Whatever
    // is left after the bookcase is taken for the display case.
    Inventory::Instance().RequestPacket_Swap(source, target);
  } else if (IsOneOf<Slot_HouseBookcase>(*source)) {
    Inventory::Instance().RequestPacket_GetHouseBookcase(source);
  } else {
    TakeFromDecocase(source);
  }
  return {};
}

bool RefuseCursed(const Slot& slot) {
  const bool is_cursed = Inventory::IsCursed(slot._itemInfo.get());
  if (is_cursed) Tell(kItIsCursed);
  return is_cursed;
}

void Buy(const SlotPointer& slot, SlotPointer target) {
  const auto product = std::dynamic_pointer_cast<Slot_Store>(slot);
  if (!product) return;
  // Equipment counts as single however many remain. At a price of 10 gold, the last potion or one
  // of 5 swords is bought at once, while 5 potions lead to the question of how many.
  const bool is_single = product->_remain < 2 || ItemTool::IsAbleToEquip(*RowIn(slot));
  // Soul stones are never spent by a slip of the finger.
  if (is_single && product->_item_buy_price_for_gold >= 1) return UIPanel_ItemTrade::Buy(product, 1, target);
  UIPanel_ItemTrade::AskToBuy(product, target);
}

void Sell(const SlotPointer& slot) {
  if (Scene_Base::Is<Scene_Dungeon>()) return Tell(371 /* Nothing can be sold here */);
  const auto& row = *RowIn(slot);
  // Stacks leave here, before the warning about precious things, which therefore comes only for
  // what is sold singly.
  if (slot->_item_count >= 2 && !ItemTool::IsAbleToEquip(row)) return UIPanel_ItemTrade::AskToSell(slot);
  const auto sell = [slot] { Inventory::Instance().RequestPacket_SellMyInventory(slot, 1); };
  if (!row._sell_msg) return sell();
  AskThen(TableManager::GetString(1137 /* This is a precious thing */), sell);
}

void PutIntoDecocase(const SlotPointer& slot) {
  Inventory::Instance().CheckCursed(slot->_itemInfo.get(),
                                    [slot] { Inventory::Instance().RequestPacket_PutHouseDecocase(slot); });
}

void TakeFromDecocase(const SlotPointer& slot) {
  Inventory::Instance().CheckCursed(slot->_itemInfo.get(),
                                    [slot] { Inventory::Instance().RequestPacket_GetHouseDecocase(slot); });
}

}  // namespace ItemDrops
