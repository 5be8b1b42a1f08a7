#pragma once
#include "enums/Resource.h"
#include "enums/World.h"
#include "game/items/inventory/Slot.h"
#include "ui/framework/EUIPanelType.h"

// Somebody who can be spoken to in a village, or a thing there that has a menu.
struct Villager {
  EMapObjectType type;
  int32_t village;
  EUIPanelType menu;
  sound music = sound::None;              // for as long as it is open
  EStoreType store = EStoreType::Market;  // the merchant's shop fronts each lead to one stock
};

// None for houses, and for things of which the hero only has something to say.
const Villager* FindVillager(EMapObjectType type);
