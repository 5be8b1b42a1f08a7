// The warehouse of the inn: one screen to put things in, one to take them out.
#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/screens/UIPanel_WithBags.h"
#include "ui/items/trade/UIItemAmount.h"

using namespace ItemScreens;

namespace {

// Moves a whole stack, or first asks how many if the player wants that.
void MoveByCount(const Slot& slot, const Toggle& ask_count, UIItemAmount& picker, std::function<void(int32_t)> move) {
  // Without this, an empty stack would send a request for 0 pieces.
  if (slot._item_count <= 0) return Tell(1256 /* Nothing is there */);
  // A single piece leaves nothing to choose, so it moves at once even with the toggle on. With the
  // toggle on, a stack of 30 opens the picker with a range of 1 to 30.
  if (!ask_count.IsOn() || slot._item_count == 1) return move(slot._item_count);
  picker.Init(slot);
  // Replaces the action left from the previous stack, so that OK moves the one now shown.
  picker.eventOK = std::move(move);
}

void KeepAskCount(const Toggle& ask_count, bool& option) {
  PlayButtonSound();
  // The exchange stores the new setting and returns the old one, so the options are saved only if
  // the two differ.
  if (std::exchange(option, ask_count.IsOn()) != ask_count.IsOn()) GameOption::Instance().Save();
}

// The back key takes away the question how many before the screen behind it.
void GoBack(UIPanel_Base& screen, UIItemAmount& picker) {
  picker.object().IsActive() ? picker.OnClick_Close() : screen.Hide();
}

void TurnToOtherSide(UIPanel_Base& from, EUIPanelType to) {
  PlayButtonSound();
  from.Hide();
  OpenPanel(to);
}

// The bags, below a place to drop things on and what storing costs.
class UIPanel_Warehouse_Put final : public UIPanel_WithBags {
 public:
  void Show() override {
    UIPanel_WithBags::Show();
    // The picker may still be open from the last visit, and its action would belong to the stack
    // chosen then.
    ShowPart(_item_amount, false);
    _toggle_AskCount->SetOnSilently(GameOption::Instance()._isWareHouse_Put_AskCount);
  }

  Task<bool> HideByBackButton() override {
    GoBack(*this, *_item_amount);
    co_return true;
  }

  void Refresh() override {
    UIPanel_WithBags::Refresh();
    // The counts depend on the warehouse, so they are written again with each inventory change,
    // which reaches this method through the base class's OnEvent.
    UpdateText();
  }

  void OnClick_OpenInnWarehouse() { TurnToOtherSide(*this, EUIPanelType::Panel_Warehouse_Get); }
  void OnBtnAskCount() { KeepAskCount(*_toggle_AskCount, GameOption::Instance()._isWareHouse_Put_AskCount); }

  FIELDS(UIPanel_WithBags, _text_itemcount_innwarehouse, _text_next_price, _text_max_free_count, _warehouse_area,
         _item_amount, _toggle_AskCount)

 private:
  void MakeSlots() override {
    // A drop counts only while the warehouse area has the focus; let go elsewhere, the item stays
    // in the bag. A drop and the button both end in Put, so both follow the toggle.
    const auto on_drop = Bind(this, [this](UIItemSlot& cell) {
      if (RowIn(cell.pSlot()) && _warehouse_area->pIsFocus()) Put(cell.pSlot());
    });
    _inventory_slots->Init(CellRole(SlotType::Warehouse_Inventory, _warehouse_area), {}, {}, on_drop);
  }

  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override {
    button == EItemButtonType::PutWarehouse ? Put(slot) : UIPanel_WithBags::OnItemBtn(button, slot);
  }

  void Put(const SlotPointer& slot) {
    // The slot is captured by value, so the shared pointer keeps it alive while the picker waits
    // for an answer.
    MoveByCount(*slot, *_toggle_AskCount, *_item_amount,
                [slot](int32_t count) { Inventory::Instance().RequestPacket_PutWarehouse(slot, count); });
  }

