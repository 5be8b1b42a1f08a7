/*
 * Keeps the crafting benches in step with the bags. The base class handles opening, closing, the
 * back key, events and the ticks in the grid, and leaves to its two kinds what lies on the bench:
 * the slot of one item, or a list of links to several pieces. Slots are looked up again by id for
 * each drawing, so an item that is gone leaves its place empty. A change of the ids is followed by
 * Refresh, which ends in Redraw; that copies the slots into the cells and ticks them in the bags.
 */
#include "ui/crafting/bench/UIPanel_Workbench.h"

#include "core/Messages.h"
#include "engine/tween/TweenPlayer.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/ItemCard.h"
#include "ui/framework/Screens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/stages/StageWidgets.h"

using namespace Crafting;

void UIPanel_Workbench::ListFields(engine::FieldList& fields) {
  UIPanel_WithBags::ListFields(fields);
  fields.Add("_upgradeArea", _upgradeArea);
  fields.Add("_anvil", _anvil);
}

void UIPanel_Workbench::Show() {
  // Ids from an earlier visit must be gone before the base class shows the panel.
  ClearBench();
  if (auto* card = object().GetComponentInChildren<ItemCard>(true)) card->object().SetActive(false);
  UIPanel_WithBags::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnSwappedInvenWithInven);
  _anvil->Restart();
  UseMenuStep(true);
}

void UIPanel_Workbench::Hide() {
  ClearBench();
  UIPanel_WithBags::Hide();
  // An item's page leads here from the inventory, which then is still open.
  const UIManager* panels = UIManager::Instance();
  const bool is_over_inventory = panels && panels->IsShowingPanel(EUIPanelType::Panel_Inventory_WithEquipment);
  UseMenuStep(is_over_inventory);
}

void UIPanel_Workbench::Refresh() {
  UIPanel_WithBags::Refresh();
  Redraw();
}

Task<bool> UIPanel_Workbench::HideByBackButton() {
  // The first press closes what is open over the bench, and only a press that finds nothing there
  // closes the bench itself.
  if (!OnBackKey()) OnBtnClose();
  co_return true;
}

bool UIPanel_Workbench::OnBackKey() {
  auto* card = object().GetComponentInChildren<ItemCard>();
  if (card) card->HideByBackButton();
  return card != nullptr;
}

void UIPanel_Workbench::OnEvent(const ObserverSystem::Msg::Base& msg) {
  // The call names this class, so an event skips the judging and the sound of
  // UIPanel_ItemBench::Refresh; the bench's own Redraw still runs.
  if (msg._type != EType::OnSwappedInvenWithInven) return UIPanel_Workbench::Refresh();
  const auto& swapped = msg.As<ObserverSystem::Msg::OnSwappedInvenWithInven>();
  FollowSwap({swapped._slot_1->_id, swapped._slot_2->_id});
}

void UIPanel_Workbench::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Regist) Regist(slot);
  if (button == EItemButtonType::Clear) Unregist(slot);
  if (button == EItemButtonType::Discard) UIPanel_WithBags::OnItemBtn(button, slot);
}

void UIPanel_Workbench::MakeGrid(SlotType type, bool raises_area) {
  _inventory_slots->DarkenWhere(Bind(this, [this](const Slot& slot) { return IsRefused(slot); }));
  if (!raises_area) return _inventory_slots->Init(CellRole(type, _upgradeArea));
  _inventory_slots->Init(CellRole(type, _upgradeArea), Bind(this, &UIPanel_Workbench::OnItemSlotDragStart), {},
                         Bind(this, &UIPanel_Workbench::OnItemSlotDragEnd));
}

void UIPanel_Workbench::MakeView(UIItemSlot& view, SlotPointer mirror, SlotType type, int32_t caption) {
  view.Init(std::move(mirror),
            {.type = type, .onItemBtn = CellRole(type, nullptr).onItemBtn, .slot_name = caption ? Words(caption) : ""});
}

void UIPanel_Workbench::Mirror(UIItemSlot& view, const SlotPointer& source, std::optional<int32_t> count) {
  Slot& mirror = *view.pSlot();
  if (RowIn(source)) {
    mirror._itemInfo = source->_itemInfo;
    // With 40 in the source and a count of 3 the cell shows 3. A count of 0 is shown as 0, since
    // only a missing one falls back to the source.
    mirror._item_count = count.value_or(source->_item_count);
    mirror._vested = source->_vested;
  } else {
    mirror.Empty();
  }
  view.Refresh();
}

void UIPanel_Workbench::MarkInGrid(const std::vector<SlotPointer>& slots) {
  if (Inventory::Instance().BatchSelectionMode) return;
  // Old ticks go first. Empty pointers are skipped below, so a list with nothing but one of them
  // just clears the grid.
  _inventory_slots->AllUnselectedSlots();
  for (const SlotPointer& slot : slots)
    if (UIItemSlot* cell = slot ? _inventory_slots->GetItemSlot(slot) : nullptr) cell->SetSelected(true);
}

