/*
 * Runs the market's panel: it opens and closes the windows and fills one list for three tabs. Show
 * resets everything and ends in OnClick_Toggle, which starts the loader of the chosen tab. A
 * loader sends a request, and its callback tidies the shared records behind Market() and calls
 * ShowRows; the list then gets its rows from OnGetItemByIndex. Answers come later, when another
 * tab may be open, so a callback checks the tab before it draws. ShowRows and OnGetItemByIndex
 * must agree on the order of the rows: spacer, entries, then perhaps a row that loads more.
 */
#include "ui/shop/market/UIPanel_Market.h"

#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "game/commands/items/MarketCommands.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/hud/AddFields.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIItemSlot.h"
#include "ui/shop/market/MarketRecords.h"
#include "ui/shop/market/PriceWindows.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIPanel_Market);
OPERATIONS(UIPanel_Market, OnBtnClose, OnClick_ViewMarketStatistics, OnClick_Toggle, OnClick_ViewMore_BuyList,
           OnClick_ViewMore_LogList, OnClick_IncreaseBuyItemCount, OnClick_DecreaseBuyItemCount, OnSubmit_BuyItemCount,
           OnClick_BuyAllItemCount, OnClick_BuytemCount, OnClick_CancelBuytem, OnClick_SellMyItem,
           OnClick_GetMyAllPayments, OnClick_OpenSearchConditionPanel, OnClick_ApplySearchConditionPanel,
           OnClick_CloseSearchConditionPanel, OnClick_SelectAllCategory, OnClick_DeselectAllCategory,
           OnClick_ClearInputField, OnClick_ResetSearch, OnChangeItemLevel, OnChangeItemName);

// The first is a page of goods and also the first load of trades; the second is how many trades
// each tap on the row for more asks for.
static constexpr int32_t kMarketPage = 6, kFurtherTrades = 10;

static UsersMarket& Market() { return *GlobalData::Instance()._userMarket; }

void UIPanel_Market::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ADD_FIELDS(fields, _toggle_buy, _toggle_sell, _list, _text_notice, _text_my_items, _sell_buttons, _register_window,
             _modify_window, _statistics_window);
  ADD_FIELDS(fields, _buy_window, _text_buy_name, _text_buy_desc, _text_buy_price, _buy_slot, _input_buy_count,
             _buy_amount);
  ADD_FIELDS(fields, _search_condition_panel, _search_toggles, _search_orders, _input_min_level, _input_max_level,
             _input_field);
}

// ---- Opening and closing ----

void UIPanel_Market::Show() {
  UIPanel_Base::Show();
  _search_condition_panel->SetActive(false);
  // Only the text goes. The items found by name stay in _search_item_ids, because
  // SaveSearchCondition ends by calling Show and the request that follows still has to name them.
  _input_field->SetText({});
  _input_field->GetComponent<Image>()->effects.blink = 0;
  CloseBuyWindow();
  // Must come before OnClick_Toggle, whose request sends the levels, the order and the categories
  // set here.
  LoadSearchCondition();
  // The panel can be shown many times, but the list is set up once.
  if (!_list->IsInitialized()) _list->Init(0, Bind(this, &UIPanel_Market::OnGetItemByIndex));
  ShowPart(_register_window, false);
  ShowPart(_modify_window, false);
  ShowPart(_statistics_window, false);
  // With nothing in hand the next request starts at entry 0. Otherwise opening the market again
  // would add a page to the old entries.
  ClearMarketInfos();
  OnClick_Toggle();
}

void UIPanel_Market::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  CloseBuyWindow();
  Hide();
}

Task<bool> UIPanel_Market::HideByBackButton() {
  // One press closes one thing, and the order of these tests decides which goes first. Each is
  // closed without the sound of a button.
  if (_register_window->object().IsActive()) {
    _register_window->OnClick_Cancel(false);
  } else if (_modify_window->object().IsActive()) {
    _modify_window->OnClick_Close(false);
  } else if (_search_condition_panel->IsActive()) {
    OnClick_CloseSearchConditionPanel(false);
  } else if (_statistics_window->object().IsActive()) {
    _statistics_window->OnClick_Close(false);
  } else {
    OnBtnClose(false);
  }
  co_return true;
}

void UIPanel_Market::OnClick_ViewMarketStatistics() {
  PlayButtonSound();
  ShowPart(_statistics_window, true);
  _statistics_window->Refresh();
}

// Assigns to the object that GlobalData holds instead of replacing it, so listings, sales and
// trades all go at once.
void UIPanel_Market::ClearMarketInfos() { Market() = {}; }

// ---- The list ----

