#pragma once
#include "engine/core/Component.h"
#include "engine/device/Store.h"
#include "game/commands/rewards/CashCommands.h"
#include "game/shop/CashShopItem.h"

struct PurchaseNote;

// Runs every purchase of the cash shop, and mirrors what it has changed.
//
// What costs real money is announced to the server, paid in the store, credited by the server, and only then confirmed
// to the store. Whichever of the three stops on the way, the store tells of the purchase again at the next start, and
// the server credits each announcement once.
class InAppManager final : public engine::Component {
 public:
  enum class PurchasedResult : int32_t {
    NoMoreBuy = -2,
    Failed = -1,
    Failed_Not_Valid = 0,
    Success = 1,
    Wait = 2,  // for another purchase
    NotInitialized = 3,
    NoItem = 4,
    WaitForConfirmForSamsung = 10,  // the store has not decided yet
  };
  using Items = WebClientController::PurchasedItems;
  using Purchased = std::function<void(PurchasedResult, const Items&)>;

  // Made when first wanted; it outlives scenes.
  static InAppManager& Instance();

  // Starts the store, unless it runs. Call it at each login: it also lets go of a purchase that the last one left.
  void InitializePurchasing();
  bool IsInitialized() const { return m_StoreController != nullptr; }
  // Credits what was paid for but has not arrived. Call it when a hero is ready to be shown it.
  void CreditLeftOvers();

  // None for what the store does not know, and while it has not started.
  const engine::Store::Product* GetProduct(std::string_view product_id) const;
  // The store's price as the player reads it; empty without one.
  std::string PriceText(std::string_view product_id) const;
  static std::optional<CashShopItem> GetCashShopItem(std::string_view product_id);

  // Buys a product, and shows the player what came of it. Of a free draw the price is not taken.
  void ExcutePurchase(const CashShopItem& item, bool is_free, std::function<void(PurchasedResult)> callback = {});
  // These three only buy: the first takes whichever of the other two fits the product.
  void Purchase(const std::string& product_id, Purchased callback);
  void Purchase_CashItem(const std::string& product_id, Purchased callback);
  void Purchase_NonCashItem(const std::string& product_id, Purchased callback);

  engine::Task<> PurchaseComplete(CashShopItem item, Items items, bool is_free);
  void ReloadFreeCashRemains(const CashShopItem& item);
  // Tells whether this is one of the three draws that are free from time to time, and its time has come.
  static bool IsFreeDrawDue(std::string_view product_id);
  // Takes one of the hero's pets along, and shows where pets are kept if it is the first.
  void OnBoughtPetPackage();

 private:
  using Transaction = engine::Store::Transaction;

  void OnAnnounced(const std::string& product_id, std::optional<int32_t> request_id);
  void OnStorePurchased(const Transaction& transaction);
  void OnStoreFailed(const std::string& product_id, const std::string& reason);
  engine::Task<> CoWatchStore();
  engine::Task<> CoCreditPending(PurchaseNote note);
  engine::Task<> CoCreditLeftOvers();
  engine::Task<std::optional<PurchaseNote>> CoFindNote(Transaction transaction);
  engine::Task<std::optional<PurchaseNote>> CoAnnouncePaid(Transaction transaction);
  engine::Task<std::optional<Items>> CoCredit(PurchaseNote note);
  // Frees the slot of the pending purchase, and tells its caller.
  void Report(PurchasedResult result, const Items& items = {});
  engine::Task<> CoShowLeftOver(std::string product_id, Items items);
  engine::Task<> CoShowFirstPet();

  engine::Store* m_StoreController = nullptr;  // once it has started
  Purchased _eventPurchased;                   // set while a purchase in the store is pending
  int32_t _IAP_REQUEST_ID = 0;
  std::string _IAP_REQUEST_ITEM;         // its product, while the store is asked for it
  std::vector<Transaction> _left_overs;  // paid, and nobody waits for them
  engine::Job<> _store_watch;
  bool _is_crediting_left_overs = false;
};