// ---- For one item ----

SlotPointer UIPanel_ItemBench::Registered() const {
  const SlotPointer slot = FindSlot(_inven_id, _equip_id);
  return RowIn(slot) && IsWorkpiece(*slot) ? slot : nullptr;
}

void UIPanel_ItemBench::Register(const Slot& slot) {
  ClearBench();
  _inven_id = InvenIdOf(slot);
  _equip_id = EquipIdOf(slot);
  Refresh();
}

void UIPanel_ItemBench::RegisterFromOutside(int32_t itemSlotId, bool equippedItem) {
  const SlotPointer slot = equippedItem ? FindSlot(kNoSlot, itemSlotId) : FindSlot(itemSlotId);
  if (!slot) return;
  // The grid turns to the right page before Register, whose Refresh ticks the item there.
  equippedItem ? _inventory_slots->OnBtnEquip() : _inventory_slots->SelectBag(slot->As<Slot_Inven>()->_bag_id);
  Register(*slot);
}

void UIPanel_ItemBench::Unregist(const SlotPointer&) {
  ClearBench();
  Refresh();
}

void UIPanel_ItemBench::Refresh() {
  const SlotPointer slot = Registered();
  // No value lets the item stay, 0 takes it off without a word, and any other number is the text
  // to tell. Clearing has to come before the base Refresh, which then draws the bench empty.
  if (const auto refusal = slot ? RefusalOf(*slot) : std::nullopt) {
    if (*refusal != 0) Tell(*refusal);
    ClearBench();
  }
  UIPanel_Workbench::Refresh();
  // Looked up again, because the item found above may just have been taken off.
  PlayEquipSound(Registered());
}

void UIPanel_ItemBench::Redraw() {
  const SlotPointer slot = Registered();
  if (!slot) ClearBench();
  // The cell still holds its old copy here, so the anvil restarts when a filled bench becomes
  // empty and not on each drawing of an empty one. After Mirror this test would find nothing.
  if (!slot && RowIn(_slot_registed->pSlot())) _anvil->Restart();
  Mirror(*_slot_registed, slot);
  MarkInGrid({slot});
  _btnUpgrade->interactable = slot != nullptr;
}

// ---- For several pieces ----

static SlotPointer PieceOf(const LinkedSlot& link) {
  const SlotPointer slot = FindSlot(link._linkedSlotID);
  return RowIn(slot) && slot->Equip() ? slot : nullptr;
}

// Free places are left out, so an index here is not that of a place: with the first and third
// filled, the third piece is at index 1.
std::vector<SlotPointer> UIPanel_LinkBench::Registered() const {
  std::vector<SlotPointer> slots;
  for (const auto& link : _links)
    if (const SlotPointer slot = PieceOf(*link)) slots.push_back(slot);
  return slots;
}

bool UIPanel_LinkBench::Link(const SlotPointer& slot) {
  // Free is judged by the piece and not by the id, so a link whose piece is gone is used again.
  const auto free = std::ranges::find_if(_links, [](const auto& link) { return !PieceOf(*link); });
  if (free == _links.end()) return false;
  (*free)->_linkedSlotID = slot->_id;
  PlayEquipSound(slot);
  return true;
}

void UIPanel_LinkBench::Regist(const SlotPointer& slot) {
  // The kind is checked first, since the later checks take it for granted that the slot holds an
  // item.
  if (!slot->Equip() || !slot->As<Slot_Inven>()) return Tell(WrongItemText());
  if (std::ranges::count(_links, slot->_id, &LinkedSlot::_linkedSlotID)) return Tell(1151 /* That's already in */);
  if (const int32_t refusal = RefusalOf(*RowIn(slot))) return Tell(refusal);
  if (!Link(slot)) return Tell(1152 /* There's no room for more */);
  Refresh();
}

void UIPanel_LinkBench::Unregist(const SlotPointer& slot) {
  // The slot may be the bench's own cell, which is the link itself, or the piece's slot in the
  // bags; either takes the piece off.
  for (const auto& link : _links)
    if (link == slot || PieceOf(*link) == slot) link->Empty();
  Refresh();
}

void UIPanel_LinkBench::ClearBench() {
  for (const auto& link : _links) link->Empty();
}

void UIPanel_LinkBench::Redraw() {
  // MakeViews cuts the links to the number of cells, so one index fits both lists.
  for (size_t i = 0; i < _links.size(); ++i) Mirror(*_uiSlots_registed[i], PieceOf(*_links[i]));
  MarkInGrid(Registered());
}
