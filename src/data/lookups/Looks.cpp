/*
 * Turns skins and worn equipment into lists of images for the slots of a skeleton, and finds hair
 * parts and skin upgrades. Each kind of row has a constant array that pairs a slot with the member
 * holding its image name, and one template walks any of these arrays. The results hold views and
 * pointers into the table rows, so they are good only while those rows stay in place. Groupings of
 * rows are kept between calls.
 */
#include "data/lookups/Looks.h"

#include "data/lookups/Rows.h"
#include "engine/value/Unicode.h"
#include "tables/Equipment.h"

namespace {

// Parts grouped by the place they belong to, shared by HeroParts and FindHeroPart.
RowGroups<Table_Character_Customizing, &HeroPart::_parts> g_parts;

// Pairs a slot with a pointer to a member of Row. To support another image, add a line to the
// array of its kind; Images needs no change.
template <class Row>
struct ImageColumn {
  ECharSlotType slot;
  std::string Row::*image;
};

using Skin = Table_Character_Skin::Values;
// A skin can fill every slot that the equipment arrays below name, so equipment can replace any of
// its images.
constexpr ImageColumn<Skin> kSkin[] = {{ECharSlotType::Hair_Front, &Skin::_hair_front},
                                       {ECharSlotType::Hair_Mid, &Skin::_hair_mid},
                                       {ECharSlotType::Hair_Back, &Skin::_hair_back},
                                       {ECharSlotType::Hair_Tail, &Skin::_hair_tail},
                                       {ECharSlotType::Face, &Skin::_face},
                                       {ECharSlotType::Eye_Opened, &Skin::_eye_opened},
                                       {ECharSlotType::Eye_Closed, &Skin::_eye_closed},
                                       {ECharSlotType::Mouth, &Skin::_mouth},
                                       {ECharSlotType::HeadDress, &Skin::_headdress},
                                       {ECharSlotType::Body, &Skin::_body},
                                       {ECharSlotType::Shoulder_Front, &Skin::_shoulder_front},
                                       {ECharSlotType::Shoulder_Back, &Skin::_shoulder_back},
                                       {ECharSlotType::Arm_Front, &Skin::_arm_front},
                                       {ECharSlotType::Arm_Back, &Skin::_arm_back},
                                       {ECharSlotType::Glove_Front, &Skin::_glove_front},
                                       {ECharSlotType::Glove_Back, &Skin::_glove_back},
                                       {ECharSlotType::Hand_Front, &Skin::_hand_front},
                                       {ECharSlotType::Hand_Back, &Skin::_hand_back},
                                       {ECharSlotType::Hip, &Skin::_hip},
                                       {ECharSlotType::Hip_Back, &Skin::_hip_back},
                                       {ECharSlotType::Leg_Front, &Skin::_leg_front},
                                       {ECharSlotType::Leg_Back, &Skin::_leg_back},
                                       {ECharSlotType::Shoes_Front, &Skin::_shoes_front},
                                       {ECharSlotType::Shoes_Back, &Skin::_shoes_back}};

using Helm = Table_Item_Helm::Values;
// A helm also names hair, face, eyes and mouth, so it can change the whole head and not just cover
// it.
constexpr ImageColumn<Helm> kHelm[] = {{ECharSlotType::Hair_Front, &Helm::_parts_hair_front},
                                       {ECharSlotType::Hair_Mid, &Helm::_parts_hair_mid},
                                       {ECharSlotType::Hair_Back, &Helm::_parts_hair_back},
                                       {ECharSlotType::Hair_Tail, &Helm::_parts_hair_tail},
                                       {ECharSlotType::Face, &Helm::_parts_face},
                                       {ECharSlotType::Eye_Closed, &Helm::_parts_eye_closed},
                                       {ECharSlotType::Eye_Opened, &Helm::_parts_eye_opend},
                                       {ECharSlotType::Mouth, &Helm::_parts_mouth},
                                       {ECharSlotType::HeadDress, &Helm::_parts_headdress}};

using Armor = Table_Item_Armor::Values;
constexpr ImageColumn<Armor> kArmor[] = {{ECharSlotType::Body, &Armor::_parts_body},
                                         {ECharSlotType::Shoulder_Front, &Armor::_parts_shoulder_front},
                                         {ECharSlotType::Shoulder_Back, &Armor::_parts_shoulder_back},
                                         {ECharSlotType::Arm_Front, &Armor::_parts_arm_front},
                                         {ECharSlotType::Arm_Back, &Armor::_parts_arm_back},
                                         {ECharSlotType::Hip, &Armor::_parts_hip},
                                         {ECharSlotType::Hip_Back, &Armor::_parts_hip_back},
                                         {ECharSlotType::Leg_Front, &Armor::_parts_leg_front},
                                         {ECharSlotType::Leg_Back, &Armor::_parts_leg_back}};

using Gloves = Table_Item_Gloves::Values;
constexpr ImageColumn<Gloves> kGloves[] = {{ECharSlotType::Glove_Front, &Gloves::_parts_glove_front},
                                           {ECharSlotType::Glove_Back, &Gloves::_parts_glove_back}};

using Shoes = Table_Item_Shoes::Values;
constexpr ImageColumn<Shoes> kShoes[] = {{ECharSlotType::Shoes_Front, &Shoes::_parts_shoes_front},
                                         {ECharSlotType::Shoes_Back, &Shoes::_parts_shoes_back}};

// N is deduced from the array, so its length needs no separate count. A null row gives an empty
// list, which lets callers pass the result of a lookup unchecked.
template <class Row, size_t N>
std::vector<SlotImage> Images(const Row* row, const ImageColumn<Row> (&columns)[N]) {
  std::vector<SlotImage> images;
  if (!row) return images;
  for (const ImageColumn<Row>& column : columns) {
    // A view, not a copy: it points into the string of the row and must not outlive it.
    const std::string_view image = row->*column.image;
    // A blank name means that the row says nothing about this slot, so it is left out and whatever
    // is there stays. Trimming serves the test only; the name is passed on as it is written in the
    // table.
    if (!engine::Trim(image).empty()) images.push_back({column.slot, image});
  }
  return images;
}

}  // namespace

