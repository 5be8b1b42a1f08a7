#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

// The house, sleeping, and the three places where items are stored. Prices and fees are the caller's to take.
namespace WebClientController {

void House_BuyHouse(int32_t house_type, Callback<bool> callback);
void House_BuyBookcase(Callback<bool> callback);
void House_BuyDecocase(Callback<bool> callback);

// `buff_name` is the text key of the buff that the sleep gave. Within ten minutes of a sleep they refuse in the call.
void House_Sleep(Callback<bool /*slept*/, int32_t /*buff_name*/> callback);
void Inn_Sleep(Callback<bool /*slept*/, int32_t /*buff_name*/> callback);
void RequestToSleep(Callback<bool> callback);

// The caller has swapped the two slots already. True for every answer, a refusal too: the case is reloaded then.
void Hose_Decocase_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                                  int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                                  Callback<bool> callback);
void Hose_Bookcase_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                                  int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                                  Callback<bool> callback);

// A map with the outcome under "result", for the caller to apply; none when the server has not answered.
using StorageCallback = Callback<const engine::ValueMap* /*result*/>;

// The map also has "inven", the rows of the bags that received the item.
void RequestToGetItemInWarehouse(int32_t warehouse_uid, int32_t item_id, int32_t item_count, StorageCallback callback,
                                 bool show_loading = true, bool visible_loading_bar = true);
// The map also has the fields of the warehouse's row, and the hero's "gold" after the fee.
void RequestToPutItemInWarehouse(int32_t inven_uid, int32_t item_id, int32_t item_count, StorageCallback callback);
void RequestToGetItemInBookcase(int32_t warehouse_uid, StorageCallback callback);
void RequestToGetItemInDecocase(int32_t warehouse_uid, StorageCallback callback);
// The map also has the fields of the case's row.
void RequestToPutItemInBookcase(int32_t inven_uid, StorageCallback callback);
void RequestToPutItemInDecocase(int32_t inven_uid, StorageCallback callback);

}  // namespace WebClientController
