/*
 * Shows the yield of a disassembly page by page and moves it into the bags through server
 * requests. Init stores the closing callback, activates the panel and then sets up both grids.
 * Single takes and the take-all button both run through CoTake, which sends one request at a time.
 * Bag events redraw both grids, and CloseIfEmpty hides the panel and runs the callback once
 * nothing waits.
 */
#include "ui/crafting/transform/UIDisassembleResult.h"

#include "game/commands/items/CraftingCommands.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

REGISTER_COMPONENT(UIDisassembleResultSlots);
OPERATIONS(UIDisassembleResultSlots, OnBtnPageLeft, OnBtnPageRight);
REGISTER_COMPONENT(UIDisassembleResult);
OPERATIONS(UIDisassembleResult, OnBtnAllTake, OnBtnAllDiscard);

void UIDisassembleResultSlots::Init(const UIItemSlot::Role& role) {
  for (const auto& cell : _uiSlots) cell->Init(nullptr, role);
  _currentPage = 0;
  Refresh();
}

// Redraws the current page and pulls its number back into range when the list has shrunk. With
// twelve cells, 13 entries give (13 - 1) / 12 = 1 as the last page, shown as "1 / 2". An empty
// list gives -1 / 12, which signed division rounds to 0, so one blank page remains.
void UIDisassembleResultSlots::Refresh() {
  const auto& entries = Inventory::Instance().pDisassembleResultSlots();
  const auto last_page = static_cast<int32_t>((std::ssize(entries) - 1) / std::ssize(_uiSlots));
  _currentPage = std::clamp(_currentPage, 0, last_page);
  _page->SetText(Format("{0} / {1}", _currentPage + 1, last_page + 1));
  _btnPageLeft->interactable = _currentPage > 0;
  _btnPageRight->interactable = _currentPage < last_page;
  size_t entry = static_cast<size_t>(_currentPage) * _uiSlots.size();
  // Cells past the last entry get null, so nothing from the previous page stays in them.
  for (const auto& cell : _uiSlots) cell->ChangeSlot(entry < entries.size() ? entries[entry++] : nullptr);
}

void UIDisassembleResultSlots::TurnPage(int32_t by) {
  PlayButtonSound();
  // May step out of range; Refresh clamps it.
  _currentPage += by;
  Refresh();
}

// The ids of the entries that have not been taken yet.
static std::vector<int32_t> WaitingEntries() {
  std::vector<int32_t> ids;
  for (const auto& entry : Inventory::Instance().pDisassembleResultSlots())
    if (entry->_itemInfo) ids.push_back(entry->_id);
  return ids;
}

// Slots without item info don't count here, though Refresh still pages over them.
bool UIDisassembleResult::HoldsAnything() { return !WaitingEntries().empty(); }

void UIDisassembleResult::Init(int32_t bagID, std::function<void()> onClosed) {
  _onClosed = std::move(onClosed);
  object().SetActive(true);
  InitSlots();
  _inventory_slots->OnBtnBag(bagID);
}

void UIDisassembleResult::InitSlots() {
  const auto role = [this](SlotType type, Ref<UIDragArea> area) -> UIItemSlot::Role {
    return {.type = type,
            .onItemBtn = Bind(this, &UIDisassembleResult::OnItemBtn),
            .dragIconParent = _dragIconParent,
            .dragArea = area};
  };
  // The bag grid is set up only on the first opening, the result cells on each one, which also
  // returns them to the first page.
  if (!std::exchange(_isMakedSlots, true)) _inventory_slots->Init(role(SlotType::DisassembleResult_Inventory, nullptr));
  _result_slots->Init(role(SlotType::DisassembleResult, _inventory_slots->pInArea()));
}

void UIDisassembleResult::OnEvent(const ObserverSystem::Msg::Base&) {
  _inventory_slots->Refresh();
  _result_slots->Refresh();
}

void UIDisassembleResult::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Discard) Inventory::Instance().RequestPacket_DiscardItem(slot);
  if (button == EItemButtonType::Take) engine::Detach(CoTake({slot->_id}));
}

Job<bool> UIDisassembleResult::TakeAll() { return engine::Start(CoTake(WaitingEntries())); }

Task<bool> UIDisassembleResult::CoTake(std::vector<int32_t> entry_ids) {
  // A second take during a running one gets false at once, without a message.
  if (std::exchange(_isTaking, true)) co_return false;
  bool is_taken = true;
  // Stops at the first refusal, so later entries stay waiting. An empty list counts as success and
  // closes the panel.
  for (size_t i = 0; is_taken && i < entry_ids.size(); ++i) {
    const Job<bool> answer;
    WebClientController::TakeDisassembleItem(entry_ids[i], Finisher(answer));
    is_taken = co_await answer;
  }
  _isTaking = false;
  if (!is_taken) Tell(201 /* Your bags are full */);
  CloseIfEmpty();
  co_return is_taken;
}

void UIDisassembleResult::OnBtnAllTake() {
  PlayButtonSound();
  TakeAll();
}

void UIDisassembleResult::OnBtnAllDiscard() {
  PlayButtonSound();
  AskThen(Words(1079 /* Throw all these pieces away? */), Bind(this, [this] {
            WebClientController::ClearDisassembleItem(Bind(this, [this](bool is_cleared) {
              is_cleared ? CloseIfEmpty() : Tell(385 /* That can't be done right now */);
            }));
          }));
}

void UIDisassembleResult::CloseIfEmpty() {
  if (HoldsAnything()) return;
  object().SetActive(false);
  // The callback is emptied before it runs, so it fires once per Init and may itself open the
  // panel again with a new one.
  if (const auto onClosed = std::exchange(_onClosed, nullptr)) onClosed();
}
