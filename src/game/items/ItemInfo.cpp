/*
 * Binds an item to its table rows once, when it is made, and answers later questions through those
 * pointers. A missing row stays null, and the getters then give 0 or `None`. Options carry the
 * rolled value beside the current one, and only the rolled one is written out for others.
 */
#include "game/items/ItemInfo.h"

#include "data/lookups/Equipment.h"
#include "data/lookups/Reinforce.h"
#include "data/lookups/Rows.h"
#include "engine/value/Value.h"

ItemInfo::ItemInfo(int32_t key) : _baseInfo(RowOf<Table_Item_Base>(key)) {}
PotionInfo::PotionInfo(int32_t key) : ItemInfo(key), _potionInfo(RowOf<Table_Item_Potion>(key)) {}
ToolInfo::ToolInfo(int32_t key) : ItemInfo(key), _toolInfo(RowOf<Table_Item_Tool>(key)) {}
SkillBookInfo::SkillBookInfo(int32_t key) : ItemInfo(key), _skillBookInfo(RowOf<Table_Item_SkillBook>(key)) {}
ScrollInfo::ScrollInfo(int32_t key) : ItemInfo(key), _scrollInfo(RowOf<Table_Item_Scroll>(key)) {}
RuneInfo::RuneInfo(int32_t key) : ItemInfo(key), _runeInfo(RowOf<Table_Item_Scroll>(key)) {}

// ---- Options ----

OptionScale ScaleOf(EEquipOption option) {
  using enum EEquipOption;
  const auto is_one_of = [&](std::initializer_list<EEquipOption> kinds) {
    return std::ranges::find(kinds, option) != kinds.end();
  };
  // Relies on the order of the enumerators: whatever lies outside Str to CriDmgReduceRate is
  // hidden.
  if (option < Str || option > CriDmgReduceRate || is_one_of({Att, ItemRate})) return OptionScale::Hidden;
  if (is_one_of({CriChance, DodChance, Accuracy, CriDodChance})) return OptionScale::Points;
  if (is_one_of({Str, Dex, Int, Wis, Con, Luk, Phy_Att, Mag_Att, Hp, Phy_Def, Mag_Def, Mp, RestoreHp, RestoreMp}))
    return OptionScale::Thousandths;
  // A kind that no list above names ends up here, so a new one needs an entry unless it is a rate.
  return OptionScale::Rate;
}

// If the highest roll comes to 60 after reinforcing, a value of 60 is still an ordinary one and 61
// is combined.
bool BaseOption::CombinedOption(int32_t itemLevel, int32_t reinforceLevel) const {
  const std::optional<int32_t> highest = HighestOptionValue(_tableKey, itemLevel);
  if (!highest) return false;
  const EEquipOption kind = Table_Item_Equipment_RandOption::GetItem(_tableKey)->_equip_option;
  return _value > ItemTool::CalculateReinforceOption(kind, *highest, reinforceLevel);
}

// `ItemTool::GetEquipItem_ByJson` reads these names back, so both have to change together.
engine::ValueMap EquipOption::ToDictionary() const {
  return {{"id", static_cast<int32_t>(_option)}, {"value", _valueWhenStarted}};
}

engine::ValueMap RuneOption::ToDictionary() const {
  return {{"rune", _rune}, {"id", static_cast<int32_t>(_option)}, {"value", _valueWhenStarted}};
}

// Rolled 10 and current 12, with 5 and 6 added, become 15 and 18, and the count goes from 1 to 2.
void RuneOption::EffectIncrease(int32_t valueWhenStarted, int32_t value) {
  _valueWhenStarted += valueWhenStarted;
  _value += value;
  ++_runeCount;
}

// ---- Equipment ----

EquipInfo::EquipInfo(int32_t key) : ItemInfo(key) {
  // The rarity below is read from the base row, so without one both pointers keep their null.
  if (!_baseInfo) return;
  _tableInfo = FindEquipment(key);
  if (!_tableInfo) EditorDebug::LogError("Table_Item_Equip not found(key = " + std::to_string(key) + ")");
  if (_baseInfo->_rarity == EEquipRarity::Legend) _legendInfo = RowOf<Table_Item_LegendOption>(key);
}

bool EquipInfo::HasRune(int32_t rune_id) const {
  return std::ranges::find(_rune_options, rune_id, &RuneOption::_rune) != _rune_options.end();
}

EMainStatType EquipInfo::GetMainStatType() const {
  return _tableInfo ? _tableInfo->_main_stat_type : EMainStatType::None;
}

// The cast relies on `FindEquipment` giving a weapon row for a key of type Weapon. A null row
// stays null through it, which makes the getters below return 0.
const Table_Item_Weapon::Values* EquipInfo::WeaponRow() const {
  return Type() == EItemType::Weapon ? static_cast<const Table_Item_Weapon::Values*>(_tableInfo) : nullptr;
}

int32_t EquipInfo::GetSkillKey() const { return WeaponRow() ? WeaponRow()->_skill_key : 0; }
int32_t EquipInfo::GetSkillKey_PVP() const { return WeaponRow() ? WeaponRow()->_skill_key_pvp : 0; }
float EquipInfo::GetAttSpeed() const { return WeaponRow() ? WeaponRow()->_attack_ani_speed : 0; }
