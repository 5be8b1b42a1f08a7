// What kind an item is, who may wear it, and what legends give.
#include "data/PlayedHero.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Tools.h"
#include "data/tables/TableManager.h"
#include "engine/core/Log.h"
#include "game/combat/HeroStatus.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Slot.h"
#include "records/Player.h"

namespace {

// Both ends belong to the range.
struct KeyRange {
  int32_t first, last;
};

bool IsIn(int32_t key, std::initializer_list<KeyRange> ranges) {
  return std::ranges::any_of(ranges, [key](KeyRange range) { return key >= range.first && key <= range.last; });
}

bool IsOneOf(EItemType type, std::initializer_list<EItemType> types) {
  return std::ranges::find(types, type) != types.end();
}

// Looks only at the rule for the key, not at the item's type. A caller for whom the type matters
// has to check it first, as IsUsable does.
bool IsToolFor(int32_t key, std::initializer_list<ToolUse> uses) {
  return std::ranges::find(uses, RuleOfTool(key).use) != uses.end();
}

// An unknown key gives `None`, which none of the lists below contain, so the checks built on them
// answer false.
EItemType TypeOfKey(int32_t key) {
  const Table_Item_Base::Values* row = ItemTool::FindItem(key);
  return row ? row->_item_type : EItemType::None;
}

// The values go by position, with int before dex and con before wis, so the order must match that
// of SixStats.
SixStats StatsOf(const HeroStatus& status) {
  return {status._str, status._int, status._dex, status._con, status._wis, status._luk};
}

// Null without a selected hero or without its stat record. The callers differ in what they make of
// that: IsAbleToEquipForPlayer lets the item pass, CanIWearingThis_Level refuses it.
const DBGame_tb_player_stat* StatOfSelectedHero() {
  auto* hero = HeroOrNull();
  return hero ? hero->stat.get() : nullptr;
}

}  // namespace

// ---- Kinds ----

const Table_Item_Base::Values* ItemTool::FindItem(int32_t key) {
  const Table_Item_Base::Values* row = Table_Item_Base::GetItem(key);
  if (!row) engine::LogError("game", "Table_Item_Base key is null(" + std::to_string(key) + ")");
  return row;
}

bool ItemTool::CheckItemType(int32_t key, EItemType type) {
  const Table_Item_Base::Values* row = FindItem(key);
  return row && row->_item_type == type;
}

bool ItemTool::IsWeapon(int32_t key) { return CheckItemType(key, EItemType::Weapon); }
bool ItemTool::IsDefenceStuff(int32_t key) {
  return IsOneOf(TypeOfKey(key), {EItemType::Helm, EItemType::Armor, EItemType::Gloves, EItemType::Shoes});
}
bool ItemTool::IsAccessory(int32_t key) { return IsAccessory(TypeOfKey(key)); }
// Relies on the order of the enumerators: a type put between Necklace and Ring becomes an
// accessory, and equipment as well.
bool ItemTool::IsAccessory(EItemType type) { return type >= EItemType::Necklace && type <= EItemType::Ring; }
bool ItemTool::IsEquipItem(int32_t key) { return IsEquipItem(TypeOfKey(key)); }
bool ItemTool::IsEquipItem(EItemType type) {
  return type >= EItemType::Weapon && type <= EItemType::Ring && type != EItemType::Pants;
}

bool ItemTool::IsFoodOrPotion(int32_t key) { return IsOneOf(TypeOfKey(key), {EItemType::Food, EItemType::Potion}); }
// Narrower than it sounds: food, scrolls and gift boxes give false.
bool ItemTool::IsConsumable(int32_t key) {
  return IsOneOf(TypeOfKey(key), {EItemType::Material, EItemType::Potion, EItemType::Tool, EItemType::Ore});
}
bool ItemTool::IsGiftBox(int32_t key) {
  // Asks the table directly instead of FindItem, so an unknown key leaves no line in the log.
  const Table_Item_Base::Values* row = Table_Item_Base::GetItem(key);
  return row && row->_item_type == EItemType::GiftBox;
}

bool ItemTool::IsUsable(int32_t key) {
  const EItemType type = TypeOfKey(key);
  // Tools count as usable unless their rule is one of these three. Maps and remedies may still go
  // into a quick slot, see IsAbleToRegQuickSlot.
  if (type == EItemType::Tool) return !IsToolFor(key, {ToolUse::None, ToolUse::Map, ToolUse::Remedy});
  return IsOneOf(type, {EItemType::Potion, EItemType::GiftBox});
}
bool ItemTool::IsUsableOnInventoryWindow(int32_t key) {
  // FindItem comes first, so an unknown key is logged and ends here before the tool rules are
  // asked.
  return FindItem(key) && (IsToolFor(key, {ToolUse::NewName, ToolUse::Boost, ToolUse::Megaphone}) || IsGiftBox(key));
}
bool ItemTool::IsBoostItem(int32_t key) { return FindItem(key) && IsToolFor(key, {ToolUse::Boost}); }
// Three types are accepted whatever their key; anything else has to be one of the three tools.
bool ItemTool::IsAbleToRegQuickSlot(const Table_Item_Base::Values& item) {
  return IsOneOf(item._item_type, {EItemType::Potion, EItemType::Food, EItemType::Scroll}) ||
         IsToolFor(item._key, {ToolUse::LanternOil, ToolUse::Map, ToolUse::Remedy});
}

