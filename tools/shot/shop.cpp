// The cash shop, what it presents, the season pass and the market.
#include "records/Shop.h"

#include "game/shop/ADManagerWrapper.h"
#include "tables/Item.h"
#include "tools/shot/Sample.h"
#include "ui/shop/UIPanel_AskRewardWithAds.h"
#include "ui/shop/UIPanel_CashItemDuration.h"
#include "ui/shop/cells/BlankItems.h"
#include "ui/shop/cells/PackageItems.h"
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

#define IN_THE_SHOP "do village\ntap Button Shop\npanel Panel_CashShop\n"

static Sample shop("Panel_CashShop", IN_THE_SHOP);
static Sample shop_draws("Panel_CashShop:draws", IN_THE_SHOP "tap Dips\nwait 1");
static Sample shop_gifts("Panel_CashShop:gifts", IN_THE_SHOP "tap _go_bottommenubtn_free\nwait 1");
static Sample shop_store("Panel_CashShop:store", IN_THE_SHOP "tap soul_3\nsee pretend store");
static Sample shop_film("Panel_CashShop:film", "do village", [](UIManager&) { ADManagerWrapper::Show(); });

static Sample shop_banner("Panel_CashShop:banner", IN_THE_SHOP "wait 11");

// The tiles that no section holds.
static Sample spare_tiles("Panel_CashShop:spare-tiles", IN_THE_SHOP, [](UIManager& ui) {
  SceneObject& shop = Get<UIPanel_Base>(ui, EUIPanelType::Panel_CashShop).object();
  shop.FindDeep("Page")->SetActive(false);
  const auto make = [&](const char* layout, Vec2 place) -> SceneObject& {
    SceneObject& tile = *LayoutRef{layout}.Make(&shop);
    RectTransform::Of(tile)->SetAnchoredPosition(place);
    return tile;
  };
  make("Tile_CashItem", {-120, 200});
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
  Table_Item_Base::_list.Find(legend->item_id)->_item_level = 81;  // nothing in the tables is high enough
  legend->item_count = 1;
  result.SetPurchasedItems("equipment_1", {legend});
  result.Show();
  for (int32_t frames = 0; frames < 62; ++frames) ui.engine().Advance(0.1);
});

static Sample showcase("Panel_PopupProducts", IN_THE_SHOP "tap Showcase");
static Sample season_pass("Panel_Pass", "do village\ntap Btn_Pass\npanel Panel_Pass");
static Sample paid_pass("Panel_Pass:bought",
                        "do village\ntap Btn_Pass\ntap BuyPass\nkeep-tapping _btnConfirm Pay\ntap Pay\ntap OK");

static Sample coupon("Panel_Coupon", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_Coupon); });

static Sample film_question("Panel_AskRewardWithAds", [](UIManager& ui) {
  auto& question = Get<UIPanel_AskRewardWithAds>(ui, EUIPanelType::Panel_AskRewardWithAds);
  question.Show();
  question.Init("Watch a short film, and the chest opens.\nInside are 6000 gold!", {});
});

static Sample rental("Panel_CashItemDuration", [](UIManager& ui) {
  auto& panel = Get<UIPanel_CashItemDuration>(ui, EUIPanelType::Panel_CashItemDuration);
  panel.Init("Alpaca", 10);
  panel.Show();
});
static Sample rental_choice("Panel_CashItemDuration:choice", [](UIManager& ui) {
  rental.show(ui);
  Get<UIPanel_CashItemDuration>(ui, EUIPanelType::Panel_CashItemDuration).ShowDurationWindow(true);
});

#define ON_THE_MARKET "do village\nmarket\npanel Panel_Market\n"

static Sample market("Panel_Market", ON_THE_MARKET);
static Sample market_search("Panel_Market:search", ON_THE_MARKET "tap Search");
static Sample market_best("Panel_Market:best", ON_THE_MARKET "tap Statistics");
static Sample market_offer("Panel_Market:offer",
                           ON_THE_MARKET "tap _toggle_sell\ntap Sell something\ntap Item_1003\ntap _btn_regist");
static Sample market_count("Panel_Market:count",
                           ON_THE_MARKET "tap Search\ntap None\ntap Materials\ntap Apply\ntap _btn_buy");
