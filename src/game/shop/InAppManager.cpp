/*
 * Takes a purchase from the player's tap to the credited goods. ExcutePurchase asks the server
 * whether it may go on, and Purchase then picks the way: without a cash price the server sells
 * directly, otherwise the purchase is announced, paid in the store and credited by CoCredit. One
 * slot, _eventPurchased, holds the caller of the store purchase under way, and Report empties it.
 * A payment that does not match the request id and product being waited for goes to _left_overs,
 * which is credited one by one while a hero is there.
 */
#include "game/shop/InAppManager.h"

#include "core/Analytics.h"
#include "core/EditorDebug.h"
#include "core/Singleton.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/shop/PurchaseNotes.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using namespace engine;
using enum InAppManager::PurchasedResult;

static void ShowPurchaseWait(bool show) {
  if (UIManager* panels = UIManager::Instance()) panels->ShowWaitGlobal(show);
}

InAppManager& InAppManager::Instance() { return LastingInstance<InAppManager>("_InAppManager"); }

// ---- The store ----

void InAppManager::InitializePurchasing() {
  // This comes before the test below, so that it also happens at a login where the store already
  // runs. With the product cleared, a late payment from the last login matches nothing and becomes
  // a left-over; with the watch stopped, that login's silence cannot be reported against a new
  // purchase.
  _eventPurchased = nullptr;
  _IAP_REQUEST_ITEM.clear();
  _store_watch.Stop();
  if (IsInitialized()) return;

  const std::vector<std::string> catalogue = StoreProducts();
  if (catalogue.empty()) EditorDebug::LogError("인앱상품이 등록되지 않음");  // the store has no products
  const auto started = [this](bool ready) {
    if (!ready) return EditorDebug::LogError("the store could not be started");
    m_StoreController = &engine().Get<Store>();
    EditorDebug::Log("the store has started");
  };
  engine().Get<Store>().Start(catalogue, {Bind(this, started), Bind(this, &InAppManager::OnStorePurchased),
                                          Bind(this, &InAppManager::OnStoreFailed)});
}

const Store::Product* InAppManager::GetProduct(std::string_view product_id) const {
  return m_StoreController ? m_StoreController->Find(product_id) : nullptr;
}

std::string InAppManager::PriceText(std::string_view product_id) const {
  const Store::Product* product = GetProduct(product_id);
  return product ? product->price : std::string();
}

std::optional<CashShopItem> InAppManager::GetCashShopItem(std::string_view product_id) {
  const auto product = FindProduct(product_id);
  if (!product) return std::nullopt;
  // Relies on FindProduct giving a sale row whenever there is no basic one.
  return product->basic ? CashShopItem(*product->basic) : CashShopItem(*product->sale);
}

// ---- Buying ----

static void ExplainFailedPurchase(InAppManager::PurchasedResult result) {
  switch (result) {
    case Wait: return Tell(727 /* One purchase at a time */);
    case NoItem: return Tell(728 /* This isn't for sale here */);
    case NotInitialized: return Tell(729 /* The shop isn't open yet */);
    case NoMoreBuy: return Tell(730 /* You can't buy this again */);
    case WaitForConfirmForSamsung: return TellInBox(2090 /* The store is still thinking */);
    default: return TellInBox(731 /* It didn't go through */);
  }
}

void InAppManager::ExcutePurchase(const CashShopItem& item, bool is_free,
                                  std::function<void(PurchasedResult)> callback) {
  if (!callback) callback = [](PurchasedResult) {};
  Analytics::LogEvent("purchase_start");
  ShowPurchaseWait(true);
  // Runs after the server or the store has answered, so it holds its own copies of the item and
  // the callback. The wait screen goes first, then the outcome is shown or explained, and the
  // caller hears last.
  const Purchased finish = [=, this](PurchasedResult result, const Items& items) {
    ShowPurchaseWait(false);
    if (result == Success) {
      Analytics::LogEvent("purchase_success_" + item._product_id);
      Detach(PurchaseComplete(item, items, is_free));
      ReloadFreeCashRemains(item);
    } else {
      ExplainFailedPurchase(result);
      Analytics::LogEvent("purchase_fail_" + item._product_id);
    }
    callback(result);
  };
  // A refusal does not pass through finish: the wait screen closes and the caller gets Failed,
  // with no message or failure event from here.
  const auto checked = Bind(this, [=, this](bool may_buy) {
    if (may_buy) return Purchase(item._product_id, finish);
    ShowPurchaseWait(false);
    callback(Failed);
  });
  WebClientController::CanBuyCashItem(item._product_id, checked);
}

