/*
 * Draws one item slot and answers taps on it. Init stores the role and ends in ChangeSlot, which
 * calls Refresh; that fills the cell from the slot's item or turns to Empty, so a mark added to
 * one path needs its counterpart in the other. Seldom used marks are CellParts, made when first
 * shown. A tap ticks the cell in batch mode and otherwise opens the item's page, whose buttons
 * lead back to the role's handler, for equipment by way of GuardCurse.
 */
#include "ui/items/cells/UIItemSlot.h"

#include "core/EditorDebug.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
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
  // Only the pointer with id 0 is heard, so a second finger can neither tap nor disturb a drag.
  const auto of_first_finger = [](auto act) {
    return [act](SceneObject&, const engine::PointerEvent& event) {
      if (event.id == 0) act(event);
    };
  };
  // Cleared at each press, or an earlier drag would swallow the next tap.
  _btnDrag->onPointerDown = of_first_finger([this](const auto&) { _was_dragged = false; });
  _btnDrag->onPointerClick = of_first_finger([this](const auto&) { OnPointerClick(); });
  _btnDrag->onDrag = of_first_finger([this](const auto& event) { OnDrag(event); });
  _btnDrag->onEndDrag = of_first_finger([this](const auto&) { OnEndDrag(); });
}

void UIItemSlot::Init(SlotPointer slot, Role role) {
  _role = std::move(role);
  // The owner moves out of the role, so copies of `_role` do not carry it.
  _owner = std::exchange(_role.owner, nullptr);
  SetIsDragable(static_cast<bool>(_role.dragIconParent));
  SetSelected(false);
  _focus.Show(false);
  // Comes last, because drawing reads the role set above.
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
  // The first test must stay in front: the others, and all that follows, rely on there being a
  // slot with an item. A product that is sold out is drawn as empty although its item is still
  // set.
  if (!RowIn(_slot) || _slot->_item_count == 0 || (product && product->_remain == 0)) return Empty();
  const ItemInfo& item = *_slot->_itemInfo;
  SetColor({});
  _text_slotName.Show(false);
  ShowMarks(&item);
  ShowCountOrLevel(item);
  ShowPrice(product);
  SetActiveName(_role.isShowName);
}

// Leaves `_role.isShowName` alone, so the name comes back with the next item.
void UIItemSlot::Empty() {
  ShowMarks(nullptr);
  ShowPrice(nullptr);
  _text_slotName.Write(_role.slot_name);
  _text_itemName.Show(false);
  _text_count.Show(false);
  _text_needLevel.Show(false);
  _focus.Show(false);
  _lock.Show(false);
  SetSelected(false);
}

// Null clears the marks. A given item must be the one in `_slot`, which is read without a check
// whenever `item` is set.
void UIItemSlot::ShowMarks(const ItemInfo* item) {
  const auto equip = item ? _slot->Equip() : nullptr;
  const Slot_Inven* in_bag = item ? _slot->As<Slot_Inven>() : nullptr;
  ItemTool::SetItemIcon(_iconBack.get(), _icon.get(), item);
  ShowSealed(*_icon, item);
  // MadeIf creates the part only if the condition holds, but also gives one made for an earlier
  // item, so the helper gets hold of it for an item without a rune too.
  ShowRuneMark(_icon_rune.MadeIf(equip && equip->IsRuned()), item);
  ShowClassMark(_icon_class.MadeIf(item && item->_baseInfo->_class != 0),
                _icon_material.MadeIf(item && item->Type() == EItemType::Material), item);
  SetupGrade(item);
  ShowReinforcement(equip ? equip->_reinforce : 0);
  _icon_vested.Show(item && _slot->_vested && !IsFreedByRune(item));
  SetNew(in_bag && in_bag->_new);
  NameAfterItem(item ? item->Key() : 0);
}

void UIItemSlot::SetupGrade(const ItemInfo* item) {
  const int32_t grade = GradeMarksOf(item ? item->_baseInfo : nullptr);
  _grades.Show(grade > 0);
  // Has to return before the arrow below, which would make the part for a cell that needs no
  // marks.
  if (grade == 0) return;
  // For grade 3 and five marks, `left` is 3, 2, 1, 0, -1, so the first three are lit.
  for (int32_t left = grade; const auto& mark : _grades->Children()) mark->SetActive(left-- > 0);
}

