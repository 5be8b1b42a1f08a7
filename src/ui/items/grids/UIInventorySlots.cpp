/*
 * Shows the bags as pages, adds a page of worn pieces for some screens, and runs one action on
 * many ticked items. The ticks live in the cells; OnClick_TaskBatchSelect gathers them and notes
 * slot ids and item keys. Selling, discarding and storing then go through CoBatch, which finds
 * each slot again and waits for one step to end before the next. Taking apart lays the cells on
 * the workbench at once instead. The type in `_role` decides which of these a screen has, so Init
 * comes first.
 */
#include "ui/items/grids/UIInventorySlots.h"

#include "data/lookups/Items.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIItemListBox.h"
#include "ui/shop/UIPanel_CashShop.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIInventorySlots);
OPERATIONS(UIInventorySlots, OnBtnEquip, OnBtnAddBag, OnClick_BeginBatchSelect, OnClick_CancelBatchSelect,
           OnClick_TaskBatchSelect);

namespace {

constexpr size_t kMostToTakeApart = 5;

// The text of the button that acts on the ticked items; 0 where there is no ticking.
int32_t BatchTaskOf(SlotType type) {
  switch (type) {
    case SlotType::Equipment_Inventory: return 1106 /* Discard */;
    case SlotType::Store_Inventory: return 1105 /* Sell */;
    case SlotType::Warehouse_Inventory: return 1108 /* Store */;
    case SlotType::Disassemble_Inventory: return 1107 /* Take apart */;
    default: return 0;
  }
}

// Keeps the player waiting and the bags in their order while a batch runs, however that ends.
class RunningBatch {
 public:
  RunningBatch() { Set(true); }
  // A copy would end the batch early, when its own destructor ran.
  RunningBatch(const RunningBatch&) = delete;
  ~RunningBatch() { Set(false); }

 private:
  void Set(bool is_running) {
    constexpr int32_t kLongestWait = 10;
    UIInventorySlots::batchJob = is_running;
    if (_panels) _panels->ShowWaitGlobal(is_running, is_running ? kLongestWait : 0);
  }
  // Kept as a Ref and tested at each use, because the manager may be gone by the time a batch
  // ends.
  Ref<UIManager> _panels = UIManager::Instance();
};

}  // namespace

bool UIInventorySlots::HasEquipPage() const {
  using enum SlotType;
  static constexpr SlotType kAtTheSmith[] = {Upgrade_Inventory, Reform_Inventory, Fix_Inventory, Engrave_Inventory,
                                             Unseal_Inventory};
  return std::ranges::count(kAtTheSmith, _role.type) > 0;
}

void UIInventorySlots::Init(UIItemSlot::Role role, UIItemSlot::Listener onDragStart, UIItemSlot::Listener onDrag,
                            UIItemSlot::Listener onDragEnd) {
  // Set ahead of the base class's Init, because HasEquipPage reads it in the next lines.
  _role.type = role.type;
  _isSelectedEquipSlots = HasEquipPage();
  ShowPart(_equipBtn, HasEquipPage());
  const int32_t task = BatchTaskOf(role.type);
  ShowPart(_batch_select_wrapper, task != 0);
  if (task) _batch_select_wrapper->SetTask(task);
  OnClick_CancelBatchSelect_NotSound();
  // Comes last, as it moves `role` away.
  UIPagedSlots::Init(std::move(role), std::move(onDragStart), std::move(onDrag), std::move(onDragEnd));
}

std::vector<SlotPointer> UIInventorySlots::SlotsOfPage(int32_t bagID) const {
  return OnPage(Inventory::Instance().pInvenSlots(), bagID);
}

void UIInventorySlots::Refresh() {
  UIPagedSlots::Refresh();
  std::vector<SlotPointer> worn;
  // Where there is no page of worn pieces the list stays empty, and FillPage is called with
  // nothing.
  for (const auto& slot : Inventory::Instance().pEquipSlots())
    if (HasEquipPage() && slot->Type() != EItemType::Pants) worn.push_back(slot);
  FillPage(*_equipSlotsParent, worn);
  _equipSlotsParent->SetActive(_isSelectedEquipSlots);
  _equipBtn->SetOn(_isSelectedEquipSlots);
  ShowPart(_addBagBtn, std::ssize(Inventory::Instance().pInvenBagIDs()) < kMostBags);
  // The mode is a single flag of the inventory, which another BatchBar may have cleared. It is set
  // again while the buttons here still show selecting, and never cleared from here.
  if (_batch_select_wrapper->IsSelecting()) Inventory::Instance().BatchSelectionMode = true;
}