void InAppManager::Purchase(const std::string& product_id, Purchased callback) {
  // Only a purchase in the store fills this slot, so only that one makes others wait.
  if (_eventPurchased) return callback(Wait, {});
  const auto item = GetCashShopItem(product_id);
  if (!item) return callback(NoItem, {});
  if (item->_price_cash > 0) return Purchase_CashItem(product_id, std::move(callback));
  Purchase_NonCashItem(product_id, std::move(callback));
}

void InAppManager::Purchase_NonCashItem(const std::string& product_id, Purchased callback) {
  const auto answered = Bind(this, [callback](bool is_bought, const Items& items) {
    // Either the answer was lost after the server had sold, or the two disagree on what the player can pay.
    if (!is_bought) WebClientController::ReloadBelongings();
    callback(is_bought ? Success : Failed, items);
  });
  WebClientController::Buy_NonCashItem(product_id, answered);
}

void InAppManager::Purchase_CashItem(const std::string& product_id, Purchased callback) {
  if (!IsInitialized()) return callback(NotInitialized, {});
  const Store::Product* product = GetProduct(product_id);
  if (!product || !product->available) return callback(NoItem, {});
  // Taken after the checks, so that a refused purchase leaves the slot free, and before the
  // request, so that a second purchase meets Wait while the server is still answering.
  _eventPurchased = std::move(callback);
  WebClientController::RequestPurchaseInAppItem(
      product_id, Bind(this, [this, product_id](std::optional<int32_t> id) { OnAnnounced(product_id, id); }));
}

void InAppManager::OnAnnounced(const std::string& product_id, std::optional<int32_t> request_id) {
  // The slot is empty if a new login came before the answer; nothing has been paid yet, so the
  // announcement is simply dropped.
  if (!_eventPurchased) return;
  if (!request_id) {
    Tell(256013 /* Something went wrong */);
    _eventPurchased = nullptr;
    return ShowPurchaseWait(false);
  }
  if (*request_id < 1) return Report(Wait);
  // All this must stand before Buy. OnStorePurchased and OnStoreFailed compare the store's answer
  // with these two fields, and the note lets a payment find its announcement again after the game
  // was closed in between.
  _IAP_REQUEST_ID = *request_id;
  _IAP_REQUEST_ITEM = product_id;
  PurchaseNote::Write(*request_id, product_id);
  _store_watch = StartRoutine(CoWatchStore());
  m_StoreController->Buy(product_id);
}

// Lets the player go on when the store has closed its screen and says nothing.
Task<> InAppManager::CoWatchStore() {
  constexpr double kPatience = 10;
  // Counts unbroken silence only: after 6 quiet seconds, a store that asks again sets the count
  // back to 0, and a full 10 must then pass. A payment that arrives after the report is credited
  // as a left-over, because Report has cleared the product.
  for (double silent = 0; silent < kPatience; co_await NextFrame())
    silent = m_StoreController->IsAsking() ? 0 : silent + engine().clock.real_frame_time;
  Report(WaitForConfirmForSamsung);
}

void InAppManager::Report(PurchasedResult result, const Items& items) {
  _IAP_REQUEST_ITEM.clear();
  // The slot is emptied before the call, so that the callback can begin the next purchase without
  // meeting Wait. With no caller left, nothing happens.
  if (const Purchased callback = std::exchange(_eventPurchased, nullptr)) callback(result, items);
}

void InAppManager::OnStoreFailed(const std::string& product_id, const std::string& reason) {
  EditorDebug::Log("the store did not sell " + product_id + ": " + reason);
  // Once the watch has given up, the product is empty and a late failure ends here.
  if (product_id != _IAP_REQUEST_ITEM) return;
  _store_watch.Stop();
  PurchaseNote::Forget(_IAP_REQUEST_ID, product_id);
  Report(Failed);
}

void InAppManager::OnStorePurchased(const Transaction& transaction) {
  const auto note = PurchaseNote::Claim(transaction);
  // The product alone would not do, since an older payment for the same product may arrive now;
  // the request id tells them apart. _eventPurchased stays set until CoCreditPending reports, so
  // no other store purchase can start during crediting.
  if (note && note->request_id == _IAP_REQUEST_ID && note->product_id == _IAP_REQUEST_ITEM) {
    _store_watch.Stop();
    _IAP_REQUEST_ITEM.clear();
    StartRoutine(CoCreditPending(*note));
  } else {
    _left_overs.push_back(transaction);
    CreditLeftOvers();
  }
}

// ---- Crediting ----

