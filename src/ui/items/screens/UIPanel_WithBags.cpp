#include "ui/items/screens/UIPanel_WithBags.h"

#include "core/Messages.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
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
  const auto handler = Bind(this, [this](EItemButtonType button, const SlotPointer& slot) {
    if (RowIn(slot)) OnItemBtn(button, slot);
  });
  return {.type = type, .onItemBtn = handler, .dragIconParent = _dragIconParent, .dragArea = other_side};
}

void UIPanel_WithBags::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Discard) Inventory::Instance().RequestPacket_DiscardItem(slot);
  const int32_t key = slot->ItemKey();
  if (button != EItemButtonType::Use || !ItemTool::IsUsableOnInventoryWindow(key)) return;
  const auto use = [key](int32_t count) { Inventory::Instance().RequestPacket_UseItem(key, count); };
  if (!ItemTool::IsBoostItem(key)) return use(1);
  OpenPanel<UIPanel_SetBoostItemCount>(EUIPanelType::Panel_SetBoostItemCount, [slot, use](auto& popup) {
    popup.Init(*slot);
    popup.eventSetCount = use;
  });
}

void UIPanel_WithBags::OnBtnAllSell(int32_t question) {
  const auto is_selling = [this] { return _selling && !_selling->Done(); };
  if (is_selling()) return;
  AskThen(TableManager::GetString(question), Bind(this, [this, is_selling] {
            if (!is_selling()) _selling = StartRoutine(CoAllSell());
          }));
}

Task<> UIPanel_WithBags::CoAllSell() {
  Inventory& inventory = Inventory::Instance();
  std::vector<int32_t> ids;
  for (const auto& slot : inventory.pInvenSlots())
    if (slot->_bag_id == _inventory_slots->pSelectedBag()) ids.push_back(slot->_id);
  for (const int32_t id : ids) {
    const SlotPointer slot = inventory.GetInvenSlot(id);
    if (RowIn(slot)) co_await inventory.RequestPacket_SellMyInventory(slot, slot->_item_count);
  }
}
