/*
 * Draws one row of the market and passes the taps on it to whoever filled in its event functions.
 * Set stores a listing or a sale and calls Refresh, which hides the buttons and the discount badge
 * and then lets ShowListing or ShowSale switch on what fits. Ownership, as IsOwn finds it, decides
 * which buttons appear and is checked again when one is tapped. The row changes nothing in the
 * market itself: a handler gets the record and does the work. One delayed job swaps an owner's
 * buttons when the first minute of a listing ends.
 */
#include "ui/shop/market/UIMarketItem.h"

#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/Reinforce.h"
#include "engine/value/Numbers.h"
#include "game/items/ItemTool.h"
#include "records/Account.h"
#include "records/Player.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

using engine::Format;
using namespace ItemScreens;

REGISTER_COMPONENT(UIMarketItem);
OPERATIONS(UIMarketItem, OnClick_TryBuy, OnClick_TryCancel, OnClick_Discard, OnClick_ChangePrice, OnClick_GetPayment,
           OnClick_ItemDetail);

// Three days, or 259,200 seconds. Both the remaining time in ShowListing and the choice of buttons
// in ShowOwnersButtons rest on it, so they change together.
static constexpr int32_t kListingSeconds = 3 * 86400;
static constexpr int32_t kTimeIsUp = 539;  // a text

// Listings and sales are separate record types, and this works for both because the fields read
// here have the same names in each.
template <class Record>
static std::shared_ptr<Slot_Market> MakeMarketSlot(const Record& record) {
  const auto slot = std::make_shared<Slot_Market>();
  slot->_id = record.id;
  slot->_itemInfo = ItemTool::CreateItem(record.item_id, record.item_options);
  slot->_item_count = record.item_count;
  slot->_item_price = record.price;
  return slot;
}

std::shared_ptr<Slot_Market> MakeListingSlot(const DBGame_tb_player_auction& listing) {
  const auto slot = MakeMarketSlot(listing);
  // For the hero's own goods the seller stays unset. WriteToSeller takes its recipient from this
  // field, so it needs a slot made from somebody else's listing.
  if (listing.owner_player_id != TheHero().id) slot->_seller = listing.owner_player_name;
  return slot;
}

void WriteToSeller(const Slot_Market& goods) {
  const std::string& name = TableManager::GetItemName(goods.ItemKey());
  UIPanel_PlayerMailbox::WriteTo(goods._seller, TableManager::GetString(1148 /* About your {0} */, name));
}

bool UIMarketItem::IsOwn() const {
  // A listing decides if there is one, otherwise the sale does. A row that holds neither belongs
  // to nobody, so the result is false.
  if (_auction_item) return _auction_item->owner_player_id == TheHero().id;
  return _sold_item && _sold_item->owner_player_id == TheHero().id;
}

// ---- Drawing ----

void UIMarketItem::Set(Listing listing, SoldListing sale) {
  _auction_item = std::move(listing);
  _sold_item = std::move(sale);
  Refresh();
}

void UIMarketItem::Refresh() {
  // A job left from the former listing would otherwise fire later and switch the buttons of the
  // one now shown.
  _withdrawal_ends.Stop();
  for (const auto& button : {_btn_cancel_sell, _btn_discard, _btn_change_price, _btn_buy, _btn_get_payment})
    button->SetActive(false);
  _item_discount->object().Parent()->SetActive(false);
  if (_auction_item) ShowListing(*_auction_item);
  if (_sold_item) ShowSale(*_sold_item);
}

void UIMarketItem::ShowItem(int32_t item_id, const std::shared_ptr<DBGame_tb_item_option>& options) {
  const auto item = ItemTool::CreateItem(item_id, options);
  ItemTool::SetItemIcon(_item_icon_back.get(), _item_icon.get(), item.get());
  ShowRuneMark(_item_rune_icon, item.get());
  _item_name->SetText(TableManager::GetItemName(item_id));
  // Level 0 stands for goods without options and for those that can't be worn, and it hides the
  // badge. The badge shows the step within the grade, not the level itself.
  const int32_t level = options && ItemTool::IsAbleToEquip(item_id) ? options->reinforce_level : 0;
  _item_upgrade->SetText(level > 0 ? std::to_string(GradeOfLevel(level).step) : "");
  _item_upgrade->object().Parent()->SetActive(level > 0);
  _item_upgrade->object().Parent()->GetComponent<Image>()->color = ReinforceBadgeColor(level);
}

void UIMarketItem::ShowListing(const DBGame_tb_player_auction& listing) {
  ShowItem(listing.item_id, listing.item_options);
  _item_count->SetText(listing.item_count < 2 ? "" : std::to_string(listing.item_count));
  _item_price->SetText(Format("{0:N0}", UnitPrice(listing)));
  _item_seller->SetText(listing.owner_player_name);
  // The sum stops at the largest value instead of wrapping to a negative one, which would make the
  // listing look expired.
  const int32_t end = engine::SaturatingAdd(listing.date_start, kListingSeconds);
  _item_enddate->SetText(Utils::GetCurrentTimestamp() < end ? Utils::GetRemainTimeString(listing.date_start, end, "")
                                                            : TableManager::GetString(kTimeIsUp));
  ShowDiscount(listing);
  // The owner gets the buttons of ShowOwnersButtons instead, so nobody is offered his own goods.
  _btn_buy->SetActive(!IsOwn());
  if (IsOwn()) ShowOwnersButtons(listing);
}