void UIItemSlot::ShowReinforcement(int32_t level) {
  _img_upgrade.Show(level > 0);
  // The arrow below would likewise create the badge, so a piece without reinforcement must leave
  // here.
  if (level <= 0) return;
  _img_upgrade->color = ReinforceBadgeColor(level);
  _img_upgrade->object().GetComponentInChildren<Text>()->SetText(std::to_string(GradeOfLevel(level).step));
}

// Lessons and journeys find a cell by what lies in it.
void UIItemSlot::NameAfterItem(int32_t itemKey) {
  // Both buttons get the name, as SetIsDragable decides which of them is shown.
  _btn->name = _btnDrag->object().name = itemKey ? "Item_" + std::to_string(itemKey) : "NoItem";
}

// The level that the hero has yet to reach for an item; 0 if it is high enough.
static int32_t MissingLevel(const Table_Item_Base::Values& row, SlotType type) {
  // The hero's own page never reports a missing level for equipment. A book that needs level 20
  // gives 20 to a hero of level 12, and 0 from level 20 on.
  if (ItemTool::IsAbleToEquip(row))
    return type == SlotType::Equipment_HeroInformation || ItemTool::CanIWearingThis_Level(row) ? 0 : row._equip_level;
  const auto* book = row._item_type == EItemType::SkillBook ? Table_Item_SkillBook::GetItem(row._key) : nullptr;
  return book && PlayedLevel() < book->_need_level ? book->_need_level : 0;
}

void UIItemSlot::ShowCountOrLevel(const ItemInfo& item) {
  const int32_t level = MissingLevel(*item._baseInfo, _role.type);
  _text_needLevel.Write(level ? engine::Format("Lv{0}", level) : "");
  std::string count;
  // A store writes what remains, even a single one; elsewhere numbers start at 2, and the slot for
  // raising the chance of an upgrade has none.
  if (_role.type == SlotType::Store) {
    if (const auto* product = _slot->As<Slot_Store>()) count = std::to_string(product->_remain);
  } else if (_role.type != SlotType::RegisterItem_UpgradeChanceUp && _slot->_item_count >= 2) {
    count = engine::Format("{0:N0}", _slot->_item_count);
  }
  // A missing level takes the place of the count, so the two are never shown together.
  _text_count.Write(level ? "" : count);
}

void UIItemSlot::ShowPrice(const Slot_Store* product) {
  // Gold comes first: a product with both prices shows only that one. Without a product all three
  // parts are hidden.
  const bool costs_gold = product && product->_item_buy_price_for_gold >= 1;
  const bool costs_souls = product && !costs_gold && product->_item_buy_price_for_cash >= 1;
  _icon_gold.Show(costs_gold);
  _icon_soul.Show(costs_souls);
  _text_price.Write(costs_gold    ? engine::Format("{0:N0}", product->_item_buy_price_for_gold)
                    : costs_souls ? engine::Format("<color=#99EEFF>{0:N0}</color>", product->_item_buy_price_for_cash)
                                  : "");
}

void UIItemSlot::SetIsDragable(bool is_dragable) {
  ShowPart(_btnDrag, is_dragable);
  ShowPart(_btn, !is_dragable);
}

void UIItemSlot::SetLock(bool is_locked) {
  _lock.Show(is_locked);
  ShowPart(_btnDrag, !is_locked);
}

void UIItemSlot::SetNew(bool is_new) { _icon_new.Show(is_new); }

void UIItemSlot::SetActiveName(bool show) {
  // Kept in the role, so that the next Refresh shows or hides the name in the same way.
  _role.isShowName = show;
  _text_itemName.Write(show && RowIn(_slot) ? TableManager::GetItemName(_slot->ItemKey()) : "");
}

void UIItemSlot::ForgetNew() {
  // Needs a slot. The flag lives in the bag slot rather than in the cell, so it stays cleared when
  // the cell is drawn again.
  Slot_Inven* in_bag = _slot->As<Slot_Inven>();
  if (in_bag && std::exchange(in_bag->_new, false)) SetNew(false);
}