const std::vector<const HeroPart*>& HeroParts(ECharPartsType place) { return g_parts[place]; }

std::vector<int32_t> HairColors() {
  std::vector<int32_t> colors;
  for (const HeroPart* part : Table_Character_Customizing::_list) {
    // Relies on the order of the enumerators: whatever lies between Hair_Front and Hair_Back
    // counts as hair, including a value added there later.
    const bool is_hair = part->_parts >= ECharPartsType::Hair_Front && part->_parts <= ECharPartsType::Hair_Back;
    const bool is_known = std::find(colors.begin(), colors.end(), part->_Color) != colors.end();
    // Each colour enters once, at its first appearance, so the table's order decides which one
    // comes first. Colour 0 is not offered.
    if (is_hair && part->_Color != 0 && !is_known) colors.push_back(part->_Color);
  }
  return colors;
}

// Gives the first match in the group. For example, color 3 with style -1 finds the first part of
// colour 3 whatever its style, and -1 for both finds the first part of the place.
const HeroPart* FindHeroPart(ECharPartsType place, int32_t color, int32_t style) {
  for (const HeroPart* part : g_parts[place]) {
    if ((color == -1 || part->_Color == color) && (style == -1 || part->_Group == style)) return part;
  }
  return nullptr;
}

std::vector<SlotImage> SkinImages(const Skin& skin) { return Images(&skin, kSkin); }

std::vector<SlotImage> EquipmentImages(int32_t item_id) {
  const auto* item = RowOf<Table_Item_Base>(item_id);
  // The base row decides which table is asked. An unknown item is treated as type None and ends in
  // the default with no images, as does any other type.
  switch (item ? item->_item_type : EItemType::None) {
    case EItemType::Helm: return Images(RowOf<Table_Item_Helm>(item_id), kHelm);
    case EItemType::Armor: return Images(RowOf<Table_Item_Armor>(item_id), kArmor);
    case EItemType::Gloves: return Images(RowOf<Table_Item_Gloves>(item_id), kGloves);
    case EItemType::Shoes: return Images(RowOf<Table_Item_Shoes>(item_id), kShoes);
    default: return {};
  }
}

// _upclass holds the hero skin that a skin item builds on. If item A has skin key 10 and _upclass
// 0, and item B has key 11 and _upclass 10, this gives B for 10 and nothing for 11.
const Table_Item_Skin::Values* UpgradeOfSkin(int32_t hero_skin) {
  static RowGroups<Table_Item_Skin, &Table_Item_Skin::Values::_upclass> upgrades;
  // Items that are no upgrade have 0 in _upclass and share one group; without this check, 0 would
  // find one of them.
  return hero_skin == 0 ? nullptr : upgrades.First(hero_skin);
}

// Goes the opposite way to UpgradeOfSkin, from the upgrade's _upclass to the item with that skin
// key: from B in the example there back to A.
const Table_Item_Skin::Values* PlainFormOf(const Table_Item_Skin::Values& skin) {
  static RowGroups<Table_Item_Skin, &Table_Item_Skin::Values::_character_skin_key> skins;
  return skin._upclass == 0 ? nullptr : skins.First(skin._upclass);
}