void UIMarketItem::ShowDiscount(const DBGame_tb_player_auction& listing) {
  struct Discount {
    double most;  // of the first price
    const char* text;
    Color color;
  };
  // The limits must rise from row to row, because the first that fits is taken. With a first price
  // of 1,000, a price of 700 is above 500 but not above 800, and so gets "20% DC"; 950 falls
  // through to the plain "DC".
  static constexpr Discount kDiscounts[] = {{0.5, "50% DC", {1, 0, 0}},
                                            {0.8, "20% DC", {0, 1, 0}},
                                            {0.9, "10% DC", {0, 1, 1}},
                                            {1, "DC", {0.5f, 0.5f, 0.5f}}};
  // A price that was kept or raised gets no badge, which Refresh has already hidden. Past this
  // line the price is below the first one, so the last row, with its factor of 1, catches whatever
  // the others let through.
  if (listing.price >= listing.price_origin) return;
  for (const auto& [most, text, color] : kDiscounts) {
    if (static_cast<double>(listing.price) > most * static_cast<double>(listing.price_origin)) continue;
    _item_discount->color = color;
    _item_discount->SetText(text);
    return _item_discount->object().Parent()->SetActive(true);
  }
}

// Goods can be taken back in their first minute and after their time; in between only the price can change.
void UIMarketItem::ShowOwnersButtons(const DBGame_tb_player_auction& listing) {
  constexpr int32_t kTimeToRegret = 60;
  // Widened before the subtraction, so that two distant times can't overflow.
  const int64_t age = int64_t{TheAccount().current_time} - listing.timestamp_date_start;
  // Used at once for a listing past its first minute, and later by the job for one that reaches
  // that age on the screen. In the second case the button to take it back is still showing, so it
  // has to be switched off here.
  const auto offer_change = [this] {
    _btn_cancel_sell->SetActive(false);
    _btn_change_price->SetActive(true);
    _btn_discard->SetActive(true);
  };
  // Both ends belong to the middle span: ages from 60 to 259,200 seconds offer the change, while
  // 59 and 259,201 offer the goods back, under different texts.
  if (age >= kTimeToRegret && age <= kListingSeconds) return offer_change();
  const bool is_new = age < kTimeToRegret;
  _btn_cancel_sell->SetActive(true);
  _btn_cancel_sell->GetComponentInChildren<Text>()->SetText(
      TableManager::GetString(is_new ? 578 /* Take back */ : kTimeIsUp));
  // Only a new listing needs the job. At an age of 45 seconds it runs 15 seconds from now; an
  // expired listing keeps its button.
  if (is_new)
    _withdrawal_ends =
        engine().scheduler.CallLater(this, static_cast<double>(kTimeToRegret - age), offer_change, 0, true);
}

// A sale borrows the fields of a listing: the seller's field names the buyer, and the field for
// the end date tells the fee.
void UIMarketItem::ShowSale(const DBGame_tb_player_auction_sold& sale) {
  _btn_get_payment->SetActive(true);
  ShowItem(sale.item_id, sale.item_options);
  _item_price->SetText(Format("{0:N0}", sale.sell_price));
  _item_count->SetText(Format("{0:N0}", sale.item_count));
  _item_seller->SetText(sale.buyer_name);
  // The fee is what the price loses on its way to the seller: 1,000 sold and 950 paid out make 50.
  // Negative amounts count as 0.
  const int64_t fee = std::max<int64_t>(sale.price, 0) - std::max<int64_t>(sale.sell_price, 0);
  _item_enddate->SetText(Format("{1} {0:N0}", fee, TableManager::GetString(1147 /* Fee */)));
}

// ---- Taps ----

void UIMarketItem::PassOn(std::function<void(Listing)> event, bool is_allowed) {
  PlayButtonSound();
  // The event comes by value, so the function being run stays alive even if its handler gives this
  // row new ones. A row that shows a sale has no listing, and the tap then only sounds.
  if (event && _auction_item && is_allowed) event(_auction_item);
}

void UIMarketItem::OnClick_GetPayment() {
  PlayButtonSound();
  if (const auto collect = eventItemGetPayment; collect && _sold_item && IsOwn()) collect(_sold_item);
}

void UIMarketItem::OnClick_ItemDetail() {
  PlayButtonSound();
  // Without a listing the sale is used unchecked, so Set must have given the row one of the two
  // before it can be tapped.
  const auto slot = _auction_item ? MakeListingSlot(*_auction_item) : MakeMarketSlot(*_sold_item);
  if (!RowIn(slot)) return;
  if (_sold_item) slot->_buyer = _sold_item->buyer_name;
  const SlotType kind = _sold_item ? SlotType::Market_Sold
                        : IsOwn()  ? SlotType::Market_MyProduct
                                   : SlotType::Market_Product;
  UIPanel_ItemInformation::Open(nullptr, kind, slot,
                                Bind(this, [this, listing = _auction_item](EItemButtonType button, SlotPointer shown) {
                                  OnItemBtn(listing, button, shown);
                                }));
}

void UIMarketItem::OnItemBtn(Listing listing, EItemButtonType button, const SlotPointer& slot) {
  PlayButtonSound();
  // The listing is the one captured when the page opened; it is null if the page showed a sale.
  if (const auto buy = eventItemBuy; buy && button == EItemButtonType::Buy) buy(std::move(listing));
  if (button == EItemButtonType::MailToSeller) WriteToSeller(*slot->As<Slot_Market>());
}
