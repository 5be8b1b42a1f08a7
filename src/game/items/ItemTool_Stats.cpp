// Making items, and the arithmetic that leads from a record to the stats of a piece of equipment.
#include "core/EditorDebug.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Items.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Numbers.h"
#include "game/items/ItemTool.h"
#include "records/Item.h"
#include "records/Player.h"

namespace {

// Sorting by rune number puts 7015 into the engraved list before 7016 comes to look for it.
constexpr int32_t kAmplifiedRune = 7015, kAmplifierRune = 7016;  // the second raises the first by some percent
// InsertRuneOption merges two of these if both number and option agree; a rune of another number
// gets an entry of its own even when it repeats.
constexpr std::array kRunesThatAddUp = {7003, 7004, 7005, 7011};

// One of the eight stats: where a piece keeps it, where it keeps it as rolled, and where a record has it.
struct EquipStat {
  int32_t EquipInfo::*now;
  int32_t EquipInfo::*rolled;
  int32_t DBGame_tb_item_option::*record;
};
// The order counts: the spans below cut this table by position, and DefaultEquipItemInfo lines up
// its list of best values with it.
constexpr EquipStat kEquipStats[] = {
    {&EquipInfo::_att_min_phy, &EquipInfo::_att_min_phy_WhenStarted, &DBGame_tb_item_option::att_min_phy},
    {&EquipInfo::_att_max_phy, &EquipInfo::_att_max_phy_WhenStarted, &DBGame_tb_item_option::att_max_phy},
    {&EquipInfo::_att_min_mag, &EquipInfo::_att_min_mag_WhenStarted, &DBGame_tb_item_option::att_min_mag},
    {&EquipInfo::_att_max_mag, &EquipInfo::_att_max_mag_WhenStarted, &DBGame_tb_item_option::att_max_mag},
    {&EquipInfo::_def_phy, &EquipInfo::_def_phy_WhenStarted, &DBGame_tb_item_option::def_phy},
    {&EquipInfo::_def_mag, &EquipInfo::_def_mag_WhenStarted, &DBGame_tb_item_option::def_mag},
    {&EquipInfo::_hp, &EquipInfo::_hp_WhenStarted, &DBGame_tb_item_option::hp},
    {&EquipInfo::_mp, &EquipInfo::_mp_WhenStarted, &DBGame_tb_item_option::mp}};
constexpr std::span<const EquipStat> kAllStats = kEquipStats;
// Attack is places 0 to 3 and defence 4 and 5; the fighting stats are both together, without HP
// and MP.
constexpr auto kAttackStats = kAllStats.first(4), kDefenceStats = kAllStats.subspan(4, 2),
               kFightingStats = kAllStats.first(6);

// Halves go to the even number.
int32_t Times(float factor, int32_t value) {
  // With a factor of 0.5, a value of 5 gives 2.5 and so 2, while 7 gives 3.5 and so 4.
  return engine::ToInt32(engine::RoundToEven(factor * static_cast<float>(value)));
}

// Scales the current values in place and leaves the rolled ones alone. A second call multiplies
// again, so the stats have to be set afresh before a condition is applied anew.
void MultiplyStats(EquipInfo& equip, std::span<const EquipStat> stats, float factor) {
  for (const EquipStat& stat : stats) equip.*stat.now = Times(factor, equip.*stat.now);
}

// The type decides whether the record's status is read as that of a weapon or of armour.
// Accessories are asked for before equipment in general: they take a feeling, which changes no
// stat here.
void ApplyCondition(EquipInfo& equip, const DBGame_tb_item_option& record) {
  if (equip.Type() == EItemType::Weapon) {
    equip._weapon_status = static_cast<EItemWeaponStatus>(record.status);
    ItemTool::UpdateWeaponInfoByStatus(equip);
  } else if (ItemTool::IsAccessory(equip.Type())) {
    equip._feeling = static_cast<EItemFeeling>(record.feeling);
  } else if (ItemTool::IsEquipItem(equip.Type())) {
    equip._armor_status = static_cast<EItemArmorStatus>(record.status);
    ItemTool::UpdateArmorInfoByStatus(equip);
  }
}

// Only accessories gain HP and MP by it.
void ApplyReinforcement(EquipInfo& equip) {
  for (const EquipStat& stat : ItemTool::IsAccessory(equip.Type()) ? kAllStats : kFightingStats)
    equip.*stat.now = ItemTool::CalculateReinforceStatus(equip.Type(), equip.*stat.now, equip._reinforce);
}

// One without a row is left out: reading the record has logged it.
std::vector<EquipOption> OptionsOf(const std::vector<std::shared_ptr<ItemRandomOption>>& stored) {
  std::vector<EquipOption> options;
  for (const auto& option : stored) {
    if (const auto* row = option->_tableInfo)
      options.emplace_back(row->_key, row->_equip_option, option->_value, option->_value);
  }
  return options;
}

// A stored capacity below 1 gives way to the usual one for rarities from Common to Legend. With
// another rarity the stored number stands, even 0.
int32_t RuneCapacityOf(const DBGame_tb_item_option& record) {
  const bool is_usual = record.rarity >= EEquipRarity::Common && record.rarity <= EEquipRarity::Legend;
  return record.rune_cost < 1 && is_usual ? UsualRuneCapacity(record.rarity) : record.rune_cost;
}

std::vector<RuneOption> SortedByRune(std::vector<RuneOption> runes) {
  std::ranges::stable_sort(runes, {}, &RuneOption::_rune);
  return runes;
}

// The percentage comes on top of 100: at 20 percent a value of 50 becomes 1.2 * 50 = 60, which is
// noted as the starting value before reinforcement is worked in. Only the first 7015 in the list
// is raised.
void Amplify(EquipInfo& equip, int32_t percent) {
  const auto amplified = std::ranges::find(equip._rune_options, kAmplifiedRune, &RuneOption::_rune);
  // The list stays as it is in this case, and the caller still engraves the amplifier itself.
  if (amplified == equip._rune_options.end())
    return EditorDebug::LogError("Item " + std::to_string(equip.Key()) + " has a rune with nothing to amplify");
  amplified->_valueWhenStarted = Times((static_cast<float>(percent) + 100) / 100, amplified->_value);
  amplified->_value =
      ItemTool::CalculateReinforceOption(amplified->_option, amplified->_valueWhenStarted, equip._reinforce);
}

std::shared_ptr<ItemInfo> MakeKind(const Table_Item_Base::Values& row) {
  // The class chosen here decides whether CreateItem applies the record: only what converts to
  // EquipInfo goes through ChangeItemOption.
  if (ItemTool::IsEquipItem(row._item_type)) return std::make_shared<EquipInfo>(row._key);
  switch (row._item_type) {
    case EItemType::Potion: return std::make_shared<PotionInfo>(row._key);
    case EItemType::Tool: return std::make_shared<ToolInfo>(row._key);
    case EItemType::SkillBook: return std::make_shared<SkillBookInfo>(row._key);
    case EItemType::Scroll: return std::make_shared<ScrollInfo>(row._key);
    default: return std::make_shared<ItemInfo>(row._key);
  }
}

}  // namespace

