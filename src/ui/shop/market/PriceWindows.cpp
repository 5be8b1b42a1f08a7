/*
 * Lets the hero set a price for goods on the market, either for a new listing or for one that
 * already stands. Slider, number field and step buttons all lead to SetUnitPrice(), which keeps
 * `_unit_price` within the limits and brings the controls into line. Confirming goes through
 * AskToSell(), which checks the total, names the fee and, once agreed, calls the Sell() of the
 * window in question. That closes the window first and then sends the request. For a new listing,
 * the goods leave the bags only when the server has accepted it.
 */
#include "ui/shop/market/PriceWindows.h"

#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Guild.h"
#include "engine/storage/Preferences.h"
#include "engine/value/Numbers.h"
#include "game/commands/items/MarketCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/hud/AddFields.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"

using engine::Format;
using namespace ItemScreens;

REGISTER_COMPONENT(UIRegisterMyItem);
REGISTER_COMPONENT(UIModifyMyItem);
OPERATIONS(UIMarketPriceWindow, OnChange_Slider, OnChangePriceByInputField, OnClick_IncreasePrice_100,
           OnClick_IncreasePrice_1000, OnClick_DecreasePrice_100, OnClick_DecreasePrice_1000);
OPERATIONS(UIRegisterMyItem, OnClick_Increase, OnClick_Decrease, OnClick_Max, OnClick_OK, OnClick_Cancel);
OPERATIONS(UIModifyMyItem, OnClick_Change, OnClick_Close);

// As a double it makes the division in SetUnitPrice() keep its fraction, which whole numbers would
// cut off.
static constexpr double kPriceRange = UIMarketPriceWindow::_price_max - UIMarketPriceWindow::_price_min;
static constexpr char kLastSliderValue[] = "Market_PriceSliderValue";

std::optional<int32_t> NumberInField(const TextInput& field) {
  std::string digits = field.GetText();
  // Separators are dropped, so "1,250" reads as 1250. Signs and decimal points go as well: "-5"
  // gives 5 and "1.5" gives 15.
  std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
  if (digits.empty()) return std::nullopt;
  // Only digits are left here, so a failed parse means a number too large for 32 bits; it becomes
  // the largest one, which a caller can clamp.
  return engine::ParseInt32(digits).value_or(std::numeric_limits<int32_t>::max());
}

// ---- The price ----

void UIMarketPriceWindow::Describe(int32_t item_id) {
  _text_item_name->SetText(TableManager::GetItemName(item_id));
  _text_item_features->SetText(TableManager::GetItemDesc(item_id));
  _text_price_usual->SetText(TableManager::GetString(246051 /* Most buyers pay up to {0} */, MarketPriceOf(item_id)));
  _text_price_min->SetText(Format("{0:N0}", _price_min));
  _text_price_max->SetText(Format("{0:N0}", _price_max));
}

void UIMarketPriceWindow::SetUnitPrice(int64_t price) {
  // `_unit_price` is the exact value, and the slider only approximates it as a float. Taking 64
  // bits lets callers pass sums beyond the 32-bit range and have them clamped here.
  _unit_price = static_cast<int32_t>(std::clamp<int64_t>(price, _price_min, _price_max));
  // Set silently, or the slider would report a change and OnChange_Slider() would derive the price
  // again from its rounded position.
  _slider_gold->SetValueSilently(static_cast<float>((_unit_price - _price_min) / kPriceRange));
  UpdateSliderPriceText();
}

void UIMarketPriceWindow::UpdateSliderPriceText() {
  _input_price->SetTextSilently(Format("{0:N0}", _unit_price));
  _text_price_total->SetText(Format("{0:N0}", Total()));
}

void UIMarketPriceWindow::OnChange_Slider() {
  // With limits of 1 and 101, the middle of the slider gives 1 + 0.5 * 100 = 51.
  SetUnitPrice(_price_min + engine::ToInt64(engine::RoundToEven(_slider_gold->Part() * kPriceRange)));
}

// An empty field counts as 0, which is then clamped like any other entry.
void UIMarketPriceWindow::OnChangePriceByInputField() { SetUnitPrice(NumberInField(*_input_price).value_or(0)); }

void UIMarketPriceWindow::StepPrice(int32_t step) {
  PlayButtonSound();
  SetUnitPrice(int64_t{_unit_price} + step);
}