  void UpdateText() {
    constexpr int32_t kFreeForEachHero = 24;
    // The free places grow with the account's number of heroes: 3 heroes have 24 * 3 = 72.
    const int32_t heroes = TheAccount().player_slot, free = kFreeForEachHero * heroes;
    const auto stored = static_cast<int32_t>(Inventory::Instance().pWarehouseSlots().size());
    _text_max_free_count->SetText(TableManager::GetString(1257 /* {0} */, free));
    _text_next_price->SetText(engine::Format("{0:N0}", WarehouseFee(stored, heroes)));
    Text& count = *_text_itemcount_innwarehouse;
    // Green while free places remain, red beyond them, and the default colour when they are
    // exactly used up. With 72 free, 71 is green, 72 plain and 73 red.
    count.color = stored < free ? Color{0, 1, 0} : stored > free ? Color{1, 0, 0} : Color{};
    const std::string text = TableManager::GetString(1257 /* {0} */, stored);
    // Compared before the new text is set, so the number bounces only when it changes and not at
    // every refresh.
    if (text != count.GetText()) engine::ScaleTo(count.object(), 1, 1).From(2).With(Ease::OutBounce).RealTime();
    count.SetText(text);
  }

  Ref<Text> _text_itemcount_innwarehouse, _text_next_price, _text_max_free_count;
  Ref<UIDragArea> _warehouse_area;
  Ref<UIItemAmount> _item_amount;
  Ref<Toggle> _toggle_AskCount;
};

// All that is stored, sorted by item, in a list of any length. Many stacks can be ticked and taken out in one go.
class UIWarehouseSlots final : public Component {
 public:
  ItemButtonHandler pOnItemBtn;

  // Shows the warehouse as it is now, with nothing ticked.
  void Init() {
    // The list works on its own sorted copy, so the inventory's order stays untouched. Stacks of
    // the same item keep their order among themselves.
    _items = Inventory::Instance().pWarehouseSlots();
    std::ranges::stable_sort(_items, {}, &Slot::ItemKey);
    _batch_select_wrapper->SetTask(1265 /* Take out */);
    // Init runs again at each inventory change, but the list view is set up only once.
    if (!_listView->IsInitialized()) _listView->Init(0, Bind(this, &UIWarehouseSlots::OnGetItemByIndex));
    SetSelecting(false);
  }

  void SetSelecting(bool is_selecting) {
    _batch_select_wrapper->SetSelecting(is_selecting);
    // The ticks are cleared before the list is counted anew, because rows read them when they are
    // filled.
    _selectedBatchSlots.clear();
    // Rounds up to whole rows: 13 stacks give (13 + 5) / 6 = 3 rows, and an empty warehouse gives
    // 0.
    _listView->SetCount(static_cast<int32_t>((_items.size() + kInRow - 1) / kInRow), false);
  }

  void OnClick_BeginBatchSelect() {
    PlayButtonSound();
    Tell(1266 /* Choose what to take out */);
    SetSelecting(true);
  }

  void OnClick_CancelBatchSelect() {
    PlayButtonSound();
    SetSelecting(false);
  }

  void OnClick_TaskBatchSelect() {
    // Copied first, since cancelling the selection on the next line clears the list.
    const std::vector<int32_t> ids = _selectedBatchSlots;
    OnClick_CancelBatchSelect();
    if (ids.empty()) return Tell(1113 /* Nothing is selected */);
    StartRoutine(CoBatchGetInWarehouse(ids));
  }

  FIELDS(Component, _listView, _batch_select_wrapper)

 private:
  // Must match the number of cells in the row layout. With more cells, stacks would show up twice;
  // with fewer, some would never appear.
  static constexpr size_t kInRow = 6;

  SceneObject* OnGetItemByIndex(ListView& list, int32_t index) {
    SceneObject* row = list.NewRow();
    // Row 2 starts at place 12. With 13 stacks its first cell takes the last one, and its other
    // cells get null and are switched off.
    size_t place = static_cast<size_t>(index) * kInRow;
    for (UIItemSlot* cell : row->GetComponentsInChildren<UIItemSlot>(true)) {
      const SlotPointer slot = place < _items.size() ? _items[place++] : nullptr;
      cell->object().SetActive(slot != nullptr);
      cell->Init(slot, {.type = SlotType::Warehouse, .onItemBtn = pOnItemBtn});
      // Ticks are restored from the ids, so a stack that is scrolled away and back keeps its tick.
      cell->SetSelected(slot && std::ranges::count(_selectedBatchSlots, slot->_id));
      cell->pOnBatchSelected(Bind(this, &UIWarehouseSlots::OnItemBatchSelected));
    }
    return row;
  }

