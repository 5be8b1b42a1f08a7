// The cash shop, what it presents, the season pass and the market.
#include "records/Shop.h"

#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/shop/ADManagerWrapper.h"
#include "records/Account.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "tools/shot/Sample.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/UIPanel_AskRewardWithAds.h"
#include "ui/shop/UIPanel_CashItemDuration.h"
#include "ui/shop/cells/BlankItems.h"
#include "ui/shop/cells/PackageItems.h"
#include "ui/shop/market/MarketRecords.h"
#include "ui/shop/market/UIPanel_Market.h"
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

// A macro and not a constant, because the compiler joins neighbouring string literals: a sample
// writes its own steps right after it. The closing line break keeps the first of those steps on a
// line of its own.
#define IN_THE_SHOP "do village\ntap Button Shop\npanel Panel_CashShop\n"

static Sample shop("Panel_CashShop", IN_THE_SHOP);
static Sample shop_draws("Panel_CashShop:draws", IN_THE_SHOP "tap Dips\nwait 1");
static Sample shop_gifts("Panel_CashShop:gifts", IN_THE_SHOP "tap _go_bottommenubtn_free\nwait 1");
static Sample shop_store("Panel_CashShop:store", IN_THE_SHOP "tap soul_3\nsee pretend store");
// The film is started through the wrapper itself, so the script stops in the village and does not
// open the shop.
static Sample shop_film("Panel_CashShop:film", "do village", [](UIManager&) { ADManagerWrapper::Show(); });

static Sample shop_banner("Panel_CashShop:banner", IN_THE_SHOP "wait 11");

// The tiles that no section holds.
static Sample spare_tiles("Panel_CashShop:spare-tiles", IN_THE_SHOP, [](UIManager& ui) {
  // The shop panel serves only as a parent here. Its page is switched off, so that the tiles made
  // below stand alone on it.
  SceneObject& shop = Get<UIPanel_Base>(ui, EUIPanelType::Panel_CashShop).object();
  shop.FindDeep("Page")->SetActive(false);
  // Makes a tile from the layout of that name under the shop and sets its anchored position. It
  // returns the tile, so that the caller can go on to fill its component.
  const auto make = [&](const char* layout, Vec2 place) -> SceneObject& {
    SceneObject& tile = *LayoutRef{layout}.Make(&shop);
    RectTransform::Of(tile)->SetAnchoredPosition(place);
    return tile;
  };
  make("Tile_CashItem", {-120, 200});
  // This tile is filled by its own Refresh, while the event tile below is given a row of the
  // package table. The first tile is left as its layout makes it.
  make("Tile_GoldItem", {120, 200}).GetComponent<UIGoldItem>()->Refresh();
  make("Tile_EventItem", {0, -40})
      .GetComponent<UICashShop_EventItem>()
      ->SetItem(*Table_CashShop_Package::GetItem(20602), false);
});

static Sample bought_gold("Panel_CashShopItem_PurchasedResult:gold", IN_THE_SHOP "tap gold_2\nwait 1");
static Sample bought_ticket("Panel_CashShopItem_PurchasedResult:ticket", IN_THE_SHOP "tap ticket_broom\nwait 2.3");
static Sample bought_event("Panel_CashShopItem_PurchasedResult:event",
                           IN_THE_SHOP "tap event_lantern\ntap Pay\nwait 1.5");
static Sample drawn_equipment("Panel_CashShopItem_PurchasedResult:equipment", IN_THE_SHOP "tap equipment_2\nwait 7.5");
static Sample drawn_resources("Panel_CashShopItem_PurchasedResult:resources",
                              IN_THE_SHOP "tap resources_1\nwait 2\ntap Chest2\ntap Chest6");
static Sample bought_list("Panel_CashShopItem_PurchasedResult", IN_THE_SHOP "tap resources_2\ntap Open all");