static int32_t HagglingLevel() {
  const DBGame_tb_guild_skill* haggling = GuildSkillAtWork(EGuildSkill::Haggling, TheHero());
  // Without the guild skill at work the fee is reckoned at level 0.
  return haggling ? haggling->skill_level : 0;
}

void UIMarketPriceWindow::AskToSell(const std::string& question) {
  PlayButtonSound();
  // The total is compared in 64 bits, before the cast below could cut it.
  if (Total() > std::numeric_limits<int32_t>::max()) return Tell(246094 /* That is more than the market can count */);
  const auto total = static_cast<int32_t>(Total());
  const MarketFee fee = MarketFeeOf(total, HagglingLevel());
  // The question may use {0} for the fee, {1} for its percentage and {2} for what is left: 10,000
  // with a fee of 500 leaves 9,500. The total is captured, so the price agreed to is the one
  // passed on.
  AskThen(Format(question, fee.gold, fee.percent, total - fee.gold), Bind(this, [this, total] { Sell(total); }));
}

// ---- A new listing ----

void UIRegisterMyItem::ListFields(engine::FieldList& fields) {
  // The fields shared by both windows are listed by the base; without this call they would be
  // missing here.
  UIMarketPriceWindow::ListFields(fields);
  ADD_FIELDS(fields, _dragIconParent, _wrapper_sell_item, _drag_info, _market_area, _inven_area, _inventory_slots,
             _registered_slot, _sell_item_count);
}

void UIRegisterMyItem::Open() {
  object().SetActive(true);
  // std::exchange returns the old flag, so the slots are made at the first opening only.
  if (!std::exchange(_isMakedSlots, true)) MakeSlots();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
  Inventory::Instance().CancelRegisterMarketSlot();
}

// Ends the registration made in Open().
void UIRegisterMyItem::OnDisabled() { ObserverSystem::Handler::RemoveListner(this); }

void UIRegisterMyItem::MakeSlots() {
  // One handler serves both the market slot and the bags; OnItemBtn() tells them apart by the type
  // of slot. Each side names the other's area as its drag area.
  const ItemButtonHandler handler = Bind(this, &UIRegisterMyItem::OnItemBtn);
  _registered_slot->Init(Inventory::Instance().pSlot_market(),
                         {.type = SlotType::RegisterItem_Market, .onItemBtn = handler, .dragArea = _inven_area});
  _inventory_slots->Init({.type = SlotType::Market_Inventory,
                          .onItemBtn = handler,
                          .dragIconParent = _dragIconParent,
                          .dragArea = _market_area});
  // The total depends on the count, so a change of count redraws the price texts too.
  _sell_item_count->changed = [this] {
    _text_item_count->SetText(Format("{0:N0} / {1:N0}", Count(), _sell_item_count->Most()));
    UpdateSliderPriceText();
  };
}

void UIRegisterMyItem::Refresh() {
  _inventory_slots->Refresh();
  UpdateRegisterData();
}

void UIRegisterMyItem::UpdateRegisterData() {
  const SlotPointer slot = Inventory::Instance().pSlot_market();
  _wrapper_sell_item->SetActive(RowIn(slot) != nullptr);
  _drag_info->SetActive(!RowIn(slot));
  _registered_slot->Refresh();
  // With nothing laid out, only the hint for dragging is shown and the price controls stay as they
  // are.
  if (!RowIn(slot)) return;
  Describe(slot->ItemKey());
  // The count comes before the price, because OnChange_Slider() prints a total that depends on it.
  _sell_item_count->Begin(slot->_item_count);
  _slider_gold->SetValueSilently(engine().Get<engine::Preferences>().GetFloat(kLastSliderValue));
  // The silent setter above reports nothing, so the price is derived from the restored position by
  // this direct call.
  OnChange_Slider();
}

int32_t UIRegisterMyItem::Count() const { return _sell_item_count->Amount(); }
void UIRegisterMyItem::OnClick_Increase() { _sell_item_count->OnClick_Step(1); }
void UIRegisterMyItem::OnClick_Decrease() { _sell_item_count->OnClick_Step(-1); }

void UIRegisterMyItem::OnClick_Max() {
  PlayButtonSound();
  _sell_item_count->Set(_sell_item_count->Most());
}

