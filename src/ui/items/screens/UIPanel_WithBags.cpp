/*
 * The common part of the screens that show the bags: it sets up the grids once, listens for
 * inventory changes while open, and handles discarding, using and selling a whole bag. Button
 * presses come in through the handler that CellRole makes and go to the virtual OnItemBtn, where a
 * derived screen takes its own buttons and leaves the rest to this class. Selling a bag asks first
 * and then runs as a coroutine, one request after another.
 */
#include "ui/items/screens/UIPanel_WithBags.h"

#include "core/Messages.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/PieceNames.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/trade/UIPanel_SetBoostItemCount.h"

using namespace ItemScreens;

OPERATIONS(UIPanel_WithBags, OnBtnClose, OnBtnAllSell);

void UIPanel_WithBags::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.Add("_inventory_slots", _inventory_slots);
  fields.Add("_dragIconParent", _dragIconParent);
}

void UIPanel_WithBags::Show() {
  UIPanel_Base::Show();
  // The flag is set and tested in one step, so MakeSlots runs at the first Show only. It must come
  // before Refresh, which draws the grids.
  if (!std::exchange(_isMakedSlots, true)) MakeSlots();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
  Refresh();
}

void UIPanel_WithBags::Hide() {
  ObserverSystem::Handler::RemoveListner(this);
  _inventory_slots->OnClick_CancelBatchSelect_NotSound();
  UIPanel_Base::Hide();
}

void UIPanel_WithBags::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_WithBags::Refresh() { _inventory_slots->Refresh(); }
void UIPanel_WithBags::OnEvent(const ObserverSystem::Msg::Base&) { Refresh(); }

UIItemSlot::Role UIPanel_WithBags::CellRole(SlotType type, Ref<UIDragArea> other_side) {
  // Slots without an item row are dropped here, so OnItemBtn and its overrides may use the slot
  // without testing it.
  const auto handler = Bind(this, [this](EItemButtonType button, const SlotPointer& slot) {
    if (RowIn(slot)) OnItemBtn(button, slot);
  });
  return {.type = type, .onItemBtn = handler, .dragIconParent = _dragIconParent, .dragArea = other_side};
}

void UIPanel_WithBags::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  // A discard ends at the test below, since its button is not Use.
  if (button == EItemButtonType::Discard) Inventory::Instance().RequestPacket_DiscardItem(slot);
  const int32_t key = slot->ItemKey();
  if (button != EItemButtonType::Use || !ItemTool::IsUsableOnInventoryWindow(key)) return;
  const auto use = [key](int32_t count) { Inventory::Instance().RequestPacket_UseItem(key, count); };
  // Boost items go through a popup that hands the chosen count to the same request; other items
  // are used one at a time.
  if (!ItemTool::IsBoostItem(key)) return use(1);
  OpenPanel<UIPanel_SetBoostItemCount>(EUIPanelType::Panel_SetBoostItemCount, [slot, use](auto& popup) {
    popup.Init(*slot);
    popup.eventSetCount = use;
  });
}

// What has no price stays in the bag.
static std::vector<SlotPointer> GoodsAmong(std::vector<SlotPointer> slots) {
  std::erase_if(slots, [](const SlotPointer& slot) { return RowIn(slot)->_sell_price < 1; });
  return slots;
}

// Tells how much there is, what it brings, and what of it the player would miss.
static std::string DescribeSale(std::vector<SlotPointer> goods) {
  int64_t gold = 0;
  // Widened before multiplying, as 30,000,000 gold times 99 pieces would not fit into 32 bits.
  for (const SlotPointer& slot : goods) gold += int64_t{RowIn(slot)->_sell_price} * slot->_item_count;
  std::string text = TableManager::GetString(243902 /* {0} things for {1} gold */, goods.size(), gold);
  // The list is cut down to the precious things only after the sum and the count have been taken
  // from it.
  std::erase_if(goods, [](const SlotPointer& slot) { return !IsPrecious(*slot); });
  if (!goods.empty()) text += TableManager::GetString(243903 /* Among them: {0} */, NamesOf(goods));
  return text;
}

void UIPanel_WithBags::OnBtnAllSell(int32_t question) {
  // Asked twice, before the question and again once it is answered, so that two sales never run
  // side by side from this panel.
  const auto is_selling = [this] { return _selling && !_selling->Done(); };
  if (is_selling()) return;
  const std::vector<SlotPointer> goods = GoodsAmong(OpenBag());
  if (goods.empty()) return Tell(243901 /* There's nothing to sell in this bag */);
  AskThen(TableManager::GetString(question) + DescribeSale(goods), Bind(this, [this, is_selling] {
            if (!is_selling()) _selling = StartRoutine(CoAllSell());
          }));
}

std::vector<SlotPointer> UIPanel_WithBags::OpenBag() const {
  std::vector<SlotPointer> slots;
  for (const auto& slot : Inventory::Instance().pInvenSlots())
    if (slot->_bag_id == _inventory_slots->pSelectedBag() && RowIn(slot)) slots.push_back(slot);
  return slots;
}

Task<> UIPanel_WithBags::CoAllSell() {
  Inventory& inventory = Inventory::Instance();
  // Ids are kept instead of slots because the inventory can change during each awaited sale. Every
  // id is looked up afresh, and one that no longer leads to an item is skipped.
  std::vector<int32_t> ids;
  for (const SlotPointer& slot : GoodsAmong(OpenBag())) ids.push_back(slot->_id);
  for (const int32_t id : ids) {
    const SlotPointer slot = inventory.GetInvenSlot(id);
    if (RowIn(slot)) co_await inventory.RequestPacket_SellMyInventory(slot, slot->_item_count);
  }
}
