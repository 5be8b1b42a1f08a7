#include "ui/items/cells/UIItemSlot.h"

#include "core/EditorDebug.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/ItemDrops.h"
#include "ui/items/information/UIPanel_ItemInformation.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIItemSlot);
OPERATIONS(UIItemSlot, OnBtn);

UIItemSlot& UIItemSlot::Make(SceneObject& parent) {
  return *LayoutRef{"UIItemSlot"}.Make(&parent)->GetComponent<UIItemSlot>();
}

void UIItemSlot::OnCreated() {
  const auto of_first_finger = [](auto act) {
    return [act](SceneObject&, const engine::PointerEvent& event) {
      if (event.id == 0) act(event);
    };
  };
  _btnDrag->onPointerDown = of_first_finger([this](const auto&) { _was_dragged = false; });
  _btnDrag->onPointerClick = of_first_finger([this](const auto&) {
    if (_slot && !_was_dragged) OnBtn();
  });
  _btnDrag->onDrag = of_first_finger([this](const auto& event) { OnDrag(event); });
  _btnDrag->onEndDrag = of_first_finger([this](const auto&) { OnEndDrag(); });
}

void UIItemSlot::Init(SlotPointer slot, Role role) {
  _role = std::move(role);
  _owner = std::exchange(_role.owner, nullptr);
  SetIsDragable(static_cast<bool>(_role.dragIconParent));
  SetActiveName(_role.isShowName);
  SetSelected(false);
  ShowPart(_focus, false);
  ChangeSlot(std::move(slot));
}

void UIItemSlot::ChangeSlot(SlotPointer slot) {
  _slot = std::move(slot);
  _container->SetActive(_slot != nullptr);
  Refresh();
}

// ---- Drawing ----

void UIItemSlot::Refresh() {
  const Slot_Store* product = _slot ? _slot->As<Slot_Store>() : nullptr;
  if (!RowIn(_slot) || _slot->_item_count == 0 || (product && product->_remain == 0)) return Empty();
  const ItemInfo& item = *_slot->_itemInfo;
  _icon->color = {};
  ShowPart(_text_slotName, false);
  ShowMarks(&item);
  ShowCountOrLevel(item);
  ShowPrice(product);
  if (_text_itemName) _text_itemName->SetText(TableManager::GetItemName(item.Key()));
}

void UIItemSlot::Empty() {
  ShowMarks(nullptr);
  ShowPrice(nullptr);
  ShowLabel(_text_slotName, _role.slot_name);
  if (_text_itemName) _text_itemName->SetText({});
  ShowPart(_text_count, false);
  ShowPart(_text_needLevel, false);
  ShowPart(_focus, false);
  ShowPart(_lock, false);
  SetSelected(false);
}

void UIItemSlot::ShowMarks(const ItemInfo* item) {
  ItemTool::SetItemIcon(_iconBack.get(), _icon.get(), item);
  ShowSealed(*_icon, item);
  ShowRuneMark(_icon_rune, item);
  ShowClassMark(_icon_class, _icon_material, item);
  ShowGradeMarks(_grades, item ? item->_baseInfo : nullptr);
  ShowPart(_icon_vested, item && _slot->_vested && !IsFreedByRune(item));
  const Slot_Inven* in_bag = item ? _slot->As<Slot_Inven>() : nullptr;
  SetNew(in_bag && in_bag->_new);
  NameAfterItem(item ? item->Key() : 0);

  const int32_t level = item && _slot->Equip() ? _slot->Equip()->_reinforce : 0;
  ShowPart(_img_upgrade, level > 0);
  if (level <= 0) return;
  _img_upgrade->color = ReinforceBadgeColor(level);
  _text_upgrade->SetText(std::to_string(GradeOfLevel(level).step));
}

// Lessons and journeys find a cell by what lies in it.
void UIItemSlot::NameAfterItem(int32_t itemKey) {
  _btn->name = _btnDrag->object().name = itemKey ? "Item_" + std::to_string(itemKey) : "NoItem";
}

// The level that the hero has yet to reach for an item; 0 if it is high enough.
static int32_t MissingLevel(const Table_Item_Base::Values& row, SlotType type) {
  if (ItemTool::IsAbleToEquip(row))
    return type == SlotType::Equipment_HeroInformation || ItemTool::CanIWearingThis_Level(row) ? 0 : row._equip_level;
  const auto* book = row._item_type == EItemType::SkillBook ? Table_Item_SkillBook::GetItem(row._key) : nullptr;
  return book && PlayedLevel() < book->_need_level ? book->_need_level : 0;
}

void UIItemSlot::ShowCountOrLevel(const ItemInfo& item) {
  const int32_t level = MissingLevel(*item._baseInfo, _role.type);
  ShowLabel(_text_needLevel, level ? engine::Format("Lv{0}", level) : "");
  std::string count;
  if (_role.type == SlotType::Store) {
    if (const auto* product = _slot->As<Slot_Store>()) count = std::to_string(product->_remain);
  } else if (_role.type != SlotType::RegisterItem_UpgradeChanceUp && _slot->_item_count >= 2) {
    count = std::to_string(_slot->_item_count);
  }
  ShowLabel(_text_count, level ? "" : count);
}