void UIPanel_Market::OnClick_Toggle(bool is_on) {
  // A tab that is switched off has nothing to load; the one switched on does the work.
  if (!is_on) return;
  const bool is_stall = _toggle_sell->IsOn();
  // The old rows go before the answer comes, since OnGetItemByIndex would already read their
  // indices as entries of the new tab.
  _list->SetCount(0);
  ShowPart(_text_notice, false);
  _sell_buttons->SetActive(is_stall);
  // While the buttons for selling show, the list gives up 130 units of its space to them.
  _list->rect().SetMargin({0, 0, 0, is_stall ? 130.0f : 0});
  // Goods and trades in hand are not cleared here, so coming back to either tab asks for the page
  // after them and shows both together.
  if (_toggle_buy->IsOn()) return RefreshItemsInMarket(kMarketPage, false);
  if (is_stall) return RefreshMyItemsInMarket();
  RefreshRecords(kMarketPage, false);
}

// A spacer comes first, and after listings and trades a row that loads more, while there are more.
void UIPanel_Market::ShowRows(bool from_start, bool scroll_to_end) {
  const UsersMarket& market = Market();
  const bool is_stall = _toggle_sell->IsOn(), is_log = !is_stall && !_toggle_buy->IsOn();
  const size_t entries = is_stall ? market.sell_itemlist.size() + market.sold_itemlist.size()
                         : is_log ? market.logs.size()
                                  : market.buy_itemlist.size();
  // With 12 goods in hand and more to come there are 14 rows: the spacer at 0, the goods at 1 to
  // 12 and the row for more at 13. The stall has no such row, so _has_more, which belongs to the
  // other tabs, is ignored there.
  _list->SetCount(static_cast<int32_t>(entries) + (is_stall || !_has_more ? 1 : 2), from_start);
  if (scroll_to_end) _list->MoveTo(_list->Count() - 1);
  // Gets the number of entries, not of rows, because the spacer alone would keep the notice from
  // appearing.
  SetNoticeText(entries);
}

void UIPanel_Market::SetNoticeText(size_t count) {
  const int32_t text = _toggle_sell->IsOn()  ? 246095 /* Nothing lies on your stall */
                       : _toggle_buy->IsOn() ? 1244   /* No such goods tonight */
                                             : 246096 /* You haven't traded yet */;
  ShowLabel(_text_notice, count == 0 ? TableManager::GetString(text) : "");
}

UIMarketItem& UIPanel_Market::NewListingRow(ListView& list) {
  UIMarketItem& row = *list.NewRow("UIMarketItem")->GetComponent<UIMarketItem>();
  // The handlers are attached each time a row is asked for, so they are in place whatever the row
  // showed before.
  row.eventItemBuy = Bind(this, &UIPanel_Market::OnBuyItem);
  row.eventItemCancelSell = Bind(this, &UIPanel_Market::OnCancelSellItem);
  row.eventItemChangePrice = Bind(this, &UIPanel_Market::OnChangePrice);
  row.eventItemDiscard = Bind(this, &UIPanel_Market::OnDiscard);
  row.eventItemGetPayment = Bind(this, &UIPanel_Market::OnGetMyPayment);
  return row;
}

SceneObject* UIPanel_Market::OnGetItemByIndex(ListView& list, int32_t index) {
  // Index 0 is the spacer, which is why entries are counted from index 1 below. A null result
  // means that there is no such row.
  if (index <= 0) return index == 0 ? list.NewRow("Empty") : nullptr;
  const auto entry = static_cast<size_t>(index - 1);
  const UsersMarket& market = Market();
  const auto listing_row = [&](Listing listing, SoldListing sale) {
    UIMarketItem& row = NewListingRow(list);
    row.Set(std::move(listing), std::move(sale));
    return &row.object();
  };
  if (_toggle_buy->IsOn()) {
    if (entry < market.buy_itemlist.size()) return listing_row(market.buy_itemlist[entry], nullptr);
    return entry == market.buy_itemlist.size() ? list.NewRow("Btn_More_Buy") : nullptr;
  }
  if (_toggle_sell->IsOn()) {
    if (entry < market.sell_itemlist.size()) return listing_row(market.sell_itemlist[entry], nullptr);
    // Sales follow the listings on the stall. With 3 listings and 2 sales, index 5 is entry 4 and
    // so the second sale, while index 6 finds nothing.
    const size_t sale = entry - market.sell_itemlist.size();
    return sale < market.sold_itemlist.size() ? listing_row(nullptr, market.sold_itemlist[sale]) : nullptr;
  }
  // The entry just past the last trade is the row for more, as it is for goods above.
  if (entry >= market.logs.size()) return entry == market.logs.size() ? list.NewRow("Btn_More_Log") : nullptr;
  UIMarketLogs& row = *list.NewRow("UIMarketLogs")->GetComponent<UIMarketLogs>();
  row.item = market.logs[entry];
  row.Refresh();
  return &row.object();
}

// ---- Loading ----

// A page begins where the entries in hand end, so what comes or goes in between brings some of them again.
template <class Record>
static void DropRepeated(std::vector<std::shared_ptr<Record>>& records) {
  std::set<int32_t> known;
  // Inserting fails for an id already seen, so the first copy stays and later ones go: 4, 7, 7, 9
  // becomes 4, 7, 9.
  std::erase_if(records, [&](const auto& record) { return !known.insert(record->id).second; });
}

