/*
 * Looks up the values of equipment and puts them into text. The base table tells an item's type,
 * and the type tells which equipment table holds its row. Legends have four sets of buff
 * parameters, chosen by reinforce level; the first parameter, scaled by the row's _desc_param,
 * becomes the number in the description. Unknown ids give null, empty or neutral results, so
 * callers need no check beforehand.
 */
#include "data/lookups/Equipment.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "tables/Item.h"

namespace {

// A few legends work with small fractions.
std::string LegendNumber(EBufType buff, float value) {
  const bool is_fine = buff == EBufType::Legend_AccuracyWhenLowLantern || buff == EBufType::Legend_DefWhenLowHP ||
                       buff == EBufType::Legend_SkillCoolTimeWhenEnemyKill;
  return engine::Format(is_fine ? "{0:0.###}" : "{0:0.##}", value);
}

}  // namespace

const Item_EquipmentRow* FindEquipment(int32_t item_id) {
  const auto* item = RowOf<Table_Item_Base>(item_id);
  // An unknown item counts as None and ends in the default branch, like any item that isn't
  // equipment.
  switch (item ? item->_item_type : EItemType::None) {
    case EItemType::Weapon: return RowOf<Table_Item_Weapon>(item_id);
    case EItemType::Helm: return RowOf<Table_Item_Helm>(item_id);
    case EItemType::Armor: return RowOf<Table_Item_Armor>(item_id);
    case EItemType::Gloves: return RowOf<Table_Item_Gloves>(item_id);
    case EItemType::Shoes: return RowOf<Table_Item_Shoes>(item_id);
    case EItemType::Necklace: return RowOf<Table_Item_Necklace>(item_id);
    case EItemType::Earring: return RowOf<Table_Item_Earring>(item_id);
    case EItemType::Ring: return RowOf<Table_Item_Ring>(item_id);
    default: return nullptr;
  }
}

std::vector<std::string> MainStatTexts(int32_t item_id) {
  std::vector<std::string> texts;
  const Item_EquipmentRow* row = FindEquipment(item_id);
  if (!row) return texts;
  int32_t text = 1123;  // "Physical Attack up to {0}"; the other five follow it
  for (const int32_t value :
       {row->_phy_att_max, row->_mag_att_max, row->_phy_def_max, row->_mag_def_max, row->_hp_max, row->_mana_max}) {
    if (value != 0) texts.push_back(TableManager::GetString(text, value));
    // Counts on for zero values too, since each value has a fixed text: HP, the fifth, is always
    // 1127.
    ++text;
  }
  return texts;
}

float ConditionFactor(int32_t condition) {
  // A condition outside the range, or one without a row, leaves the base values unchanged.
  if (condition < 1 || condition > 12) return 1;
  const auto* row = RowOf<Table_Item_Equipment_State>(condition);
  return row ? row->_enchant : 1;
}

std::optional<int32_t> HighestOptionValue(int32_t option_id, int32_t item_level) {
  const auto* row = option_id == 0 ? nullptr : RowOf<Table_Item_Equipment_RandOption>(option_id);
  if (!row) return {};
  // The level is added before the power is taken. With parameters 10, 4, 0.5, 5 and 2, level 15
  // gives (10 + 15) * 4 = 100, its root 10, and (10 + 5) * 2 = 30.
  const float grown = std::pow((row->_max_p1 + static_cast<float>(item_level)) * row->_max_p2, row->_max_p3);
  return engine::ToInt32(std::floor((grown + row->_max_p4) * row->_max_p5));
}

int32_t MostBonusOptions(EEquipRarity rarity) {
  const auto* row = RowOf<Table_Item_EquipmentGenerateRule_Rarity>(static_cast<int32_t>(rarity));
  return row ? row->_bonus_option_count_max : 0;
}

// The parameters change in steps: levels 0 to 4 share one set, 5 to 9 the next, 10 to 14 the
// third, and 15 and above the last. The reference points into the legend's row.
const std::array<float, 4>& LegendParameters(const LegendOption& legend, int32_t reinforce_level) {
  if (reinforce_level < 5) return legend._buff_p_0;
  if (reinforce_level < 10) return legend._buff_p_5;
  return reinforce_level < 15 ? legend._buff_p_10 : legend._buff_p_15;
}

const std::vector<const LegendOption*>& LegendsOfSet(int32_t set_id) {
  static RowGroups<Table_Item_LegendOption, &LegendOption::_set_id> sets;
  // Static because a reference to it is returned. Set 0 means that a legend belongs to no set, so
  // such legends aren't grouped together.
  static const std::vector<const LegendOption*> kNone;
  return set_id == 0 ? kNone : sets[set_id];
}

std::string LegendText(int32_t item_id, int32_t reinforce_level) {
  // With the same level twice the numbers can't differ, so no bracket is written and the colour
  // goes unused.
  return LegendText(item_id, reinforce_level, reinforce_level, {});
}

std::string LegendText(int32_t item_id, int32_t reinforce_level, int32_t other_level, std::string_view other_color) {
  const auto* legend = Table_Item_LegendOption::GetItem(item_id);
  if (!legend) return {};
  const float value = LegendParameters(*legend, reinforce_level)[0], other = LegendParameters(*legend, other_level)[0];
  std::string numbers = LegendNumber(legend->_buff, value * legend->_desc_param);
  // The bracket holds the other level's whole number, not the difference: 5 and 8 give "5"
  // followed by "(+8)". Levels within the same step add nothing.
  if (other != value)
    numbers += engine::Format("<color={0}>(+{1})</color>", other_color,
                              LegendNumber(legend->_buff, other * legend->_desc_param));
  return engine::Format(TableManager::GetLegendOptionDesc(item_id), numbers);
}

std::string LegendSetText(int32_t set_id) {
  const auto* set = Table_Item_LegendOption_Set::GetItem(set_id);
  if (!set || LegendsOfSet(set_id).empty()) return {};
  // A set has no levels, so its first parameter is used as it is.
  return engine::Format(TableManager::GetLegendSetOptionDesc(set_id),
                        LegendNumber(set->_buff, set->_buff_p[0] * set->_desc_param));
}