// ---- Making items ----

std::shared_ptr<ItemInfo> ItemTool::CreateItem(int32_t key, std::shared_ptr<DBGame_tb_item_option> itemOption) {
  const Table_Item_Base::Values* row = FindItem(key);
  if (!row) return nullptr;
  std::shared_ptr<ItemInfo> item = MakeKind(*row);
  item->_raw_options = itemOption;
  if (auto* equip = item->As<EquipInfo>()) ChangeItemOption(*equip, std::move(itemOption));
  return item;
}

std::shared_ptr<EquipInfo> ItemTool::CreateEquip(int32_t key, std::shared_ptr<DBGame_tb_item_option> itemOption) {
  // Null for an unknown key, and also for an item that is no equipment, because the cast fails
  // then.
  return std::dynamic_pointer_cast<EquipInfo>(CreateItem(key, std::move(itemOption)));
}

// The order tells: condition, reinforcement, options, runes, and with those the curse.
void ItemTool::ChangeItemOption(EquipInfo& equip, std::shared_ptr<DBGame_tb_item_option> itemOption) {
  if (!itemOption) return;
  equip._raw_options = std::move(itemOption);
  // The piece now shares ownership of the record, which keeps this reference valid; the parameter
  // has been moved from.
  const DBGame_tb_item_option& record = *equip._raw_options;
  equip._reinforce = record.reinforce_level;
  equip._reform = record.reform;
  equip._skin_id = record.skin_id;
  equip._itam_asset_id = record.itam_asset_id;
  equip._cursed = record.cursed;
  equip._ego_type = record.ego_type;
  equip._ego_level = record.ego_level;
  equip._maker = record.maker;
  equip._transferable = record.transferable;
  equip._is_sealed = record.is_sealed;
  equip._rune_cost = RuneCapacityOf(record);
  equip._rune_cost_used = record.runes ? record.runes->Cost() : 0;

  // Current and rolled values both restart from the record, so applying a record again does not
  // pile condition and reinforcement onto the old stats.
  for (const EquipStat& stat : kAllStats) equip.*stat.now = equip.*stat.rolled = record.*stat.record;
  ApplyCondition(equip, record);
  ApplyReinforcement(equip);
  if (record.options) equip._options = OptionsOf(record.options->options);
  if (record.produce_options) equip._produce_options = OptionsOf(record.produce_options->produceOptions);
  ChangeItemRuneOption(equip, record);
}