static void DropStaleListings() {
  // Two days longer than a listing runs, so one that has expired can still be shown for a while.
  // The 64-bit type also keeps the sum below from overflowing.
  constexpr int64_t kStaleSeconds = 5 * 86400;
  const int32_t now = Utils::GetCurrentTimestamp();
  std::erase_if(Market().buy_itemlist,
                [now](const Listing& listing) { return listing->date_start + kStaleSeconds <= now; });
}

void UIPanel_Market::RefreshItemsInMarket(int32_t limit, bool scroll_to_end) {
  // The size the list will have if a whole page comes. With 6 in hand and a limit of 6 that is 12;
  // ending at 10 means that the goods have run out.
  const size_t full = Market().buy_itemlist.size() + static_cast<size_t>(limit);
  const auto loaded = Bind(this, [this, scroll_to_end, full](bool has_come) {
    // Measured before anything is dropped. If one of 12 entries were a repeat, the 11 left would
    // look like a short page and the row for more would vanish.
    const bool has_more = Market().buy_itemlist.size() >= full;
    // Done even if the tab has changed, because what arrived is already in the shared list and
    // would be there on the next visit.
    DropRepeated(Market().buy_itemlist);
    if (!has_come || !_toggle_buy->IsOn()) return;
    _has_more = has_more;
    DropStaleListings();
    ShowRows(true, scroll_to_end);
  });
  // The request reads toggles 0 to 11, so the panel needs at least twelve of them; at() throws if
  // one is lacking.
  const auto on = [this](size_t category) { return _search_toggles.at(category)->IsOn(); };
  WebClientController::Market_GetListAll(static_cast<int32_t>(Market().buy_itemlist.size()), limit,
                                         _search_item_level_min, _search_item_level_max, WantedItems(), on(0), on(1),
                                         on(2), on(3), on(4), on(5), on(6), on(7), on(8), on(9), on(10), on(11),
                                         _search_order_by, loaded);
}

void UIPanel_Market::ReloadItemsInMarket() {
  // Counted before the list is cleared. With 10 in hand this gives 2 pages, or 12 entries; with 12
  // it gives 3 pages, so a full list grows by one page; with none it gives the first page.
  const int32_t pages = static_cast<int32_t>(Market().buy_itemlist.size()) / kMarketPage + 1;
  Market().buy_itemlist.clear();
  RefreshItemsInMarket(pages * kMarketPage, false);
}

bool UIPanel_Market::IsFirstOfFrame(uint64_t& last_frame) const {
  // The exchange stores the present frame and yields the former one. If two calls come in frame
  // 120, the second gets 120 back and is refused. Each kind of request keeps its own number, so
  // they don't block each other.
  return std::exchange(last_frame, engine().clock.frame) != engine().clock.frame;
}

void UIPanel_Market::RefreshMyItemsInMarket(int32_t limit, bool scroll_to_end) {
  if (!IsFirstOfFrame(_frameCount_RefreshMyItemsInMarket)) return;
  const auto sales_loaded = Bind(this, [this, scroll_to_end](bool has_come) {
    if (has_come && _toggle_sell->IsOn()) ShowRows(true, scroll_to_end);
  });
  // Two requests in a row: the sales are asked for once the listings have come, so the rows are
  // drawn with both in hand. If the first fails, the second isn't sent and the list stays as it
  // was. The limit applies to each separately.
  WebClientController::Market_GetMyItemList(
      0, limit, Bind(this, [this, limit, sales_loaded](bool has_come) {
        if (!has_come) return;
        _text_my_items->SetText(engine::Format("{0} <color=#cccc00>{1}</color>",
                                               TableManager::GetString(1771 /* My stall */),
                                               Market().sell_itemlist.size()));
        WebClientController::Market_GetMySoldItemList(0, limit, sales_loaded);
      }));
}

void UIPanel_Market::RefreshRecords(int32_t limit, bool scroll_to_end) {
  // A second request in the same frame would start at the same entry and bring the same trades
  // again.
  if (!IsFirstOfFrame(_frameCount_RefreshRecords)) return;
  const size_t full = Market().logs.size() + static_cast<size_t>(limit);
  const auto loaded = Bind(this, [this, scroll_to_end, full](bool has_come) {
    const bool has_more = Market().logs.size() >= full;
    DropRepeated(Market().logs);
    // The tab for trades is the one that is open when neither of the other two is on.
    if (!has_come || _toggle_buy->IsOn() || _toggle_sell->IsOn()) return;
    _has_more = has_more;
    ShowRows(true, scroll_to_end);
  });
  WebClientController::GetAuctionLogs(static_cast<int32_t>(Market().logs.size()), limit, loaded);
}

void UIPanel_Market::OnClick_ViewMore_BuyList() {
  PlayButtonSound();
  // Scrolls to the end, so that the player sees the row for more again, or the last of the goods.
  RefreshItemsInMarket(kMarketPage, true);
}

void UIPanel_Market::OnClick_ViewMore_LogList() {
  PlayButtonSound();
  RefreshRecords(kFurtherTrades, true);
}
