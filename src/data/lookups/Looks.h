#pragma once
#include "tables/Character.h"
#include "tables/Item.h"

// What heroes wear.

using HeroPart = Table_Character_Customizing::Values;

// The parts on offer for one place, in the order of the screens.
const std::vector<const HeroPart*>& HeroParts(ECharPartsType place);
// The first is the usual one.
std::vector<int32_t> HairColors();
// The part of that colour and style, where -1 stands for any; none leaves the hero as it is.
const HeroPart* FindHeroPart(ECharPartsType place, int32_t color, int32_t style);

// An image by its name, and the slot of the skeleton that it belongs into.
struct SlotImage {
  ECharSlotType slot;
  std::string_view image;
};
// What a skin puts on; slots that are not named stay as they are.
std::vector<SlotImage> SkinImages(const Table_Character_Skin::Values& skin);
// The same for a helm, armour, gloves or shoes. A weapon's image depends on its skeleton.
std::vector<SlotImage> EquipmentImages(int32_t item_id);

// The skin item that a hero skin can be upgraded to; none at the end.
const Table_Item_Skin::Values* UpgradeOfSkin(int32_t hero_skin);
// The skin of which this one is the upgrade; none if it is no upgrade.
const Table_Item_Skin::Values* PlainFormOf(const Table_Item_Skin::Values& skin);
// In soul stones, which come back with an upgrade that is given back.
inline constexpr int32_t kSkinUpgradePrice = 300;