std::shared_ptr<EquipInfo> ItemTool::DefaultEquipItemInfo(std::shared_ptr<EquipInfo> equip, int32_t key) {
  const Item_EquipmentRow* row = FindEquipment(key);
  if (!equip || !row) return nullptr;
  // In the order of kEquipStats. Attack has its lower and upper bound, while defence, HP and mana
  // are represented by their maximum.
  const int32_t best[] = {row->_phy_att_min, row->_phy_att_max, row->_mag_att_min, row->_mag_att_max,
                          row->_phy_def_max, row->_mag_def_max, row->_hp_max,      row->_mana_max};
  // Accessories take everything from place 4 on: both defences, HP and MP. Stats outside the
  // chosen span keep what they had.
  const auto stats = IsWeapon(key) ? kAttackStats : IsAccessory(key) ? kAllStats.subspan(4) : kDefenceStats;
  // The address difference gives the place in the whole table even when the loop runs over a part
  // of it: for armour the first stat is at 4, and best[4] is the physical defence.
  for (const EquipStat& stat : stats) (*equip).*stat.now = (*equip).*stat.rolled = best[&stat - kEquipStats];
  equip->_reinforce = 0;
  return equip;
}

EquipMap ItemTool::GetEquips(const DBGame_tb_player& player) {
  EquipMap equips;
  // An empty place keeps its id with a null pointer, so the map has an entry for each row of the
  // player's equipment.
  for (const auto& [id, row] : player.equipment)
    equips[id] = row->item_id == 0 ? nullptr : CreateEquip(row->item_id, row->item_options);
  return equips;
}

// ---- Condition ----

void ItemTool::UpdateWeaponInfoByStatus(EquipInfo& equip) {
  MultiplyStats(equip, kAttackStats, ConditionFactor(static_cast<int32_t>(equip._weapon_status)));
}

void ItemTool::UpdateArmorInfoByStatus(EquipInfo& equip) {
  MultiplyStats(equip, kDefenceStats, ConditionFactor(static_cast<int32_t>(equip._armor_status)));
}

// ---- Runes and curses ----

void ItemTool::ChangeItemRuneOption(EquipInfo& equip, const DBGame_tb_item_option& itemOption) {
  if (!itemOption.runes) return;
  std::vector<RuneOption> runes;
  for (const auto& rune : itemOption.runes->options) {
    // A rune without a row stays in the list, with key 0 and no option. It is not reinforced, but
    // its number still counts, for instance as a curse.
    const auto* row = rune->_tableInfo;
    runes.emplace_back(row ? row->_key : 0, rune->_rune, row ? row->_equip_option : EEquipOption::None, rune->_value,
                       rune->_value);
  }
  ProcessingRuneOption(equip, SortedByRune(std::move(runes)), false);
}

