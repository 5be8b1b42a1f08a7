#pragma once
#include "data/lookups/ItemCount.h"
#include "engine/core/Finisher.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "ui/items/ItemScreens.h"

// What the workbenches, their cards and their popups have in common; only source files include this.
namespace Crafting {

using namespace ItemScreens;
using engine::Finisher;
using engine::Format;

template <class... Arguments>
std::string Words(int32_t key, const Arguments&... arguments) {
  return TableManager::GetString(key, arguments...);
}

// ---- Slots by their ids ----

inline constexpr int32_t kNoSlot = -1;

// Finds the bag slot, or else the worn one; none if there is neither.
SlotPointer FindSlot(int32_t inven_id, int32_t equip_id = kNoSlot);
// Give the id of a slot if it is of that kind.
int32_t InvenIdOf(const Slot& slot, int32_t otherwise = kNoSlot);
int32_t EquipIdOf(const Slot& slot, int32_t otherwise = kNoSlot);

// ---- Costs ----

inline constexpr int32_t kLacksRedSoulStones = 1101;  // a text

// Counts an item in all bags.
int32_t Held(int32_t itemKey);
// Both answer true, and tell the player, if something is lacking. `text` is given the item's name.
bool RefuseWithoutGold(int64_t gold);
bool RefuseWithout(ItemCount need, int32_t text = 1104 /* You don't have enough: {0} */);
// Shows the loss, and takes the gold as the server has.
void PayGold(int64_t gold);
void BroadcastChangedInven();

// ---- Looks and sounds ----

// Green for what is sure, gold from 70, red below.
Color ChanceColor(float percent);
// Picks the sound of working on an item of that kind; `otherwise` for what is no equipment.
sound WorkSound(int32_t itemKey, sound otherwise = sound::None);
void PlayEquipSound(const SlotPointer& slot);
// Plays an effect from its beginning. The layout may have left it out.
void PlayEffect(const Ref<SceneObject>& effect);
// "Rune of Embers: STR 5"; only the rune's name where it gives no option.
std::string EngravedLine(const RuneOption& rune);

}  // namespace Crafting
