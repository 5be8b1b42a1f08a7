// Buying on the market, and keeping the hero's own stall.
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "engine/value/Numbers.h"
#include "game/commands/Command.h"
#include "game/commands/items/MarketCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIItemSlot.h"
#include "ui/shop/market/PriceWindows.h"
#include "ui/shop/market/UIPanel_Market.h"

using namespace ItemScreens;

// Sent after a purchase has gone into the inventory and after a cancelled listing has come back.
static void TellBagsChanged() { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven(true)); }

// ---- Buying ----

void UIPanel_Market::OnBuyItem(Listing listing) {
  // A missing, sold out or unpriced listing is ignored. The listing is remembered before the two
  // routes part, because BuyItem reads it from _buy_item on both.
  if (!listing || listing->item_count < 1 || listing->price < 1) return;
  _buy_item = listing;
  const std::string& name = TableManager::GetItemName(listing->item_id);
  // With a single piece there is no amount to choose, so a yes goes straight to BuyItem(1) and the
  // window isn't opened.
  if (listing->item_count == 1)
    return AskThen(TableManager::GetString(1250 /* Buy {0} for {1} gold? */, name, listing->price),
                   Bind(this, [this] { BuyItem(1); }));
  _buy_window->SetActive(true);
  _text_buy_name->SetText(name);
  _text_buy_desc->SetText(TableManager::GetString(1249 /* {0} pieces at {1} each */, listing->item_count,
                                                  UnitPrice(*listing), listing->price));
  // Buying from the item's page only leads back to this window.
  const auto on_page = [](EItemButtonType button, const SlotPointer& slot) {
    if (button == EItemButtonType::MailToSeller) WriteToSeller(*slot->As<Slot_Market>());
  };
  _buy_slot->Init(MakeListingSlot(*listing), {.type = SlotType::Market_Product, .onItemBtn = on_page});
  // The handler is in place before Begin sets the range, so a change reported by Begin itself
  // would not be lost.
  _buy_amount->changed = [this] { UpdateBuyItem(); };
  _buy_amount->Begin(listing->item_count);
}

void UIPanel_Market::UpdateBuyItem() {
  // The chooser may still report a change after CloseBuyWindow has dropped the listing.
  if (!_buy_item) return;
  // Three pieces at 250 cost 750, so a hero with 700 gold sees the price in red.
  const int64_t cost = _buy_amount->Amount() * UnitPrice(*_buy_item);
  _input_buy_count->SetTextSilently(std::to_string(_buy_amount->Amount()));
  _text_buy_price->SetText(
      TableManager::GetString(TheHero().gold < cost ? 1252 /* in red */ : 1251 /* {0} gold */, cost));
}

void UIPanel_Market::OnClick_IncreaseBuyItemCount() { _buy_amount->OnClick_Step(1); }
void UIPanel_Market::OnClick_DecreaseBuyItemCount() { _buy_amount->OnClick_Step(-1); }
// A field that holds no number counts as 1.
void UIPanel_Market::OnSubmit_BuyItemCount() { _buy_amount->Set(NumberInField(*_input_buy_count).value_or(1)); }

void UIPanel_Market::OnClick_BuyAllItemCount() {
  PlayButtonSound();
  if (!_buy_item) return;
  // The amount is copied into the answer, so a yes buys what the question named even if the
  // chooser has moved since. With 20 pieces at 50 each, the question names 1000 gold.
  const int32_t most = _buy_amount->Most();
  const std::string goods =
      TableManager::GetString(1259 /* {0} x {1} */, TableManager::GetItemName(_buy_item->item_id), most);
  AskThen(TableManager::GetString(1250 /* Buy {0} for {1} gold? */, goods, most * UnitPrice(*_buy_item)),
          Bind(this, [this, most] { BuyItem(most); }));
}

void UIPanel_Market::OnClick_BuytemCount() {
  PlayButtonSound();
  BuyItem(_buy_amount->Amount());
}

void UIPanel_Market::OnClick_CancelBuytem() {
  PlayButtonSound();
  CloseBuyWindow();
}

void UIPanel_Market::CloseBuyWindow() {
  // Without a listing, UpdateBuyItem, the buttons for buying and BuyItem itself do nothing.
  _buy_item = nullptr;
  _buy_window->SetActive(false);
}