// These runes are taken in the order given, so 7015 must stand before 7016 for the amplifier to
// find it.
void ItemTool::ChangeItemRuneOption(EquipInfo& equip, std::vector<RuneOption> runes) {
  if (!runes.empty()) ProcessingRuneOption(equip, std::move(runes), false);
}

void ItemTool::ChangeItemRuneOption(EquipInfo& equip) {
  // SortedByRune works on a copy, which is needed because ProcessingRuneOption clears the member
  // before it reads the list. Passing true keeps the amplifier from acting again.
  if (equip.IsRuned()) ProcessingRuneOption(equip, SortedByRune(equip._rune_options), true);
}

void ItemTool::ProcessingRuneOption(EquipInfo& equip, std::vector<RuneOption> runes, bool notModify) {
  equip._rune_options.clear();
  for (RuneOption& rune : runes) {
    // Curse runes set the level and are engraved like the others. If both kinds are present, the
    // one that comes later decides.
    if (rune._rune == kCurseRune) {
      equip._cursed = 1;
    } else if (rune._rune == kStrongCurseRune) {
      equip._cursed = 2;
    } else if (rune._rune == kAmplifierRune) {
      if (!notModify) Amplify(equip, rune._value);
    } else if (rune._option != EEquipOption::None) {
      rune._value = CalculateReinforceOption(rune._option, rune._value, equip._reinforce);
    }
    InsertRuneOption(equip, rune);
  }
  // Comes after the loop, when the curse level is settled and the values of all runes are in place
  // to be scaled.
  CursedCalculation(equip);
}

void ItemTool::InsertRuneOption(EquipInfo& equip, const RuneOption& rune) {
  std::vector<RuneOption>& engraved = equip._rune_options;
  if (std::ranges::find(kRunesThatAddUp, rune._rune) == kRunesThatAddUp.end()) return engraved.push_back(rune);

  const auto same = std::ranges::find_if(
      engraved, [&](const RuneOption& other) { return other._rune == rune._rune && other._option == rune._option; });
  if (same != engraved.end()) return same->EffectIncrease(rune);

  // Searching from the back finds the last entry of the same number with a smaller option, which
  // keeps each number's entries in order of option. If 7003 is engraved with options 2 and 5, a
  // 7003 with option 4 goes between them.
  auto before = std::find_if(engraved.rbegin(), engraved.rend(), [&](const RuneOption& other) {
    return other._rune == rune._rune && other._option < rune._option;
  });
  if (before == engraved.rend())
    before = std::find_if(engraved.rbegin(), engraved.rend(),
                          [&](const RuneOption& other) { return other._rune < rune._rune; });
  // The base of a reverse iterator points just behind the entry found. If neither search found
  // one, it is the beginning, and the rune goes to the front.
  engraved.insert(before.base(), rune);
}

// Both curse levels use the same factor. Starting values and the options from production are not
// scaled.
void ItemTool::CursedCalculation(EquipInfo& equip) {
  if (equip._cursed < 1) return;
  MultiplyStats(equip, kAllStats, kCurseFactor);
  for (EquipOption& option : equip._options) option._value = Times(kCurseFactor, option._value);
  for (RuneOption& rune : equip._rune_options) rune._value = Times(kCurseFactor, rune._value);
}

// Each value is cut down to whole units before subtracting, so small differences vanish. In
// thousandths, 2900 and 2100 give 2 - 2 = 0, but 3000 and 2900 give 1000. The texts use 0 as the
// sign that a reduced value need not be shown.
int32_t ItemTool::SubtractionOption(EEquipOption option, int32_t first, int32_t second) {
  switch (ScaleOf(option)) {
    case OptionScale::Thousandths: return (first / 1000 - second / 1000) * 1000;
    case OptionScale::Rate: return (first / 10 - second / 10) * 10;
    case OptionScale::Points: return first - second;
    default: return 0;
  }
}
