#pragma once
#include "tables/Item.h"

// Whether an item is a pet. It takes no place in the bags: it stays with the hero for a while.
inline bool IsPetItem(int32_t item_id) { return Table_Item_Pet::GetItem(item_id) != nullptr; }
// For how long one stays that is given: a rare one for an evening, a rarer one for a year and a day.
inline int32_t HoursOfGivenPet(int32_t pet_id) {
  return Table_Item_Base::GetItem(pet_id)->_rarity > EEquipRarity::Rare ? 366 * 24 : 6;
}