// Taps on one bag at 10.0 and 10.2 seconds make a pair. The bag is then forgotten, so a third tap
// at 10.3 starts a new pair instead of counting as another second tap.
bool UIInventorySlots::IsSecondTap(int32_t bagID) {
  constexpr double kDoubleTap = 0.3;
  const double now = engine().clock.real_time;
  const bool is_second = _first_select_bag == bagID && now - _last_bag_touch_time < kDoubleTap;
  _first_select_bag = is_second ? kNoBag : bagID;
  _last_bag_touch_time = now;
  return is_second;
}

void UIInventorySlots::OnBtnBag(int32_t bagID) {
  if (!HasPage(bagID)) return;
  // The first tap goes on to open the page; the second flips each filled cell on it, so with 3 of
  // 10 ticked the other 7 are ticked afterwards. Cells that refuse do so without a message. Taps
  // made while not selecting are not timed.
  if (Inventory::Instance().BatchSelectionMode && IsSecondTap(bagID)) {
    for (UIItemSlot* cell : _slotsParents[bagID]->GetComponentsInChildren<UIItemSlot>())
      if (RowIn(cell->pSlot())) cell->SetBatchSelect(!cell->IsSelected(), true, false);
    return;
  }
  _isSelectedEquipSlots = false;
  UIPagedSlots::OnBtnBag(bagID);
}

void UIInventorySlots::OnBtnEquip() {
  // Draws anew only if the page was not open already.
  if (!std::exchange(_isSelectedEquipSlots, true)) Refresh();
}

void UIInventorySlots::OnBtnAddBag() {
  UsePanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](auto& shop) {
    shop.Show();
    shop.GoToBag();
  });
}

// ---- Many at once ----

void UIInventorySlots::SelectedSlot(int32_t slotId, bool selected) {
  // The id may have no cell here; then nothing happens.
  if (UIItemSlot* cell = GetItemSlotById(slotId)) cell->SetSelected(selected);
}

void UIInventorySlots::AllUnselectedSlots() {
  for (UIItemSlot* cell : MadeCells()) cell->SetSelected(false);
}

std::vector<UIItemSlot*> UIInventorySlots::TickedCells() const {
  std::vector<UIItemSlot*> cells = MadeCells();
  std::erase_if(cells, [](const UIItemSlot* cell) { return !cell->IsSelected(); });
  return cells;
}

void UIInventorySlots::OnClick_BeginBatchSelect() {
  PlayButtonSound();
  StartToSelecting();
}

void UIInventorySlots::StartToSelecting() {
  OnClick_CancelBatchSelect_NotSound();
  _batch_select_wrapper->SetSelecting(true);
  Tell(1985 /* Tap each item to choose it */);
  if (_role.type == SlotType::Warehouse_Inventory) Tell(1111 /* Choose what to store */);
  // Has to start after SetSelecting(true), since the routine ends as soon as it finds the bar not
  // selecting.
  if (_role.type == SlotType::Disassemble_Inventory) StartRoutine(CoCheckBatchSelect());
}

void UIInventorySlots::OnClick_CancelBatchSelect(bool isSound) {
  if (isSound) PlayButtonSound();
  // Otherwise a tap from this selection could pair with the first tap of the next one.
  _first_select_bag = kNoBag;
  _batch_select_wrapper->SetSelecting(false);
  for (UIItemSlot* cell : MadeCells()) cell->SetBatchSelect(false, true, true);
}

// Goes ahead by itself once the workbench would be full.
Task<> UIInventorySlots::CoCheckBatchSelect() {
  while (_batch_select_wrapper->IsSelecting()) {
    // More than five can be ticked within one frame by a double tap on a bag, hence no test for
    // equality. The task ends the selecting, which also ends this loop.
    if (TickedCells().size() >= kMostToTakeApart) OnClick_TaskBatchSelect();
    co_await engine::NextFrame();
  }
}

