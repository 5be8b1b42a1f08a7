// How a cell's item follows the finger, and what it means to let it go.
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/ItemDrops.h"
#include "ui/items/cells/UIItemSlot.h"

using namespace ItemScreens;

// Each call replaces all three listeners, so an empty one passed here switches off what was set
// before; they are tested before they are called.
void UIItemSlot::SetDragEvent(Listener onDragStart, Listener onDrag, Listener onDragEnd) {
  _onDragStart = std::move(onDragStart);
  _onDrag = std::move(onDrag);
  _onDragEnd = std::move(onDragEnd);
}

// Tells whether the screen's drop area lights up for such a cell.
static bool UsesDropArea(SlotType type, const Table_Item_Base::Values& row) {
  using enum SlotType;
  static constexpr SlotType kUsers[] = {
      Equipment,         RegisterItem_Market,     Market_Inventory,       Store,
      Store_Inventory,   Warehouse_Inventory,     Upgrade_Inventory,      Disassemble_Inventory,
      DisassembleResult, Reform_Inventory,        Fix_Inventory,          Engrave_Inventory,
      Unseal_Inventory,  EquipAlchemy_Inventory,  EquipCombine_Inventory, MakeRedSoul_Inventory,
      HouseBookcase,     HouseBookcase_Inventory, HouseDecocase,          HouseDecocase_Inventory};
  // For Equipment_Inventory the item decides, as only what can be worn lights the area; for the
  // other types the list alone settles it.
  return type == Equipment_Inventory ? ItemTool::IsAbleToEquip(row) : std::ranges::count(kUsers, type) > 0;
}

// This is more than looks: OnEndDrag asks pIsFocus to choose between the area and a cell, so
// OnDrag calls this at each move of a drag, with false too.
static void FocusDropArea(const Ref<UIDragArea>& area, bool focus) {
  if (!area) return;
  area->SetFocus(focus);
  area->ShowOutLine(!focus);
  focus ? area->Show() : area->Hide();
}

// The slot must have a row, which OnDrag checks first. The size is read while the icon still lies
// stretched in its cell; on the drag layer its anchor is a single point, so the size has to be set
// again there. The sibling index is noted before the icon leaves, for PutIconBack.
void UIItemSlot::BeginDrag() {
  _isDrag = _was_dragged = true;
  _drag_siblingIndex = _dragParent->SiblingIndex();
  RectTransform& icon = RectTransform::Need(*_dragParent);
  const Vec2 size = icon.Size();
  _dragParent->SetParent(_role.dragIconParent.get(), engine::Keep::LocalPlacement);
  icon.SetAnchor({0.5f, 0.5f});
  icon.SetSize(size);
  if (UsesDropArea(_role.type, *RowIn(_slot))) ShowPart(_role.dragArea, true);
  ForgetNew();
  if (_onDragStart) _onDragStart(*this);
}

void UIItemSlot::OnDrag(const engine::PointerEvent& event) {
  constexpr int32_t kMovesBetweenNotices = 100;
  constexpr float kLeastSquaredWay = 500;
  if (Inventory::Instance().BatchSelectionMode) {
    // The first move tells at once and leaves the counter at 99. The hundredth brings it to 0, so
    // the 101st tells again.
    if (_delay_on_drag_error_message <= 0) {
      _delay_on_drag_error_message = kMovesBetweenNotices;
      Tell(1136 /* Finish selecting first */);
    }
    --_delay_on_drag_error_message;
    return;
  }
  if (!_isDrag) {
    const Vec2 way = event.position - event.pressed_at;
    // Small moves still count as a tap. The limit is a squared length, about 22 units: a way of
    // (20, 10) gives 500 and does not start a drag yet, (20, 11) gives 521 and does.
    if (way.x * way.x + way.y * way.y <= kLeastSquaredWay || !RowIn(_slot) || !_role.dragIconParent) return;
    BeginDrag();
  }
  _dragParent->SetPosition(event.position);
  const Hit hit = Raycast();
  FocusDropArea(_role.dragArea, hit.is_over_area);
  // The old target loses its mark before the new one gets it, so at most one cell is marked by
  // this drag, and a target that stays the same ends up marked.
  if (_overrapSlot) _overrapSlot->_focus.Show(false);
  _overrapSlot = !hit.is_over_area && hit.cell != this && CanSwap(hit.cell) ? hit.cell : nullptr;
  if (_overrapSlot) _overrapSlot->_focus.Show(true);
  if (_onDrag) _onDrag(*this);
}

UIItemSlot::Hit UIItemSlot::Raycast() const {
  for (const SceneObject* hit : UIManager::Instance()->RayCast()) {
    // The first hit that belongs to a cell or to the area wins. A cell of type Equipment is
    // reported as the area, so OnDrag never takes it for a swap target.
    if (UIItemSlot* cell = hit->Parent() ? hit->Parent()->GetComponent<UIItemSlot>() : nullptr)
      return {cell, cell->_role.type == SlotType::Equipment};
    if (_role.dragArea == hit->GetComponent<UIDragArea>()) return {nullptr, true};
  }
  return {};
}

