#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

class Slot_Inven;

// The bags and what is worn. The rest is for `Inventory` to mirror.
namespace WebClientController {

// Fetch anew the bags alone, and what is worn; ReloadBelongings fetches all that the hero owns.
void Item_GetPlayerInventory(Callback<bool> callback = {}, bool show_loading = true);
void Item_GetPlayerEquipments(Callback<bool> callback = {});

void Item_Discard(int32_t inven_row_id, int32_t count, Callback<bool> callback);
void Item_RemoveSoldItem(int32_t inven_row_id, int32_t count, Callback<bool> callback);
// `visible_loading_bar` shows the wait panel.
void Item_use(int32_t inven_row_id, int32_t item_id, int32_t item_count, Callback<bool> callback,
              bool visible_loading_bar = false);
void Item_use_scroll(int32_t inven_row_id, int32_t item_count, int32_t slot_no, Callback<bool> callback);
// Each of `items` is a map of "item_id", "item_count", "vested", "item_options" and "insert_inven" (1: into the bag).
void Item_UseGiftBox(const Slot_Inven& invenSlot,
                     Callback<bool /*opened*/, const engine::ValueList& /*items*/, int32_t /*count_mail*/> callback);

// The caller has moved the items already. True for every answer, a refusal too: bags and equipment are reloaded then.
void Item_Wear(int32_t inven_row_id, int32_t equip_row_id, int32_t inven_item_id, int32_t equip_item_id,
               Callback<bool> callback);
void Item_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                         int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                         Callback<bool> callback);
// The parameters of a change of position, here and in the cases of the house.
engine::ValueMap PositionParams(int32_t from, int32_t to, int32_t from_item_id, int32_t to_item_id,
                                int32_t from_item_count, int32_t to_item_count);

// The quick slots that the server keeps. True for every answer.
void Item_SwapQuickslot(int32_t quickslot_row_id_from, int32_t quickslot_row_id_to, Callback<bool> callback);
void Item_ResetQuickslot(int32_t quickslot_row_id, Callback<bool> callback);
void SetInventoryItemToQuickslot(int32_t inven_row_id, int32_t quickslot_row_id, Callback<bool> callback);
void SetEquipmentItemToQuickslot(int32_t equip_row_id, int32_t quickslot_row_id, Callback<bool> callback);

}  // namespace WebClientController
