#pragma once
#include "tables/Equipment.h"

// Equipment: its base values, conditions, options and legends.

// The base values of a piece of equipment; none for other items.
const Item_EquipmentRow* FindEquipment(int32_t item_id);
// "Physical attack 120" and so on: what it can have at best.
std::vector<std::string> MainStatTexts(int32_t item_id);

// What the condition of an item, 1 to 12, multiplies its base values by.
float ConditionFactor(int32_t condition);
// The highest value that a random option can have on an item of that level; none for an unknown option.
std::optional<int32_t> HighestOptionValue(int32_t option_id, int32_t item_level);
// How many bonus options equipment of a grade can carry.
int32_t MostBonusOptions(EEquipRarity rarity);
// What a curse multiplies a piece's values and random options by, and the two runes that bring one.
inline constexpr float kCurseFactor = 1.5f;
inline constexpr int32_t kCurseRune = 7012, kStrongCurseRune = 7017;

// ---- Legends. Their descriptions come in the player's language, with the number filled in.

using LegendOption = Table_Item_LegendOption::Values;

// The parameters of a legend's buff grow with its reinforce level.
const std::array<float, 4>& LegendParameters(const LegendOption& legend, int32_t reinforce_level);
// All legends of a set.
const std::vector<const LegendOption*>& LegendsOfSet(int32_t set_id);
std::string LegendText(int32_t item_id, int32_t reinforce_level);
// Where the number at another level differs, that one follows in brackets and in a colour such as "#D8B514".
std::string LegendText(int32_t item_id, int32_t reinforce_level, int32_t other_level, std::string_view other_color);
std::string LegendSetText(int32_t set_id);