// Undoes BeginDrag, both after a drop and when the screen closes. It leaves _overrapSlot set,
// because OnEndDrag still needs it as the target.
void UIItemSlot::PutIconBack() {
  _isDrag = false;
  _dragParent->SetParent(_container.get(), engine::Keep::LocalPlacement);
  // Comes after the change of parent, since the index counts among the children of the container.
  _dragParent->SetSiblingIndex(_drag_siblingIndex);
  _dragParent->SetLocalScale({1, 1, 1});
  RectTransform::Need(*_dragParent).Stretch();
  if (_overrapSlot) _overrapSlot->_focus.Show(false);
  ShowPart(_role.dragArea, false);
}

void UIItemSlot::OnEndDrag() {
  if (!_isDrag) return;
  // Acting on the drop may remove this very cell, so the listener is called only if the cell is
  // still there. The icon goes back first, so that whatever the drop redraws finds it in place.
  const Ref<UIItemSlot> self = this;
  PutIconBack();
  const Ref<UIItemSlot> target = std::exchange(_overrapSlot, nullptr);
  // Relies on the focus that the last OnDrag set. The area goes before a target cell.
  if (_role.dragArea && _role.dragArea->pIsFocus()) {
    OnEndDragProcess();
  } else if (target) {
    Swap(*target);
  }
  if (self && _onDragEnd) _onDragEnd(*this);
}

// During a drag the icon hangs on another layer and would stay there without its cell.
// CoAbandonDrag puts it back a frame later, unless OnEndDrag has done so by then.
void UIItemSlot::OnDisabled() {
  if (_isDrag) engine::Detach(CoAbandonDrag());
}

// The screen has closed under the finger.
Task<> UIItemSlot::CoAbandonDrag() {
  co_await engine::NextFrame();
  if (_isDrag && _dragParent) PutIconBack();
}

void UIItemSlot::OnEndDragProcess() {
  using enum SlotType;
  // A copy, because the callbacks below may run after the cell has been given another slot.
  const SlotPointer slot = _slot;
  if (!RowIn(slot)) return;
  Inventory& inventory = Inventory::Instance();
  const ItemInfo* item = slot->_itemInfo.get();
  const bool is_equipment = ItemTool::IsAbleToEquip(*item->_baseInfo);
  // Call it once per drop and only where the drop has a meaning, since it also plays the sound.
  const auto is_accepted = [&] {
    if (ItemDrops::RefuseCursed(*slot)) return false;
    PlayUISound(sound::UI_Inventory_Icon_DragNDrop);
    return true;
  };

  switch (_role.type) {
    case Equipment: inventory.CheckCursed(item, [slot] { Inventory::Instance().RequestPacket_Unequip(slot); }); break;
    case Equipment_Inventory:
      // The curse that counts is that of the piece now worn in this place, not of the one being
      // put on. What cannot be worn gives no place, and nothing happens.
      if (const auto worn = is_equipment ? inventory.GetEquipSlot(item->Type()) : nullptr)
        inventory.CheckCursed(worn->_itemInfo.get(), [slot] { Inventory::Instance().RequestPacket_Equip(slot); });
      break;
    case RegisterItem_Market:
      if (is_accepted()) inventory.CancelRegisterMarketSlot();
      break;
    case Market_Inventory:
      if (is_accepted()) inventory.RegisterMarketSlot(slot.get());
      break;
    case Store:
      if (is_accepted()) ItemDrops::Buy(slot, nullptr);
      break;
    case Store_Inventory:
      if (is_accepted()) ItemDrops::Sell(slot);
      break;
    case Upgrade_Inventory:
    case Disassemble_Inventory:
    case Reform_Inventory:
    case Fix_Inventory:
    case Unseal_Inventory:
    case EquipAlchemy_Inventory:
    case EquipCombine_Inventory:
    case MakeRedSoul_Inventory:
    case Engrave_Inventory:
      // Letting go here is the same as pressing the Regist button for the item, so the screen
      // handles both in one place.
      if (is_accepted()) Forward(EItemButtonType::Regist);
      break;
    case DisassembleResult:
      if (is_accepted()) Forward(EItemButtonType::Take);
      break;
    case HouseBookcase:
      if (!ItemDrops::RefuseCursed(*slot)) inventory.RequestPacket_GetHouseBookcase(slot);
      break;
    case HouseBookcase_Inventory:
      if (!ItemDrops::RefuseCursed(*slot)) inventory.RequestPacket_PutHouseBookcase(slot);
      break;
    case HouseDecocase: ItemDrops::TakeFromDecocase(slot); break;
    case HouseDecocase_Inventory:
      if (is_equipment) ItemDrops::PutIntoDecocase(slot);
      break;
    default: break;
  }
}

bool UIItemSlot::CanSwap(const UIItemSlot* target) const {
  if (!target || !_slot || !target->_slot) return false;
  // Compares the exact class, so a slot of a class derived from Slot_Inven does not count as lying
  // in the bags.
  const auto is_in_bags = [](const Slot& slot) { return typeid(slot) == typeid(Slot_Inven); };
  const bool is_within_bags = is_in_bags(*_slot) && is_in_bags(*target->_slot);
  return (_canSwapInvenToInven || !is_within_bags) && ItemDrops::Accepts(*_slot, *target->_slot);
}

void UIItemSlot::Swap(UIItemSlot& target) {
  // Checked again although OnDrag has chosen the target, as Swap can be called from elsewhere and
  // the slots may have changed since.
  if (!CanSwap(&target) || !RowIn(_slot)) return;
  // A returned button means that the swap amounts to pressing it, which is left to the screen;
  // with none, nothing more is done here.
  if (const auto wish = ItemDrops::SwapProcess(_slot, target._slot)) Forward(*wish);
}