  void OnItemBatchSelected(UIItemSlot& cell) {
    // Removed first and added again only if ticked, so an id never stands in the list twice.
    std::erase(_selectedBatchSlots, cell.pSlot()->_id);
    if (cell.IsSelected()) _selectedBatchSlots.push_back(cell.pSlot()->_id);
  }

  // The ids are taken by value so that the coroutine owns them across its waits; a reference could
  // outlive the caller's list.
  Task<> CoBatchGetInWarehouse(std::vector<int32_t> ids) {
    Inventory& inventory = Inventory::Instance();
    for (const int32_t id : ids) {
      // Looked up anew for each id, since earlier requests may have changed the warehouse. A stack
      // that has gone is passed over.
      const auto found = std::ranges::find(inventory.pWarehouseSlots(), id, &Slot::_id);
      if (found == inventory.pWarehouseSlots().end()) continue;
      // Holds the slot itself, because the iterator may no longer be valid after the waits below.
      const SlotPointer slot = *found;
      const bool may_go = co_await CoPassCurse({}, slot->_itemInfo);
      // A refusal skips this stack alone, and the loop goes on with the next.
      if (may_go) co_await inventory.RequestPacket_GetWarehouse(slot, slot->_item_count);
    }
  }

  Ref<ListView> _listView;
  Ref<BatchBar> _batch_select_wrapper;
  Inventory::Slots<Slot_Warehouse> _items;
  std::vector<int32_t> _selectedBatchSlots;  // by their ids
};

// The screen around that list.
class UIPanel_Warehouse_Get final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override {
    UIPanel_Base::Show();
    ShowPart(_item_amount, false);
    _toggle_AskCount->SetOnSilently(GameOption::Instance()._isWareHouse_Get_AskCount);
    // Set before Init, because the rows hand this handler to their cells as they are filled.
    _warehouse_slots->pOnItemBtn = Bind(this, &UIPanel_Warehouse_Get::OnItemBtn);
    _warehouse_slots->Init();
    ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
  }

  void Hide() override {
    ObserverSystem::Handler::RemoveListner(this);
    // The mode lives in the shared inventory and would otherwise outlast this screen.
    Inventory::Instance().BatchSelectionMode = false;
    UIPanel_Base::Hide();
  }

  Task<bool> HideByBackButton() override {
    GoBack(*this, *_item_amount);
    co_return true;
  }

  // Rebuilding the list also drops the ticks and ends the selection, so a change that arrives
  // while the player is choosing starts the choice over.
  void OnEvent(const ObserverSystem::Msg::Base&) override { _warehouse_slots->Init(); }
  void OnClick_PutInnwarehouse() { TurnToOtherSide(*this, EUIPanelType::Panel_Warehouse_Put); }
  void OnBtnAskCount() { KeepAskCount(*_toggle_AskCount, GameOption::Instance()._isWareHouse_Get_AskCount); }
  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _warehouse_slots, _item_amount, _toggle_AskCount)

 private:
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
    if (button != EItemButtonType::GetWarehouse) return;
    MoveByCount(*slot, *_toggle_AskCount, *_item_amount,
                [slot](int32_t count) { Inventory::Instance().RequestPacket_GetWarehouse(slot, count); });
  }

  Ref<UIWarehouseSlots> _warehouse_slots;
  Ref<UIItemAmount> _item_amount;
  Ref<Toggle> _toggle_AskCount;
};

}  // namespace

REGISTER_COMPONENT(UIPanel_Warehouse_Put);
OPERATIONS(UIPanel_Warehouse_Put, OnClick_OpenInnWarehouse, OnBtnAskCount);
REGISTER_COMPONENT(UIWarehouseSlots);
OPERATIONS(UIWarehouseSlots, OnClick_BeginBatchSelect, OnClick_CancelBatchSelect, OnClick_TaskBatchSelect);
REGISTER_COMPONENT(UIPanel_Warehouse_Get);
OPERATIONS(UIPanel_Warehouse_Get, OnClick_PutInnwarehouse, OnBtnAskCount, OnBtnClose);