static Sample drawn_legend("Panel_CashShopItem_PurchasedResult:legend", "do village", [](UIManager& ui) {
  auto& result = Get<UIPanel_CashShopItem_PurchasedResult>(ui, EUIPanelType::Panel_CashShopItem_PurchasedResult);
  const auto legend = std::make_shared<DBGame_tb_data_purchased_item>();
  legend->item_id = 16010;
  // This changes the shared row of the table in memory and not a copy, so whatever reads item
  // 16010 later in the same run finds level 81 too. It has to happen before the result is given
  // its items.
  Table_Item_Base::_list.Find(legend->item_id)->_item_level = 81;  // nothing in the tables is high enough
  legend->item_count = 1;
  result.SetPurchasedItems("equipment_1", {legend});
  result.Show();
  // Runs the engine on from within the callback, 62 steps of 0.1 s or 6.2 s in all, so that the
  // picture is taken well into the presentation and not at its start.
  for (int32_t frames = 0; frames < 62; ++frames) ui.engine().Advance(0.1);
});

static Sample showcase("Panel_PopupProducts", IN_THE_SHOP "tap Showcase");
static Sample season_pass("Panel_Pass", "do village\ntap Btn_Pass\npanel Panel_Pass");
static Sample paid_pass("Panel_Pass:bought",
                        "do village\ntap Btn_Pass\ntap BuyPass\nkeep-tapping _btnConfirm Pay\ntap Pay\ntap OK");

static Sample coupon("Panel_Coupon", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_Coupon); });

static Sample film_question("Panel_AskRewardWithAds", [](UIManager& ui) {
  auto& question = Get<UIPanel_AskRewardWithAds>(ui, EUIPanelType::Panel_AskRewardWithAds);
  // The panel is shown first and given its text afterwards, the other way round from the rental
  // panel below.
  question.Show();
  question.Init("Watch a short film, and the chest opens.\nInside are 6000 gold!", {});
});

static Sample rental("Panel_CashItemDuration", [](UIManager& ui) {
  auto& panel = Get<UIPanel_CashItemDuration>(ui, EUIPanelType::Panel_CashItemDuration);
  panel.Init("Alpaca", 10);
  panel.Show();
});
static Sample rental_choice("Panel_CashItemDuration:choice", [](UIManager& ui) {
  // Builds on the sample above by calling its callback, so a change to the rental panel's item or
  // days shows in both. The window of durations is opened on top of it.
  rental.show(ui);
  Get<UIPanel_CashItemDuration>(ui, EUIPanelType::Panel_CashItemDuration).ShowDurationWindow(true);
});

// Works like the macro of the shop: it ends in a line break, and the steps of each sample are
// joined to it.
#define ON_THE_MARKET "do village\nmarket\npanel Panel_Market\n"

static Sample market("Panel_Market", ON_THE_MARKET);
static Sample market_search("Panel_Market:search", ON_THE_MARKET "tap Search");
static Sample market_offer("Panel_Market:offer",
                           ON_THE_MARKET "tap _toggle_sell\ntap Sell something\ntap Item_1003\ntap _btn_regist");
static Sample market_count("Panel_Market:count",
                           ON_THE_MARKET "tap Search\ntap None\ntap Materials\ntap Apply\ntap _btn_buy");

// ---- The market with the longest names and the largest sums ----

static constexpr char kWidestTrader[] = "WilhelminaWoodWM";