bool ItemTool::IsRune(int32_t key) { return IsIn(key, {{7001, 7017}}); }
bool ItemTool::IsProtectItem(int32_t key) { return key == 1377; }
// Covers the three ranges below, which split it into threes: 1368 to 1370 for weapons, 1371 to
// 1373 for defence, 1374 to 1376 for accessories. They have to change together.
bool ItemTool::IsChanceUpItem(int32_t key) { return IsIn(key, {{1368, 1376}}); }
bool ItemTool::IsWeaponChanceUpItem(int32_t key) { return IsIn(key, {{1368, 1370}}); }
bool ItemTool::IsDefenceChanceUpItem(int32_t key) { return IsIn(key, {{1371, 1373}}); }
bool ItemTool::IsAccessoryChanceUpItem(int32_t key) { return IsIn(key, {{1374, 1376}}); }

// ---- Who may wear what ----

bool ItemTool::IsAbleToEquip(const Table_Item_Base::Values& item, const HeroStatus* status) {
  return IsEquipItem(item._item_type) && (!status || MeetsNeeds(item, StatsOf(*status)));
}

bool ItemTool::IsAbleToEquip(int32_t key, const HeroStatus* status) {
  const Table_Item_Base::Values* row = FindItem(key);
  return row && IsAbleToEquip(*row, status);
}

bool ItemTool::IsAbleToEquipForPlayer(const Table_Item_Base::Values& item, const HeroStatus* status) {
  // Without a status the class check runs with `None`, while the check of the stat points is left
  // out.
  return IsForClass(item._key, static_cast<int32_t>(status ? status->pClass() : EClass::None)) &&
         IsAbleToEquip(item, status);
}

bool ItemTool::IsAbleToEquipForPlayer(const Table_Item_Base::Values& item, EClass heroClass) {
  const DBGame_tb_player_stat* stat = StatOfSelectedHero();
  // Without a stat record only the class and the type decide.
  return IsForClass(item._key, static_cast<int32_t>(heroClass)) && IsEquipItem(item._item_type) &&
         (!stat || MeetsNeeds(item, StatsOf(*stat)));
}

bool ItemTool::CanIWearingThis_Stat(const HeroStatus& status, const Slot& slot) {
  // An empty slot, or an item without a row, gives false.
  return slot._itemInfo && slot._itemInfo->_baseInfo && MeetsNeeds(*slot._itemInfo->_baseInfo, StatsOf(status));
}

bool ItemTool::CanIWearingThis_Level(const Table_Item_Base::Values& item) {
  // Only keys from 11000 to 20000 have their level checked. Key 7001 passes even with no hero
  // selected, while 11000 then fails.
  if (!IsIn(item._key, {{11000, 20000}})) return true;
  const DBGame_tb_player_stat* stat = StatOfSelectedHero();
  return stat && stat->level >= item._equip_level;
}

// ---- Legends ----

std::vector<ItemTool::EquipBuff> ItemTool::GetEquipBuffs(std::span<const std::shared_ptr<EquipInfo>> equips) {
  constexpr size_t kMostBuffs = 30;
  std::vector<EquipBuff> buffs;
  std::vector<int32_t> sets;  // of each legend
  for (const auto& equip : equips) {
    // A legend past the limit is skipped altogether, so it does not count towards its set either.
    if (!equip || !equip->_legendInfo || equip->_is_sealed || buffs.size() == kMostBuffs) continue;
    sets.push_back(equip->GetSetKey());
    buffs.push_back({equip->_legendInfo->_buff, LegendParameters(*equip->_legendInfo, equip->_reinforce)});
  }

  for (const int32_t& set_id : sets) {
    // Compares addresses to handle each set once: in {3, 3, 5} the search for the second 3 finds
    // the first, so the second is passed over. The loop variable has to be a reference for this,
    // as a copy would have an address of its own.
    const bool is_first_of_set = &*std::ranges::find(sets, set_id) == &set_id;
    // With two legends in set 3, the list {3, 3, 5} counts 2 of 2 and completes it; a single 3
    // would not.
    if (!is_first_of_set || std::ranges::count(sets, set_id) != std::ssize(LegendsOfSet(set_id))) continue;
    const auto* set = Table_Item_LegendOption_Set::GetItem(set_id);
    // Set buffs share the limit, so 30 legend buffs leave no room for them. Their parameters do
    // not depend on reinforcement, unlike those of a single legend.
    if (set && buffs.size() < kMostBuffs) buffs.push_back({set->_buff, set->_buff_p});
  }
  return buffs;
}

std::vector<int32_t> ItemTool::GetSetItems(int32_t set_id) {
  std::vector<int32_t> keys;
  for (const LegendOption* legend : LegendsOfSet(set_id)) keys.push_back(legend->_key);
  return keys;
}

std::vector<std::string> ItemTool::GetSetItemNames(int32_t set_id) {
  std::vector<std::string> names;
  // Walks the same list as GetSetItems, so a name stands at the same index as its key.
  for (const LegendOption* legend : LegendsOfSet(set_id)) names.push_back(TableManager::GetItemName(legend->_key));
  return names;
}