void UIInventorySlots::OnClick_TaskBatchSelect() {
  // Gathered before the cancelling below, which goes over the same cells to untick them.
  const std::vector<UIItemSlot*> cells = TickedCells();
  OnClick_CancelBatchSelect();
  if (cells.empty()) return Tell(1113 /* Nothing is selected */);

  Batch batch;
  std::vector<SlotPointer> slots;
  for (const UIItemSlot* cell : cells) {
    slots.push_back(cell->pSlot());
    // The question may stay open for a while, so the batch notes what was ticked rather than
    // relying on the slots to stay as they are.
    batch.push_back({cell->pSlot()->_id, cell->pSlot()->ItemKey()});
  }
  // Makes the answer to a question: the task starts only on a yes. The inner function holds its
  // own copy of the batch and the task, as it runs after this method has returned.
  const auto if_confirmed = [&](Task<> (UIInventorySlots::*task)(Batch)) {
    return Bind(this, [this, task, batch](bool confirmed) {
      if (confirmed) StartRoutine((this->*task)(batch));
    });
  };
  constexpr auto kQuestion = EMessageBoxType::ConfirmCancel;
  if (_role.type == SlotType::Equipment_Inventory) {
    UIItemListBox::PopupItemListBox(slots, TableManager::GetString(1114 /* Throw these away? */, batch.size()),
                                    kQuestion, if_confirmed(&UIInventorySlots::CoBatchDiscard));
  } else if (_role.type == SlotType::Store_Inventory) {
    UIManager::PopupMessageBox(TableManager::GetString(1112 /* Sell these? */, batch.size()), kQuestion,
                               if_confirmed(&UIInventorySlots::CoBatchSell));
  } else if (_role.type == SlotType::Warehouse_Inventory) {
    // Storing is the one batch request that starts without a question.
    StartRoutine(CoBatchPutInWarehouse(batch));
  } else {
    // With 12 ticked, the first five go on the workbench and the rest are left alone.
    for (size_t i = 0; i < std::min(cells.size(), kMostToTakeApart); ++i) cells[i]->OnRegister();
  }
}

// Gives none if the slot is gone or now holds an item with another key. The count is not compared,
// so a stack that has grown or shrunk still passes.
SlotPointer UIInventorySlots::Ticked::Find() const {
  const SlotPointer slot = Inventory::Instance().GetInvenSlot(slotId);
  return slot && slot->ItemKey() == itemKey ? slot : nullptr;
}

// Takes the batch by value, so that it lives as long as the coroutine does. `running` likewise
// lasts through all the waits and is released when the coroutine ends or is destroyed.
Task<> UIInventorySlots::CoBatch(Batch batch, BatchStep step) {
  const RunningBatch running;
  for (const Ticked& ticked : batch) {
    // Looked up only when its turn comes, because the steps before it may have changed the bags. A
    // slot that no longer fits is skipped and the batch goes on.
    const SlotPointer slot = ticked.Find();
    if (!slot) continue;
    co_await step(engine::Unowned{}, slot);
    co_await engine::NextFrame();
  }
}

static Task<> CoSellStack(engine::Unowned, SlotPointer slot) {
  // Cursed items are passed over without a word; anything else is sold as a whole stack, by its
  // count at this moment.
  if (Inventory::IsCursed(slot->_itemInfo.get())) co_return;
  co_await Inventory::Instance().RequestPacket_SellMyInventory(slot, slot->_item_count);
}

static Task<> CoDiscardStack(engine::Unowned, SlotPointer slot) {
  // Waits for the answer about a curse. A no keeps this stack only, and the batch goes on with the
  // next.
  const bool may_go = co_await CoPassCurse({}, slot->_itemInfo);
  if (may_go) co_await Inventory::Instance().RequestPacket_DiscardItem(slot);
}

static Task<> CoStoreStack(engine::Unowned, SlotPointer slot) {
  co_await Inventory::Instance().RequestPacket_PutWarehouse(slot, slot->_item_count, false);
}

// These three give CoBatch its step and share one signature, which lets `if_confirmed` take them
// as pointers to members.
Task<> UIInventorySlots::CoBatchSell(Batch batch) { return CoBatch(std::move(batch), CoSellStack); }
Task<> UIInventorySlots::CoBatchDiscard(Batch batch) { return CoBatch(std::move(batch), CoDiscardStack); }
Task<> UIInventorySlots::CoBatchPutInWarehouse(Batch batch) { return CoBatch(std::move(batch), CoStoreStack); }
