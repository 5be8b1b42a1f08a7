#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

class Slot;
class Slot_Store;

// The village's stores: the hero's own stocks of weapons and armour, and what the NPCs sell and buy.
namespace WebClientController {

void GetPlayerShopWeapons(Callback<bool> callback);
void GetPlayerShopDefense(Callback<bool> callback);
// Draw a new stock: for nothing once its time has run out, else for soul stones.
void RefreshPlayerShopWeapons(Callback<bool> callback);
void RefreshPlayerShopDefense(Callback<bool> callback);
// Paid with soul stones; the item comes by mail.
void BuyItemInPlayerShopWeapons(const Slot_Store& store_item, int32_t trade_item_count, Callback<bool> callback);
void BuyItemInPlayerShopDefense(const Slot_Store& store_item, int32_t trade_item_count, Callback<bool> callback);

// Loads a category and rebuilds the store slots. "consumable_items" is loaded once, and then answered within the call.
void GetStoreItems(int32_t seller_id, Callback<bool> callback, const std::string& category = {});
// The result is above 0 when it is sold. Bag and gold are the caller's to change.
void SellItemInStore(int32_t slot_uid, int32_t item_id, int32_t count, Callback<int32_t /*result*/> callback);
// Hands over the whole reply for the caller to apply, with the category 1; none and 0 when there is no reply.
void BuyItemInStore(const Slot_Store& slot, int32_t count, const Slot* target_slot,
                    Callback<const engine::ValueMap* /*reply*/, int32_t /*category*/> callback);

}  // namespace WebClientController