// ---- Selecting ----

void UIItemSlot::SetSelected(bool selected) {
  _is_batch_selected = selected;
  _icon_selected.Show(selected);
}

// Taking a tick away works in any mode; setting one needs batch mode and a slot without a curse.
// The callback also runs after a refusal, so its receiver has to look at the cell to learn the
// outcome.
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
  // Holds copies of handler, button and slot, because CheckCursed is handed it to call.
  const auto forward = [=] {
    if (handler) handler(button, slot);
  };
  const ItemInfo* item = slot->_itemInfo.get();
  if (!Inventory::IsCursed(item)) {
    // A piece without a curse can still push out a cursed one: putting it on replaces what is worn
    // of its type, so that one is checked instead.
    const auto replaced = button == Wear ? inventory.GetEquipSlot(item->Type()) : nullptr;
    inventory.CheckCursed(replaced ? replaced->_itemInfo.get() : nullptr, forward);
  } else if ((button == PutWarehouse || button == GetWarehouse) && slot->_vested) {
    TellInBox(208 /* What is bound can't be stored */);
  } else if (button == PutWarehouse) {
    forward();  // the request sees to the curse itself
  } else if (button == Clear || button == Discard || button == Put || button == Get || button == GetWarehouse) {
    inventory.CheckCursed(item, forward);
  } else if (button == Wear) {
    forward();
    // Another item in the slot is the sign that the piece was really put on. Only the pointers are
    // compared; `item` must not be read any more at this point.
    if (slot->_itemInfo.get() != item) Tell(260023 /* Only a curse breaker takes it off again */);
  } else {
    Tell(ItemDrops::kItIsCursed);
  }
}

static bool CanBeTicked(SlotType type) {
  using enum SlotType;
  return type == Equipment_Inventory || type == Store_Inventory || type == Warehouse || type == Warehouse_Inventory ||
         type == Disassemble_Inventory;
}

void UIItemSlot::OnPointerClick() {
  if (_slot && !_was_dragged) OnBtn();
}

void UIItemSlot::OnBtn() {
  PlayUISound(sound::UI_Inventory_Icon_Touch);
  if (!RowIn(_slot)) return;
  // In batch mode a tap only ticks, so the mark for new items stays and no page opens.
  if (CanBeTicked(_role.type) && Inventory::Instance().BatchSelectionMode)
    return SetBatchSelect(!_is_batch_selected, true, true);

  ForgetNew();
  // The role's action below may refill or close this cell. What the page needs is therefore copied
  // first, and no member is read afterwards.
  const SlotPointer slot = _slot;
  const Role role = _role;
  Hero* owner = _owner ? static_cast<Hero*>(_owner.get()) : Player::Instance();
  ItemButtonHandler handler = role.onItemBtn;
  if (role.type == SlotType::MaterialIndex) {
    if (role.onClickAction) role.onClickAction();
  } else if (slot->Equip()) {
    // Wrapped even if the role has no handler, which GuardCurse tests before it calls. Cells of
    // the kind MaterialIndex pass theirs on unguarded.
    handler = std::bind_front(GuardCurse, role.onItemBtn);
  }
  UIPanel_ItemInformation::Open(owner, role.type, slot, handler);
}

// Works only in the three bags beside a bench, and only for equipment. The curse is tested last,
// so the player hears of it only for a piece that would otherwise go.
void UIItemSlot::OnRegister() {
  using enum SlotType;
  const SlotType type = _role.type;
  if (type != Disassemble_Inventory && type != EquipAlchemy_Inventory && type != EquipCombine_Inventory) return;
  if (!RowIn(_slot) || !ItemTool::IsAbleToEquip(*RowIn(_slot))) return;
  if (!ItemDrops::RefuseCursed(*_slot)) Forward(EItemButtonType::Regist);
}

void UIItemSlot::Forward(EItemButtonType button) const {
  // The copy keeps the function alive if it gives this cell a new role while it runs.
  if (const auto handler = _role.onItemBtn) handler(button, _slot);
}