// Asks the server for the goods until it gives them, five times have failed, or the hero is no longer played.
Task<std::optional<InAppManager::Items>> InAppManager::CoCredit(PurchaseNote note) {
  constexpr int32_t kAttempts = 5;
  constexpr double kPause = 5;
  const auto hero = GlobalData::Instance()._selected_player;
  const auto is_played = [&hero] { return hero && hero == GlobalData::Instance()._selected_player; };
  // Five plain failures take at least 25 seconds, as the pause also follows the last one. A
  // forgotten announcement uses up an attempt too, but goes on at once under its new id.
  for (int32_t attempt = 0; attempt < kAttempts && is_played(); ++attempt) {
    Job<std::pair<std::optional<Items>, bool>> reply;
    const auto take = [reply](bool is_credited, const Items& items, bool is_forgotten) mutable {
      reply.Finish(std::pair(is_credited ? std::optional(items) : std::nullopt, is_forgotten));
    };
    WebClientController::CreditInAppPurchase(note.request_id, note.product_id, take);
    const auto [items, is_forgotten] = co_await reply;
    // The player may have changed heroes during the wait. Leaving without Confirm keeps the
    // purchase open in the store, so it will be told again.
    if (!is_played()) break;
    // An empty list still counts as credited; only a missing one is a failure. Confirm must wait
    // for this, because the store stops telling of a confirmed purchase.
    if (items) {
      engine().Get<Store>().Confirm(note.transaction_id);
      co_return items;
    }
    if (!is_forgotten) {
      co_await RealSeconds(kPause);
      continue;
    }
    const Transaction transaction{note.transaction_id, note.product_id};
    const std::optional<PurchaseNote> anew = co_await CoAnnouncePaid(transaction);
    if (!anew) break;
    note = *anew;
  }
  co_return std::nullopt;
}

Task<> InAppManager::CoCreditPending(PurchaseNote note) {
  ShowPurchaseWait(true);
  const std::optional<Items> items = co_await CoCredit(note);
  if (!items) _left_overs.push_back({note.transaction_id, note.product_id});
  // CoCredit works on a copy, so this is still the id the purchase began with, even if it was
  // announced anew. Without the test, an old answer would close the wait screen and empty the slot
  // of the newer purchase.
  if (note.request_id != _IAP_REQUEST_ID) co_return;  // a later login has begun another purchase
  ShowPurchaseWait(false);
  Report(items ? Success : Failed, items.value_or(Items()));
}

void InAppManager::CreditLeftOvers() {
  if (!_is_crediting_left_overs && HeroOrNull()) StartRoutine(CoCreditLeftOvers());
}

Task<> InAppManager::CoCreditLeftOvers() {
  _is_crediting_left_overs = true;
  // An index is used because OnStorePurchased may append to the list during a wait; what it adds
  // is handled in this same run. From A, B, C where B fails, A is erased at 0, B moves i to 1, C
  // is erased at 1, and B stays for the next call. The flag keeps a second run from erasing under
  // this one.
  for (size_t i = 0; i < _left_overs.size();) {
    const std::optional<PurchaseNote> note = co_await CoFindNote(_left_overs[i]);
    std::optional<Items> items;
    if (note && note->IsDueToPlayedHero()) items = co_await CoCredit(*note);
    if (!items) {
      ++i;
      continue;
    }
    _left_overs.erase(_left_overs.begin() + static_cast<ptrdiff_t>(i));
    co_await CoShowLeftOver(note->product_id, *items);
  }
  _is_crediting_left_overs = false;
}

// Takes the transaction by value, since the list it comes from may grow and move during the wait.
Task<std::optional<PurchaseNote>> InAppManager::CoFindNote(Transaction transaction) {
  if (auto note = PurchaseNote::Claim(transaction)) co_return note;
  co_return co_await CoAnnouncePaid(transaction);
}

// What was paid without a note on this device, or with one that the server has forgotten, is announced now, for the hero
// being played.
Task<std::optional<PurchaseNote>> InAppManager::CoAnnouncePaid(Transaction transaction) {
  Job<int32_t> announced;
  const auto take = [announced](std::optional<int32_t> id) mutable { announced.Finish(id.value_or(0)); };
  WebClientController::RequestPurchaseInAppItem(transaction.product_id, take);
  const int32_t request_id = co_await announced;
  // The transaction is already known here, unlike in OnAnnounced, so the note is tied to it from
  // the start.
  if (request_id > 0) co_return PurchaseNote::Write(request_id, transaction.product_id, transaction.id);
  TellInBox(256014 /* Something went wrong with your payment */);
  co_return std::nullopt;
}