void UIRegisterMyItem::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  Inventory& inventory = Inventory::Instance();
  // Clearing applies to the market slot only; the actions below apply to bag slots only.
  if (slot->As<Slot_Market>() && button == EItemButtonType::Clear) inventory.CancelRegisterMarketSlot();
  if (!slot->As<Slot_Inven>()) return;
  if (button == EItemButtonType::Discard) inventory.RequestPacket_DiscardItem(slot);
  if (button != EItemButtonType::Regist) return;
  engine::Preferences& preferences = engine().Get<engine::Preferences>();
  // Stored before the item is laid out, since UpdateRegisterData() reads it back: the next item
  // starts at the slider position of the last one.
  preferences.SetFloat(kLastSliderValue, _slider_gold->Value());
  preferences.Save();
  inventory.RegisterMarketSlot(slot.get());
}

void UIRegisterMyItem::OnClick_OK() {
  // The two texts are joined before AskToSell() fills them in, so the placeholders of both share
  // one set of values.
  AskToSell(TableManager::GetString(1262 /* Fee: {0} */) + TableManager::GetString(2077 /* Put it up for sale? */));
}

static void TakeOutOfBags(int32_t slot_id, int32_t count) {
  const auto slot = Inventory::Instance().GetInvenSlot(slot_id);
  // The subtraction happens inside the condition: 3 out of 10 leaves 7, and a slot that reaches 0
  // is emptied. A slot that is no longer found is skipped.
  if (slot && (slot->_item_count -= count) < 1) slot->Empty();
}

void UIRegisterMyItem::Sell(int32_t total) {
  const SlotPointer slot = Inventory::Instance().pSlot_market();
  // The slot may have been cleared while the question was open.
  if (!RowIn(slot)) return;
  // Copied now, because OnClick_Cancel() gives up the market slot they are read from.
  const int32_t slot_id = slot->_id, item_id = slot->ItemKey(), count = Count();
  OnClick_Cancel(false);
  // The answer works on copies and not on the window, which is already closed by then.
  WebClientController::Market_AddItem(slot_id, item_id, count, total,
                                      [=, listed = _onRegisteredNewItem](bool is_listed) {
                                        if (is_listed) {
                                          // Goods are taken out only after a yes; a refusal leaves
                                          // the bags as they were.
                                          TakeOutOfBags(slot_id, count);
                                          if (listed) listed();
                                          TellInBox(1263 /* Your goods are on the market */);
                                        }
                                        Inventory::Instance().CancelRegisterMarketSlot();
                                      });
}

void UIRegisterMyItem::OnClick_Cancel(bool isSound) {
  if (isSound) PlayButtonSound();
  Inventory::Instance().CancelRegisterMarketSlot();
  object().SetActive(false);
}

// ---- Another price ----

void UIModifyMyItem::ListFields(engine::FieldList& fields) {
  UIMarketPriceWindow::ListFields(fields);
  ADD_FIELDS(fields, _item_slot);
}

void UIModifyMyItem::Init(Listing listing) {
  _auction_item = std::move(listing);
  // Without a listing the texts and the price stay as they were.
  if (!_auction_item) return;
  Describe(_auction_item->item_id);
  _text_item_count->SetText(Format("{0:N0}", Count()));
  // An old price outside the limits starts at the nearest one.
  SetUnitPrice(UnitPrice(*_auction_item));
  _item_slot->Init(MakeListingSlot(*_auction_item), {.type = SlotType::Market_MyProduct});
}

void UIModifyMyItem::OnClick_Change() { AskToSell(TableManager::GetString(1149 /* Change the price? */)); }

void UIModifyMyItem::Sell(int32_t total) {
  // Closing only hides the window, so `_auction_item` can still be read for the request.
  OnClick_Close(false);
  WebClientController::Market_ModifyItemPrice(_auction_item->id, Count(), total,
                                              Bind(this, [this, total](bool is_changed) {
                                                // Refused, too, the stall is looked at anew: it may have been sold out.
                                                if (eventModify) eventModify(total);
                                                Tell(is_changed ? 1150 /* It has been changed */ : 420 /* It hasn't */);
                                              }));
}

void UIModifyMyItem::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
}
