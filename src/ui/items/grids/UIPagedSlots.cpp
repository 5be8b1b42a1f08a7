/*
 * Lays a container out as pages of cells behind tabs and lets a dragged item change its page. A
 * derived class tells through SlotsOfPage what lies on a page; Refresh fills and shows the pages
 * from that, and FillPage pairs the slots with the page's child cells by index. _slotsParents and
 * _bagBtns are read with the same index, so every page needs its tab. During a drag
 * _selectedBagOnDrag holds the page whose tab is under the finger: resting there turns to it,
 * letting go moves the item. Init must come first, because new cells take their role from it.
 */
#include "ui/items/grids/UIPagedSlots.h"

#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIBagTab);
OPERATIONS(UIPagedSlots, OnBtnBag);

void UIPagedSlots::Init(UIItemSlot::Role role, UIItemSlot::Listener onDragStart, UIItemSlot::Listener onDrag,
                        UIItemSlot::Listener onDragEnd) {
  _role = std::move(role);
  _onItemSlotDragStart = std::move(onDragStart);
  _onItemSlotDrag = std::move(onDrag);
  _onItemSlotDragEnd = std::move(onDragEnd);
  // The list is emptied in the same step, so afterwards it holds just the cells that Refresh makes
  // with the new role.
  for (const auto& cell : std::exchange(_slots, {})) cell->object().Destroy();
  Refresh();
}

void UIPagedSlots::CreateSlot(SceneObject& page) {
  UIItemSlot& cell = UIItemSlot::Make(page);
  cell.Init(nullptr, _role);
  cell.SetDragEvent(Bind(this, &UIPagedSlots::OnItemSlotDragStart), Bind(this, &UIPagedSlots::OnItemSlotDrag),
                    Bind(this, &UIPagedSlots::OnItemSlotDragEnd));
  _slots.push_back(&cell);
}

void UIPagedSlots::FillPage(SceneObject& page, const std::vector<SlotPointer>& slots) {
  constexpr Color kInTheDark{0.35f, 0.32f, 0.42f};
  while (page.ChildCount() < slots.size()) CreateSlot(page);
  // A page that shrinks keeps its cells: with five cells and three slots, the last two are
  // switched off and get a null slot, ready for use when it grows again.
  for (size_t i = 0; i < page.ChildCount(); ++i) {
    page.Child(i)->SetActive(i < slots.size());
    UIItemSlot& cell = *page.Child(i)->GetComponent<UIItemSlot>();
    cell.ChangeSlot(i < slots.size() ? slots[i] : nullptr);
    // RowIn is asked before the slot is dereferenced, as a surplus cell has none.
    if (_is_useless && RowIn(cell.pSlot()) && _is_useless(*cell.pSlot())) cell.SetColor(kInTheDark);
  }
}

void UIPagedSlots::Refresh() {
  // Pages out of sight stay active, so that a drag which began on one goes on.
  constexpr Vec2 kParked{4000, 0};
  _bagCount = 0;
  for (int32_t bag = 0; HasPage(bag); ++bag) {
    const std::vector<SlotPointer> slots = SlotsOfPage(bag);
    const bool is_shown = ShowsBag() && bag == _selectedBag;
    // One more than the last page with slots, not a count of filled pages: if pages 0 and 2 have
    // slots and page 1 has none, this ends at 3.
    if (!slots.empty()) _bagCount = bag + 1;
    // A hidden page without cells is left alone until it is needed. One that has cells is refilled
    // even out of sight, or lookups would find old slots in it.
    if (is_shown || _slotsParents[bag]->ChildCount() > 0) FillPage(*_slotsParents[bag], slots);
    RectTransform::Need(*_slotsParents[bag]).SetAnchoredPosition(is_shown ? Vec2{} : kParked);
    ShowPart(_bagBtns[bag], !slots.empty());
    _bagBtns[bag]->SetOn(is_shown);
    _bagBtns[bag]->Highlight(false);
  }
}

void UIPagedSlots::OnBtnBag(int32_t bagID) {
  if (!HasPage(bagID)) return;
  _selectedBag = bagID;
  Refresh();
}

// Goes through the virtual OnBtnBag, so a derived class does the same as for a tap. Nothing
// happens if that tab is already on.
void UIPagedSlots::SelectBag(int32_t bagID) {
  if (HasPage(bagID) && !_bagBtns[bagID]->IsOn()) OnBtnBag(bagID);
}

void UIPagedSlots::SetOutArea(Ref<UIDragArea> area) {
  // The role is changed too, so that cells made later get the same area.
  _role.dragArea = area;
  for (const auto& cell : _slots) cell->pDragArea(area);
}

void UIPagedSlots::TurnOffBagInTutorial() {
  for (const auto& tab : _bagBtns) engine::SetButtonsInteractable(tab->object(), false, true);
}

std::vector<UIItemSlot*> UIPagedSlots::MadeCells() const {
  std::vector<UIItemSlot*> cells = object().GetComponentsInChildren<UIItemSlot>(true);
  std::erase_if(cells, [](const UIItemSlot* cell) { return !cell->pSlot(); });
  return cells;
}

