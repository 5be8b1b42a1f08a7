#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

struct DBGame_tb_data_purchased_item;

// The cash shop. What is bought, and its price, are the caller's to credit and to take.
namespace WebClientController {

using PurchasedItems = std::vector<std::shared_ptr<DBGame_tb_data_purchased_item>>;

// Refreshes how long it is until each draw is free again.
void Get_FreeCashItem(Callback<> callback = {});
void CanBuyCashItem(const std::string& product_id, Callback<bool> callback);
// Buys a product that costs no real money.
void Buy_NonCashItem(const std::string& product_id, Callback<bool, const PurchasedItems& /*items*/> callback);
// Announces a purchase in the store, ahead of it. It must not begin without an id above 0.
void RequestPurchaseInAppItem(const std::string& product_id, Callback<std::optional<int32_t> /*request_id*/> callback);
// Asks for the goods of an announced purchase that the store has completed. Asking again gives nothing twice. The server
// forgets numbers that stay unpaid while many others are announced.
void CreditInAppPurchase(int32_t request_id, const std::string& product_id,
                         Callback<bool, const PurchasedItems&, bool /*is_forgotten*/> callback);
// Rents an item for soul stones. `message` is the refusal's text, for the caller to show.
void BuySoulPaidItem(int32_t id, int32_t duration_hour,
                     Callback<bool, const engine::ValueMap* /*reply*/, const std::string& /*message*/> callback);

}  // namespace WebClientController