void UIPanel_Market::BuyItem(int32_t count) {
  // The amount must lie between 1 and the pieces on offer. This also stops a late yes to a
  // question whose listing has been dropped.
  if (count < 1 || !_buy_item || _buy_item->item_count < count) return;
  constexpr int32_t kGone = -2, kPriceChanged = -3;
  auto show = Bind(this, [this](int32_t result) {
    if (_toggle_buy->IsOn()) ShowRows(false);
    // Both results mean that the listing on screen is out of date, so the market is loaded again.
    if (result == kGone || result == kPriceChanged) ReloadItemsInMarket();
    CloseBuyWindow();
  });
  // What is paid for goes into the bags, also if the market is gone by then.
  const auto answered = [listing = _buy_item, count, show](bool is_answered, int32_t result) mutable {
    // Only the result 1 is a purchase. The goods are then made here from the listing's item and
    // options, in the amount that was asked for.
    if (result == 1) {
      PlayUISound(sound::UI_Store_Done_Buy);
      Inventory::Instance().InsertAllItemToInventory(ItemTool::CreateItem(listing->item_id, listing->item_options),
                                                     count, false);
      TellBagsChanged();
    }
    // Without an answer the panel stays as it is, with the window open and the listing still
    // chosen.
    if (is_answered) show(result);
  };
  // The task holds its own listing and amount, so closing the window while it waits doesn't change
  // what is bought.
  WebClient::Instance().WaitForTaskAllDone(
      [listing = _buy_item, count, answered] { WebClientController::Market_BuyItem(listing, count, answered); });
}

// ---- The stall ----

void UIPanel_Market::OnClick_SellMyItem() {
  PlayButtonSound();
  _register_window->Open();
  _register_window->pOnRegisteredNewItem(Bind(this, [this] { RefreshMyItemsInMarket(); }));
}

void UIPanel_Market::OnCancelSellItem(Listing listing) {
  // The stall is reloaded whatever the answer, but the bags are announced as changed only if the
  // goods came back.
  WebClientController::Market_CancelItem(listing->id, Bind(this, [this](bool is_back) {
                                           RefreshMyItemsInMarket();
                                           if (is_back) TellBagsChanged();
                                         }));
}

void UIPanel_Market::OnChangePrice(Listing listing) {
  ShowPart(_modify_window, true);
  // The listing is moved into the window here and must not be read afterwards.
  _modify_window->Init(std::move(listing));
  _modify_window->eventModify = Bind(this, [this](int32_t) { RefreshMyItemsInMarket(); });
}

void UIPanel_Market::OnDiscard(Listing listing) {
  // The result is ignored: after a failure too, the reload shows what the stall really holds.
  const auto reload = Bind(this, [this](bool) { RefreshMyItemsInMarket(); });
  AskThen(TableManager::GetString(1246 /* Throw {0} x {1} away? */, TableManager::GetItemName(listing->item_id),
                                  listing->item_count),
          [id = listing->id, reload] { WebClientController::Market_DiscardItem(id, reload); });
}

// Both ways of collecting end here. Callers have to rule out amounts below 1 first, as the amount
// is added and announced unchecked.
static void PocketPayment(int64_t gold) {
  WebClientController::ShowChange({.gold = gold});
  TheHero().AddGold(gold);
  UIOneLineNotice::Spawn_CollectingGoldNotice(gold);
}

void UIPanel_Market::OnGetMyPayment(SoldListing sale) {
  PlayUISound(sound::UI_Store_Done_Sell);
  auto show = Bind(this, [this] { ShowRows(true); });
  // The gold is added outside the bound part, which only redraws the rows, so the payment doesn't
  // hang on the panel.
  WebClientController::Market_GetPayments(std::move(sale), [show](int64_t gold) mutable {
    if (gold < 1) return;
    PocketPayment(gold);
    show();
  });
}

void UIPanel_Market::OnClick_GetMyAllPayments() {
  auto reload = Bind(this, [this] { RefreshMyItemsInMarket(); });
  WebClientController::Market_GetAllPayments([reload](std::optional<int64_t> gold) mutable {
    // No value means that the request failed, while a value of 0 means that no sale was waiting to
    // be paid out.
    if (!gold) return Tell(113 /* Something went wrong */);
    if (*gold < 1) return Tell(1245 /* There's nothing to collect */);
    PlayUISound(sound::UI_Store_Done_Sell);
    PocketPayment(*gold);
    reload();
  });
}