// Makes cells just for pages that have none yet; the others show what their last refresh gave
// them.
std::vector<UIItemSlot*> UIPagedSlots::pSlots() {
  for (int32_t bag = 0; HasPage(bag); ++bag)
    if (_slotsParents[bag]->ChildCount() == 0) FillPage(*_slotsParents[bag], SlotsOfPage(bag));
  return MadeCells();
}

UIItemSlot* UIPagedSlots::FindCell(const std::function<bool(const SlotPointer&)>& is_wanted) {
  for (int32_t bag = 0; HasPage(bag); ++bag) {
    if (_slotsParents[bag]->ChildCount() > 0) continue;
    // Cells are made for a page only if it holds a wanted slot, so a search does not build the
    // whole container.
    if (const auto slots = SlotsOfPage(bag); std::ranges::any_of(slots, is_wanted))
      FillPage(*_slotsParents[bag], slots);
  }
  for (UIItemSlot* cell : MadeCells())
    if (is_wanted(cell->pSlot())) return cell;
  return nullptr;
}

UIItemSlot* UIPagedSlots::GetItemSlot(const SlotPointer& slot) {
  return FindCell([&](const SlotPointer& other) { return other == slot; });
}

UIItemSlot* UIPagedSlots::GetItemSlotById(int32_t slotId) {
  return FindCell([&](const SlotPointer& other) { return other->_id == slotId; });
}

engine::Vec3 UIPagedSlots::SelectedBagPosition(int32_t bagID) const {
  return HasPage(bagID) ? _bagBtns[bagID]->object().Position() : engine::Vec3();
}

// ---- Dragging onto a tab ----

void UIPagedSlots::OnItemSlotDragStart(UIItemSlot& cell) {
  if (!ShowsBag()) return;
  for (const auto& tab : _bagBtns) tab->Highlight(TextsOfMoving() && !tab->IsOn());
  if (_onItemSlotDragStart) _onItemSlotDragStart(cell);
}

void UIPagedSlots::OnItemSlotDrag(UIItemSlot& cell) {
  if (!ShowsBag()) return;
  if (TextsOfMoving()) HoverOver(BagUnderFinger());
  if (_onItemSlotDrag) _onItemSlotDrag(cell);
}

void UIPagedSlots::OnItemSlotDragEnd(UIItemSlot& cell) {
  // Read before HoverOver clears it.
  const int32_t bag = _selectedBagOnDrag;
  HoverOver(kNoBag);
  for (const auto& tab : _bagBtns) tab->Highlight(false);
  if (bag != kNoBag) MoveToBag(cell.pSlot(), bag);
  if (_onItemSlotDragEnd) _onItemSlotDragEnd(cell);
}

// The page whose tab the finger is over, unless that is the open one.
int32_t UIPagedSlots::BagUnderFinger() const {
  for (const SceneObject* hit : UIManager::Instance()->RayCast())
    for (int32_t bag = 0; HasPage(bag); ++bag)
      if (hit == &_bagBtns[bag]->object()) return bag == _selectedBag ? kNoBag : bag;
  return kNoBag;
}

void UIPagedSlots::HoverOver(int32_t bagID) {
  // Drag events keep coming while the finger rests on a tab. Without this return each one would
  // start the wait for the page turn again.
  if (std::exchange(_selectedBagOnDrag, bagID) == bagID) return;
  for (int32_t bag = 0; HasPage(bag); ++bag) _bagBtns[bag]->Highlight(bag == bagID);
  StopRoutine("Hover");
  _icon_growth.Kill();
  SceneObject* icon = _role.dragIconParent->Child(0);
  // Back to full size first, as the growth for the last tab may have been cut off halfway.
  if (icon) icon->SetLocalScale({1, 1, 1});
  if (bagID == kNoBag) return;
  if (icon) _icon_growth = engine::ScaleTo(*icon, 1.5f, 0.1f).With(Ease::Linear).RealTime();
  StartRoutine(CoTurnToHoveredBag(), "Hover");
}

Task<> UIPagedSlots::CoTurnToHoveredBag() {
  co_await engine::RealSeconds(0.7);
  // HoverOver stops this routine when the finger leaves the tab, so the page read after the wait
  // is still the one under it.
  SelectBag(_selectedBagOnDrag);
}

void UIPagedSlots::MoveToBag(const SlotPointer& slot, int32_t bagID) {
  constexpr int32_t kFirstBagName = 1065, kLastBagName = 1073;
  const std::vector<SlotPointer> slots = SlotsOfPage(bagID);
  const auto free = std::ranges::find_if(slots, [](const SlotPointer& other) { return !other->_itemInfo; });
  // A page without an empty slot gets only a message and no request. TextsOfMoving has a value
  // here, since OnItemSlotDrag marks no tab without it.
  if (free == slots.end()) return Tell(TextsOfMoving()->full);
  // Page 2 takes text 1067; from page 8 on all share 1073.
  const std::string& name = TableManager::GetString(std::min(kFirstBagName + bagID, kLastBagName));
  Tell(TextsOfMoving()->moved, name);
  Inventory::Instance().RequestPacket_Swap(slot, *free);
}
