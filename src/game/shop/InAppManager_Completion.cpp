// What the client mirrors once the server has credited a purchase.
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "engine/device/Attribution.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "engine/value/Numbers.h"
#include "game/commands/Command.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/shop/InAppManager.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/Stage.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

using namespace engine;
using ObserverSystem::Handler;
using ResultPanel = UIPanel_CashShopItem_PurchasedResult;

// Reports the price from the product's table, not the store's local one; a product without a cash
// price is reported with 0.
static void TrackRevenue(const CashShopItem& item) {
  Engine& engine = Engine::Current();
  engine.Get<Attribution>().TrackRevenue(engine.Get<Settings>().Text("attribution_purchase"), item._price_cash, "KRW");
}

static void ReloadLimits() {
  WebClientController::Inapp_Get_Limits([] {
    Handler::Broadcast(ObserverSystem::Msg::OnCashShopUpdate());
    if (UIManager* panels = UIManager::Instance()) panels->ShowWaitGlobal(false);
  });
}

// Negative prices count as 0, so that a bad row cannot hand out money. A price of 500 gold and -1
// soul stones takes 500 gold and leaves the stones alone.
static void TakePrice(const CashShopItem& item) {
  const int32_t soul = std::max(item._price_soul, 0), gold = std::max(item._price_gold, 0);
  WebClientController::ShowChange({.soul = -soul, .gold = -gold});
  if (gold > 0) TheHero().AddGold(-gold);
  if (soul > 0) WebClientController::TakeSoulStones(soul);
}

// Counts by the product's own contents, not by the list the server sent.
static void AddTickets(const CashShopItem& item) {
  for (const auto [item_id, count] : item.Contents()) {
    if (item_id == ItemId::kEntryTicket) Increase(TheHero().stages_extra_enter_ticket->stage_limit_ticket, count);
    if (item_id == ItemId::kMopUpTicket) Increase(TheHero().stages_mopping_ticket->stage_mopping_ticket, count);
  }
}

// Gives null when there is no UI to show it in, so callers must test the result.
static Task<Ref<ResultPanel>> LoadResultPanel(Unowned) {
  if (!UIManager::Instance()) co_return nullptr;
  co_return co_await UIManager::Instance()->GetPanel<ResultPanel>(EUIPanelType::Panel_CashShopItem_PurchasedResult);
}

// Item and list are taken by value because the caller's may be gone once the panel has loaded.
// What stands before that wait does not depend on the panel; price, tickets and top bar follow
// when it is up.
Task<> InAppManager::PurchaseComplete(CashShopItem item, Items items, bool is_free) {
  TrackRevenue(item);
  if (item._price_cash > 0) TheHero().paiduser = true;
  if (item.IsLimited()) ReloadLimits();
  for (const auto [item_id, count] : item.Contents())
    if (const auto* row = Table_Item_Base::GetItem(item_id))
      Inventory::Instance().AlertCollection(item_id, count, row->_item_type);
  // Goods that went to the mail have not changed the bag, so one item outside the mail is what
  // makes a reload worthwhile. An empty list passes all_of and reloads nothing.
  if (!std::ranges::all_of(items, &DBGame_tb_data_purchased_item::mailitem)) {
    WebClientController::Item_GetPlayerInventory({}, false);
    WebClientController::ReloadCollection();
  }
  if (!items.empty()) {
    if (const Ref<ResultPanel> panel = co_await LoadResultPanel({})) {
      panel->SetPurchasedItems(item._product_id, items);
      panel->Show();
    } else {
      WebClientController::ReloadBelongings();  // it is the panel that adds gold and soul stones
    }
  }
  if (!is_free) TakePrice(item);
  AddTickets(item);
  // Comes last, when price and tickets have been booked, and only where the bar is already up, so
  // that a purchase does not open it on a screen without one.
  if (UIManager* panels = UIManager::Instance(); panels && panels->IsShowingPanel(EUIPanelType::Panel_HUDTop))
    panels->ShowPanel(EUIPanelType::Panel_HUDTop);
}