void UIItemSlot::ShowPrice(const Slot_Store* product) {
  const bool costs_gold = product && product->_item_buy_price_for_gold >= 1;
  const bool costs_souls = product && !costs_gold && product->_item_buy_price_for_cash >= 1;
  ShowPart(_icon_gold, costs_gold);
  ShowPart(_icon_soul, costs_souls);
  ShowLabel(_text_price, costs_gold ? engine::Format("{0:N0}", product->_item_buy_price_for_gold)
                         : costs_souls
                             ? engine::Format("<color=#99EEFF>{0:N0}</color>", product->_item_buy_price_for_cash)
                             : "");
}

void UIItemSlot::SetIsDragable(bool is_dragable) {
  ShowPart(_btnDrag, is_dragable);
  ShowPart(_btn, !is_dragable);
}

void UIItemSlot::SetLock(bool is_locked) {
  ShowPart(_lock, is_locked);
  ShowPart(_btnDrag, !is_locked);
}

void UIItemSlot::SetNew(bool is_new) { ShowPart(_icon_new, is_new); }
void UIItemSlot::SetActiveName(bool show) { ShowPart(_text_itemName, show); }

void UIItemSlot::ForgetNew() {
  Slot_Inven* in_bag = _slot->As<Slot_Inven>();
  if (in_bag && std::exchange(in_bag->_new, false)) SetNew(false);
}

// ---- Selecting ----

void UIItemSlot::SetSelected(bool selected) {
  _is_batch_selected = selected;
  ShowPart(_icon_selected, selected);
}

void UIItemSlot::SetBatchSelect(bool selected, bool isCallDelegate, bool showErrMsg) {
  if (!selected) {
    SetSelected(false);
  } else if (!Inventory::Instance().BatchSelectionMode) {
    EditorDebug::LogError("No Batch Select Mode");
  } else if (!_slot || !Inventory::IsCursed(_slot->_itemInfo.get())) {
    SetSelected(true);
  } else if (showErrMsg) {
    Tell(ItemDrops::kItIsCursed);
  }
  if (isCallDelegate && _onBatchSelected) _onBatchSelected(*this);
}

// ---- Taps ----

// Stands between the buttons of a piece's page and the screen: what moves a cursed piece takes a curse breaker.
static void GuardCurse(const ItemButtonHandler& handler, EItemButtonType button, const SlotPointer& slot) {
  using enum EItemButtonType;
  if (!RowIn(slot)) return;
  Inventory& inventory = Inventory::Instance();
  const auto forward = [=] {
    if (handler) handler(button, slot);
  };
  const ItemInfo* item = slot->_itemInfo.get();
  if (!Inventory::IsCursed(item)) {
    const auto replaced = button == Wear ? inventory.GetEquipSlot(item->Type()) : nullptr;
    inventory.CheckCursed(replaced ? replaced->_itemInfo.get() : nullptr, forward);
  } else if ((button == PutWarehouse || button == GetWarehouse) && slot->_vested) {
    TellInBox(208 /* What is bound can't be stored */);
  } else if (button == PutWarehouse) {
    forward();  // the request sees to the curse itself
  } else if (button == Clear || button == Discard || button == Put || button == Get || button == GetWarehouse) {
    inventory.CheckCursed(item, forward);
  } else {
    if (button == Wear) forward();
    Tell(ItemDrops::kItIsCursed);
  }
}

static bool CanBeTicked(SlotType type) {
  using enum SlotType;
  return type == Equipment_Inventory || type == Store_Inventory || type == Warehouse || type == Warehouse_Inventory ||
         type == Disassemble_Inventory;
}

void UIItemSlot::OnBtn() {
  PlayUISound(sound::UI_Inventory_Icon_Touch);
  if (!RowIn(_slot)) return;
  if (CanBeTicked(_role.type) && Inventory::Instance().BatchSelectionMode)
    return SetBatchSelect(!_is_batch_selected, true, true);

  ForgetNew();
  const SlotPointer slot = _slot;
  const Role role = _role;
  Hero* owner = _owner ? static_cast<Hero*>(_owner.get()) : Player::Instance();
  ItemButtonHandler handler = role.onItemBtn;
  if (role.type == SlotType::MaterialIndex) {
    if (role.onClickAction) role.onClickAction();
  } else if (slot->Equip()) {
    handler = std::bind_front(GuardCurse, role.onItemBtn);
  }
  UIPanel_ItemInformation::Open(owner, role.type, slot, handler);
}

void UIItemSlot::OnRegister() {
  using enum SlotType;
  const SlotType type = _role.type;
  if (type != Disassemble_Inventory && type != EquipAlchemy_Inventory && type != EquipCombine_Inventory) return;
  if (!RowIn(_slot) || !ItemTool::IsAbleToEquip(*RowIn(_slot))) return;
  if (!ItemDrops::RefuseCursed(*_slot)) Forward(EItemButtonType::Regist);
}

void UIItemSlot::Forward(EItemButtonType button) const {
  if (const auto handler = _role.onItemBtn) handler(button, _slot);
}
