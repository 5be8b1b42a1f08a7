#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"

class Slot;

// Improving one item. It is named by its row among what is worn or by its row in the bags; the other id is 0.
namespace WebClientController {

// The map that holds the outcome under "result", and the item as it is now; none when the server has not answered.
using ImprovementCallback = Callback<const engine::ValueMap* /*result*/>;

// Pours one stack onto another. The counts are the caller's to move.
void CombineInventoryItem(int32_t id1, int32_t id2, Callback<bool> callback);

// "item_options" comes as a JSON text in these two.
void Item_Fix(int32_t equipment_uid, int32_t inventory_uid, ImprovementCallback callback);
void Item_Legend_Identify(int32_t equipment_uid, int32_t inventory_uid, ImprovementCallback callback);
// Takes the seal off the item in its slot. The red soulstones are the caller's to take.
void Item_Unseal(int32_t equipment_uid, int32_t inventory_uid, Callback<bool> callback);

// "item_options" comes as a map in these two. The outcome is 1 for success, 2 for protected, 0 for destroyed.
void Item_Reinforce(int32_t equipment_uid, int32_t inventory_uid, int32_t reinforce_item_id,
                    int32_t reinforce_item_count, int32_t needReinforceScrollKey, int32_t needReinforceScrollCount,
                    int32_t protect_slotId, ImprovementCallback callback);
void Item_Reinforce_Grade_Up(int32_t equipment_uid, int32_t inventory_uid, int32_t sacrifice_equipment_uid,
                             int32_t sacrifice_inventory_uid, ImprovementCallback callback);

// Both put the red soulstones into the bags.
void item_change_to_redsoulstone(const Slot& slot, Callback<bool, int64_t /*redsoulstone*/> callback);
void item_soulstone_to_redsoulstone(int32_t use_soulstone_count, Callback<bool, int64_t /*redsoulstone*/> callback);

}  // namespace WebClientController
