/*
 * Keeps a card in step with one piece of equipment and leads it through the work on it. Open fixes
 * the slot by its two ids, and Refresh looks that slot up again each time and redraws the card,
 * with derived cards filling in the parts that differ. CoWork joins the server's answer with the
 * progress bar and refreshes at the end, so the card shows the piece as the work has left it.
 */
#include "ui/crafting/smithy/PieceCard.h"

#include "data/lookups/Reinforce.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/framework/Screens.h"
#include "ui/items/information/ItemLines.h"

using namespace Crafting;

void PieceCard::Open(int32_t inven_id, int32_t equip_id) {
  const SlotPointer slot = FindSlot(inven_id, equip_id);
  // Leaves the card untouched if the slot is empty or holds no equipment, before the ids are
  // changed.
  if (!RowIn(slot) || !slot->Equip()) return;
  _inven_id = inven_id;
  _equip_id = equip_id;
  _isWorking = false;
  for (const auto& popup : _popup->Children()) popup->SetActive(false);
  object().SetActive(true);
  Refresh();
}

void PieceCard::Refresh() {
  // If the slot is no longer found, the last one is kept, and the card goes on showing that.
  if (const SlotPointer slot = FindSlot(_inven_id, _equip_id)) _slot = slot;
  if (!RowIn(_slot) || !_slot->Equip()) return;
  _equipInfo = _slot->Equip();
  // Needs _equipInfo as just set. It runs before anything is drawn, so a card with no work to do
  // closes without a redraw.
  if (!Prepare()) return object().SetActive(false);
  ClearItemContents();
  UpdateHead(*_equipInfo, VestedText());
  ShowSealed(*_rawimage_item_icon, _equipInfo.get());
  UpdateItemProperty();
  UpdateNeedAvailable(*_equipInfo->_baseInfo);
  UpdateMainStat();
  UpdateOptions();
  UpdateLegendOption(AfterWork(), _equipInfo->_is_sealed);
  UpdateLegendSet(*_equipInfo);
  UpdateDescription(_equipInfo->Key());
  UpdatePrice(SellPrice());
  UpdateNeedItem();
  FitContents();
}

int32_t PieceCard::VestedText() const {
  if (!ItemTool::IsAbleToEquip(*_equipInfo->_baseInfo)) return 260022 /* Not bound */;
  return _slot->_vested ? 1080 /* Bound to you */ : 1081 /* Binds when worn */;
}

// A store that has the item in stock names its own price.
int32_t PieceCard::SellPrice() const {
  const auto& products = Inventory::Instance().pStoreSlots();
  const auto product = std::ranges::find(products, _equipInfo->Key(), &Slot::ItemKey);
  // The store's price counts only for a piece in the bags; one in another kind of slot takes the
  // price of its base row.
  const bool is_in_store = _slot->As<Slot_Inven>() && product != products.end();
  return is_in_store ? (*product)->_item_sell_price_for_gold : _equipInfo->_baseInfo->_sell_price;
}

void PieceCard::ShowBadge(std::string text, int32_t level) {
  ShowPart(_img_upgrade, !text.empty());
  _img_upgrade->color = ReinforceBadgeColor(level);
  _upgradeNum->SetText(std::move(text));
}

void PieceCard::ShowReinforceBadge() {
  const int32_t level = _equipInfo->_reinforce;
  ShowBadge(level >= 1 ? std::to_string(GradeOfLevel(level).step) : "", level);
}

void PieceCard::AddRunes(const EquipInfo& equip) {
  if (!equip.IsRuned()) return;
  AddMainOption(ItemLines::RuneSpace(equip));
  for (const RuneOption& rune : equip._rune_options) AddMainOption(ItemLines::Rune(rune));
}

void PieceCard::HideByBackButton() {
  if (_isWorking) return Tell(BusyText());
  // An open result is closed before the card, so one press never closes both.
  if (auto* result = _popup->GetComponentInChildren<ResultPopup>()) return result->OnBtnClose(false);
  OnBtnClose(false);
}

Task<int32_t> PieceCard::CoWork(Job<int32_t> answer) {
  const Job<> bar;
  _isWorking = true;
  _popupProgress->Show(*_equipInfo->_baseInfo, WorkSound(_equipInfo->Key()), Finisher(bar));
  _popupProgress->DoProgress();
  const int32_t result = co_await answer;
  // A result of 0 or more waits for the bar, even when the answer came early; a negative one skips
  // it and the popup closes at once.
  if (result >= 0) co_await bar;
  _isWorking = false;
  _popupProgress->Hide();
  if (result == Inventory::kNotAnswered) Tell(232 /* The smith's fire went out */);
  // The busy mark and the bar are cleared first; then the card is redrawn, and only after that
  // does the caller get the result.
  Refresh();
  co_return result;
}
