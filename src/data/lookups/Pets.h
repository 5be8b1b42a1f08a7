#pragma once
#include "tables/Item.h"

// Whether an item is a pet. It takes no place in the bags: it stays with the hero for so many hours.
inline bool IsPetItem(int32_t item_id) { return Table_Item_Pet::GetItem(item_id) != nullptr; }
inline constexpr int32_t kHoursOfGivenPet = 6;
