/*
 * Puts a store's goods and the hero's bags on one screen and sends buying and selling on to the
 * trade panel. Init only remembers the kind of store; Show opens its goods, and the base class
 * then builds the grids once and refreshes everything. The title depends on the kind of store and
 * on the shelf that is selected, so it is written again at each refresh and whenever the store
 * grid reports another shelf.
 */
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"

#include "game/items/inventory/Inventory.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/grids/UIStoreSlots.h"
#include "ui/items/trade/UIPanel_ItemTrade.h"

REGISTER_COMPONENT(UIPanel_Inventory_WithStore);
OPERATIONS(UIPanel_Inventory_WithStore, OnClick_OderingInventory, OnClick_OrderASC);

void UIPanel_Inventory_WithStore::ListFields(engine::FieldList& fields) {
  UIPanel_WithBags::ListFields(fields);
  fields.AddAll("_text_title, _store_slots, _go_btn_close, _btn_sell_all, _btn_select", _text_title, _store_slots,
                _go_btn_close, _btn_sell_all, _btn_select);
}

void UIPanel_Inventory_WithStore::Init(EStoreType store_type) { _store_type = store_type; }

void UIPanel_Inventory_WithStore::MakeSlots() {
  _inventory_slots->Init(CellRole(SlotType::Store_Inventory, _store_slots->pInArea()));
  _store_slots->Init(CellRole(SlotType::Store, _inventory_slots->pInArea()));
  _store_slots->_onChangedBag = Bind(this, &UIPanel_Inventory_WithStore::OnStoreChangedBagID);
}

void UIPanel_Inventory_WithStore::Show() {
  // The goods are opened before the base Show, because that one ends in Refresh, which draws the
  // store grid and reads its selected shelf for the title.
  _store_slots->Open(_store_type);
  UIPanel_WithBags::Show();
  // The permission is read only here, so it has to be set before the screen is shown.
  const bool buys = Inventory::Instance()._storePermission != StorePermission::BuyOnly;
  _btn_sell_all->SetActive(buys);
  _btn_select->SetActive(buys);
}

void UIPanel_Inventory_WithStore::Refresh() {
  _store_slots->Refresh();
  UIPanel_WithBags::Refresh();
  ShowTitle();
}

static int32_t TitleOfStore(EStoreType store, int32_t shelf) {
  using enum EStoreType;
  switch (store) {
    case Equipments:
    case Weapons: return 1685 /* Heroes' Stall */;
    case Dungeon: return 1189 /* Goblin's Bag */;
    case Foods: return 1190 /* Kitchen */;
    case BasicSkillBook:
    case NormalSkillBook: return 1191 /* Skill Books */;
    // The three titles have consecutive ids: shelf 0 gives 1186, shelf 1 gives 1187, and shelf 2
    // or higher stays at 1188. The texts must keep that order in the table.
    default: return 1186 /* Everyday Goods; Weapons; Armour */ + std::min(shelf, 2);
  }
}

void UIPanel_Inventory_WithStore::ShowTitle() {
  _text_title->SetText(TableManager::GetString(TitleOfStore(_store_type, _store_slots->pSelectedBag())));
}

void UIPanel_Inventory_WithStore::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  // The cast yields null for a slot that is no store slot, and InitItemBuy closes the trade panel
  // when it finds no item row.
  if (button == EItemButtonType::Buy) return UIPanel_ItemTrade::AskToBuy(std::dynamic_pointer_cast<Slot_Store>(slot));
  if (button == EItemButtonType::Sell) return UIPanel_ItemTrade::AskToSell(slot);
  UIPanel_WithBags::OnItemBtn(button, slot);
}

void UIPanel_Inventory_WithStore::OnClick_OderingInventory() {
  PlayButtonSound();
  Inventory::Instance().Ordering_Method_Fill_EmptySlot();
}

void UIPanel_Inventory_WithStore::OnClick_OrderASC() {
  // Sorting waits for the answer, and cancelling leaves the bags as they are.
  const auto sort = [](bool confirmed) {
    if (confirmed) Inventory::Instance().Ordering_Method_ASC();
  };
  UIManager::Instance()->ShowMessageBox(TableManager::GetString(1982 /* Tidy up your bags? */),
                                        EMessageBoxType::ConfirmCancel, sort,
                                        TableManager::GetString(1983 /* Tidy up */));
}

UIStoreSlots* UIPanel_Inventory_WithStore::StopSlot_Consumable_items() const { return _store_slots.get(); }

engine::Vec3 UIPanel_Inventory_WithStore::GetSlotPosition(int32_t itemKey) const {
  // The first cell with the item wins if several offer it.
  for (const UIItemSlot* cell : _store_slots->pSlots())
    if (cell->pSlot()->ItemKey() == itemKey) return cell->object().Position();
  return {};
}