// Makes one piece of goods for the market, offered by the played hero, for whichever kind of
// record is asked for. The common fields are set first; the rest depends on the fields that the
// record has.
template <class Record>
static std::shared_ptr<Record> DearGoods(int32_t item_id, int32_t count) {
  const auto goods = std::make_shared<Record>();
  goods->owner_player_id = TheHero().id;
  goods->item_id = item_id;
  goods->item_count = count;
  // The product is taken in 64 bits and then capped just under the signed 32-bit limit of
  // 2,147,483,647. One piece costs 9,999,999 and 214 cost 2,139,999,786, but 215 or more all cost
  // 2,147,000,000.
  goods->price = std::min<int64_t>(int64_t{9'999'999} * count, 2'147'000'000);
  goods->date_start = Utils::GetCurrentTimestamp();
  // A record with a buyer_name is a finished sale, any other an offer still open. The branch not
  // chosen is dropped at compile time, which works only inside a template, so neither kind of
  // record needs the other's fields.
  if constexpr (requires { goods->buyer_name; }) {
    goods->buyer_name = kWidestTrader;
    // The seller gets nine tenths. Dividing first keeps the steps small: 2,147,000,000 becomes
    // 214,700,000 and then 1,932,300,000, whereas multiplying first would pass the 32-bit range.
    // The remainder is lost, so 9,999,999 gives 8,999,991.
    goods->sell_price = goods->price / 10 * 9;
    goods->date_sold = goods->date_start;
  } else {
    goods->owner_player_name = kWidestTrader;
    goods->price_origin = goods->price * 2;
    // The start is counted back from the account's current time, not from the clock used for
    // date_start above.
    goods->timestamp_date_start = TheAccount().current_time - 3600;
  }
  return goods;
}

static int32_t ItemOfLongestName() {
  // The length is that of the name as shown, counted in bytes, so a letter outside ASCII counts
  // more than once. Among equals the first row wins, and the table must not be empty, since the
  // result is dereferenced at once.
  const auto length = [](const auto* row) { return TableManager::GetItemName(row->_key).size(); };
  return (*std::ranges::max_element(Table_Item_Base::_list, {}, length))->_key;
}

static UIPanel_Market& ShowDearGoods(UIManager& ui) {
  UsersMarket& goods = *GlobalData::Instance()._userMarket;
  // Two goods go into each of the three lists: a single piece with the longest name at 9,999,999,
  // and a stack of 9999 at the capped price. One tries the width of the name, the other that of
  // the numbers.
  for (const auto& [item_id, count] : {std::pair{ItemOfLongestName(), 1}, {1003, 9999}}) {
    goods.sell_itemlist.push_back(DearGoods<DBGame_tb_player_auction>(item_id, count));
    goods.sold_itemlist.push_back(DearGoods<DBGame_tb_player_auction_sold>(item_id, count));
    goods.logs.push_back(DearGoods<DBGame_tb_player_auction_sold_log>(item_id, count));
  }
  auto& market = Get<UIPanel_Market>(ui, EUIPanelType::Panel_Market);
  // The lists were empty when the panel opened, so its notice is hidden by hand now that there are
  // goods to show.
  market.object().FindDeep("_text_notice")->SetActive(false);
  market.object().GetComponentInChildren<ListView>()->SetCount(5);
  return market;
}

static Sample market_best("Panel_Market:best", ON_THE_MARKET "tap Statistics\nwait 1", [](UIManager& ui) {
  SceneObject& market = Get<UIPanel_Market>(ui, EUIPanelType::Panel_Market).object();
  // The list may hold no row yet, and then the panel is left as it is. Otherwise the first row is
  // overwritten with the widest name and an eleven-digit sum.
  if (auto* first = market.GetComponentInChildren<UIBestMarketPlayer>())
    first->Refresh(1, kWidestTrader, 98'765'432'100);
});
// The script looks for the words of the empty stall, so the page has been drawn before the
// callback adds its goods.
static Sample market_stall("Panel_Market:stall", ON_THE_MARKET "tap _toggle_sell\nsee Nothing lies on your stall",
                           ShowDearGoods);
static Sample market_trades("Panel_Market:trades", ON_THE_MARKET "tap _toggle_records\nwait 1", ShowDearGoods);
// 214 is the largest count whose price stays under the cap, so the panel gets 2,139,999,786, a sum
// with no round zeros at its end.
static Sample market_price("Panel_Market:price", ON_THE_MARKET, [](UIManager& ui) {
  Get<UIPanel_Market>(ui, EUIPanelType::Panel_Market)
      .OnChangePrice(DearGoods<DBGame_tb_player_auction>(ItemOfLongestName(), 214));
});
// With 9999 pieces the price is at the cap of 2,147,000,000, the dearest offer that DearGoods can
// make.
static Sample market_dear("Panel_Market:dear", ON_THE_MARKET, [](UIManager& ui) {
  Get<UIPanel_Market>(ui, EUIPanelType::Panel_Market)
      .OnBuyItem(DearGoods<DBGame_tb_player_auction>(ItemOfLongestName(), 9999));
});
