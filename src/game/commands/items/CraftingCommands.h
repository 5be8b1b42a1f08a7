#pragma once
#include "game/commands/Callbacks.h"

class Slot;

// Taking items apart, making them, and turning them into others. A result is the server's code: 1 for success, 0 when
// it has not answered.
namespace WebClientController {

// Positions that are not used hold -1. What comes of it waits in the bag of results.
void Item_Disassemble_Many(int32_t inventory_uid1, int32_t inventory_uid2, int32_t inventory_uid3,
                           int32_t inventory_uid4, int32_t inventory_uid5, Callback<int32_t /*result*/> callback);
void TakeDisassembleItem(int32_t disassemble_uid, Callback<bool> callback);
void ClearDisassembleItem(Callback<bool> callback);

// Has the server sort the bags, and reloads them.
void InventoryOrdering_ASC(Callback<bool /*reloaded*/> callaback);

// Both give the item its new options; `rune_uid` is the rune's item key. Gold and materials are the caller's to take.
void Item_Reform(int32_t inven_uid, int32_t equip_uid, int32_t option_index, Callback<bool> callback);
void Item_Engrave(int32_t inven_uid, int32_t equip_uid, int32_t rune_uid, Callback<bool> callback);

// -4 is an attempt that failed and used up its materials. The gold is the caller's to take.
void Item_Produce_One(int32_t item_id, Callback<int32_t /*result*/> callback);
void Item_Produce(int32_t item_id, int32_t produce_count, Callback<int32_t /*result*/> callback);

void Item_UpgradeRarity(int32_t inven_uid1, int32_t inven_uid2, int32_t inven_uid3, int32_t inven_uid4,
                        int32_t inven_uid5, Callback<bool, int32_t /*new_inven_uid*/> callback);
void Item_Make_Legend(int32_t inven_uid1, int32_t inven_uid2, int32_t inven_uid3,
                      Callback<bool, int32_t /*new_inven_uid*/> callback);

// Switches whether a piece of equipment may be traded outside the game.
void Item_ToggleTransferableItamStore(const Slot& slot, Callback<bool> callback);

}  // namespace WebClientController