// The hero may have been loaded with these goods or without, so nothing is added here: the server is asked.
Task<> InAppManager::CoShowLeftOver(std::string product_id, Items items) {
  // A product that has since left the tables is not tracked, but its goods are still shown. No
  // price is taken here, as the store was paid long before.
  if (const auto item = GetCashShopItem(product_id)) TrackRevenue(*item);
  ReloadLimits();
  WebClientController::ReloadBelongings();
  WebClientController::ReloadCollection();
  if (const Ref<ResultPanel> panel = co_await LoadResultPanel({})) panel->ShowReceipt(std::move(items));
}

// ---- Free draws ----

// The seconds until a draw is free, which it is below 1; none for a product that never is.
static int32_t* FreeDrawTimer(std::string_view product_id) {
  // Gives a pointer into the hero's own record, so that ReloadFreeCashRemains can write the timer
  // as well as read it.
  DBGame_tb_player_cashitem_free& timers = *TheHero().cashitem_free;
  if (product_id == "equipment_1") return &timers.remainsec_free_equipment_gotcha1;
  if (product_id == "equipment_2") return &timers.remainsec_free_equipment_gotcha2;
  if (product_id == "resources_1") return &timers.remainsec_free_resource_gotcha;
  return nullptr;
}

bool InAppManager::IsFreeDrawDue(std::string_view product_id) {
  const int32_t* seconds = FreeDrawTimer(product_id);
  return seconds && *seconds < 1;
}

// Runs after each successful purchase, so products without a timer and draws not yet due turn back
// here. A timer at -30 is due and becomes 1, the lowest value that is not, which stops the same
// draw from being offered free again before the server answers.
void InAppManager::ReloadFreeCashRemains(const CashShopItem& item) {
  if (!IsFreeDrawDue(item._product_id)) return;
  *FreeDrawTimer(item._product_id) = 1;  // used up, also if no answer comes
  WebClientController::Get_FreeCashItem();
}

// ---- Pets ----

void InAppManager::OnBoughtPetPackage() {
  // The last of three steps, written first because the second needs it: the pets are loaded, one
  // is set, and then this greets it. Without a set pet there is no message and no panel.
  const auto welcome = Bind(this, [this](bool is_set) {
    if (!is_set || TheHero().pet_id == 0) return;
    TellInBox(2018 /* A new friend trots along beside you! */);
    Handler::Broadcast(ObserverSystem::Msg::OnChangedPet());
    StartRoutine(CoShowFirstPet());
  });
  WebClientController::GetPlayerPets(Bind(this, [this, welcome](bool is_loaded) {
    const auto& pets = TheHero().pets;
    // Below needs at least one pet to draw from. The draw is among all the hero's pets, so it need
    // not be one from this package.
    if (is_loaded && !pets.empty())
      WebClientController::SetPlayerPet(pets[engine().random.Below(pets.size())]->pet_id, welcome);
  }));
}

Task<> InAppManager::CoShowFirstPet() {
  constexpr char kIsFirstPet[] = "PET_BUY_FIRST";
  const Ref<UIManager> panels = UIManager::Instance();
  // A missing entry reads as 1, so a device that has never stored it counts as the first time.
  if (!panels || engine().Get<Preferences>().GetInt(kIsFirstPet, 1) != 1) co_return;
  const auto sheet = co_await panels->GetPanel<UIPanel_HeroInformation>(EUIPanelType::Panel_HeroInfo);
  if (!sheet) co_return;
  // The hero's sheet is shown and filled before the pet panel opens on top of it.
  sheet->Show();
  sheet->Init(Player::Instance());
  OpenPanel(EUIPanelType::Panel_PlayerPet);
  // Written only after the panels have opened; if the sheet could not be loaded, the next pet
  // package tries again.
  engine().Get<Preferences>().SetInt(kIsFirstPet, 0);
}
