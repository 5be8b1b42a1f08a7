/*
 * Works out the progress of single items and of their groups in the collection book. For an item,
 * its type picks one of the step tables through kTables, and the steps below its level are paid
 * off from the count collected so far. For a group, the rows of Table_Encyclopedia_Main give the
 * experience needed to leave a level and the bonus it brings. Level 999 is the ceiling, and the
 * functions that ask for the next level, for levelling up or for the gauge treat it apart.
 */
#include "data/lookups/Collection.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "tables/Item.h"

namespace {

using Steps = std::vector<const CollectionStepRow*>;

// The steps of an item in one of the step tables.
template <class Table>
Steps StepsIn(int32_t item_id) {
  // Each table gets its own static index, because every instantiation of the template has its own.
  static RowGroups<Table, &CollectionStepRow::_item_id> items;
  const auto& steps = items[item_id];
  return {steps.begin(), steps.end()};
}

// An item has a row for each of its steps. The set lets only its first row through, so the items
// keep the order of the table.
template <class Table>
std::vector<int32_t> ItemsIn() {
  std::vector<int32_t> items;
  std::unordered_set<int32_t> seen;
  for (const auto* row : Table::_list) {
    if (seen.insert(row->_item_id).second) items.push_back(row->_item_id);
  }
  return items;
}

// Function pointers hide which table is behind an item type, so tables of different row types fit
// in one array. To collect another kind of item, add its step table to kTables.
struct StepTable {
  EItemType type;
  Steps (*steps_of)(int32_t item_id);
  std::vector<int32_t> (*items)();
};
template <class Table>
constexpr StepTable For(EItemType type) {
  return {type, StepsIn<Table>, ItemsIn<Table>};
}
constexpr StepTable kTables[] = {
    For<Table_Encyclopedia_Weapon>(EItemType::Weapon),     For<Table_Encyclopedia_Helm>(EItemType::Helm),
    For<Table_Encyclopedia_Armor>(EItemType::Armor),       For<Table_Encyclopedia_Glove>(EItemType::Gloves),
    For<Table_Encyclopedia_Shoes>(EItemType::Shoes),       For<Table_Encyclopedia_Necklace>(EItemType::Necklace),
    For<Table_Encyclopedia_Earring>(EItemType::Earring),   For<Table_Encyclopedia_Ring>(EItemType::Ring),
    For<Table_Encyclopedia_Material>(EItemType::Material), For<Table_Encyclopedia_Skillbook>(EItemType::SkillBook)};

const StepTable* FindTable(EItemType type) {
  // Booty has no table of its own; its steps are among those of the materials.
  if (type == EItemType::Booty) type = EItemType::Material;
  for (const StepTable& table : kTables) {
    if (table.type == type) return &table;
  }
  return nullptr;
}

// The text that names a kind of bonus, 0 for none.
int32_t NameOfBonus(int32_t kind) {
  static const std::map<std::string_view, int32_t> kNames = {{"attack", 1604 /* Attack */},
                                                             {"accuracy", 1607 /* Accuracy */},
                                                             {"dodchance", 1614 /* Dodge */},
                                                             {"crichance", 1608 /* Critical Chance */},
                                                             {"criDodChance", 1615 /* Critical Evasion */},
                                                             {"def_phy", 1612 /* Physical Defence */},
                                                             {"def_mag", 1613 /* Magic Defence */},
                                                             {"hp", 1619 /* HP */},
                                                             {"mp", 1621 /* MP */}};
  // A missing effect row and an effect that the map doesn't know both end in 0, which BonusOf
  // turns into a bonus without a name.
  const auto* effect = RowOf<Table_Encyclopedia_Effect>(kind);
  const auto name = kNames.find(effect ? std::string_view(effect->_effect) : "");
  return name == kNames.end() ? 0 : name->second;
}

}  // namespace

std::vector<int32_t> CollectibleItems(EItemType type) {
  const StepTable* table = FindTable(type);
  return table ? table->items() : std::vector<int32_t>();
}

// The count is a running total that claiming doesn't lower, so the needs of the earlier steps are
// taken off it. If steps 1 to 3 need 5, 10 and 20, an item at level 3 with 22 collected has 22 - 5
// - 10 = 7 of 20. When no step matches the level, is_complete keeps its default of true and need
// stays 0.
CollectionStep CurrentStep(const DBGame_tb_player_collection_item& item) {
  const auto* base = RowOf<Table_Item_Base>(item.item_id);
  const StepTable* table = base ? FindTable(base->_item_type) : nullptr;
  CollectionStep current;
  if (!table) return current;
  current.have = item.collection_count;
  for (const CollectionStepRow* step : table->steps_of(item.item_id)) {
    // Every step is visited, so the result doesn't depend on the order of the rows.
    if (step->_step < item.level) current.have -= step->_need_count;
    if (step->_step != item.level) continue;
    current.need = step->_need_count;
    current.is_complete = false;
    current.exp = step->_get_exp;
  }
  return current;
}

const CollectionLevel* FindCollectionLevel(EItemType group, int32_t level) {
  static RowGroups<Table_Encyclopedia_Main, &CollectionLevel::_group> groups;
  for (const CollectionLevel* row : groups[group]) {
    if (row->_level == level) return row;
  }
  return nullptr;
}

const CollectionLevel* NextCollectionLevel(const DBGame_tb_player_collection_stat& group) {
  if (group.level == kHighestCollectionLevel) return nullptr;
  const CollectionLevel* next = FindCollectionLevel(group.item_type, group.level + 1);
  // Levels may end well before 999. If the last ordinary row is 30, the level after 30 is the row
  // of 999.
  return next ? next : FindCollectionLevel(group.item_type, kHighestCollectionLevel);
}

bool CanLevelUp(const DBGame_tb_player_collection_stat& group) {
  const CollectionLevel* level = FindCollectionLevel(group.item_type, group.level);
  // The experience needed stands in the row of the level to be left, not in that of the level to
  // be reached.
  return level && group.level != kHighestCollectionLevel && group.exp >= level->_need_exp;
}

// Experience isn't reset on a new level, so the gauge runs from the threshold of the level before
// to that of this one. With thresholds 100 and 300, 150 experience gives 50 / 200 = 0.25. A group
// without a row for its level shows a full gauge, like one at the highest level.
float CollectionGauge(const DBGame_tb_player_collection_stat& group) {
  const CollectionLevel* level = FindCollectionLevel(group.item_type, group.level);
  if (!level || group.level == kHighestCollectionLevel) return 1;
  const CollectionLevel* before = FindCollectionLevel(group.item_type, group.level - 1);
  const int32_t start = before ? before->_need_exp : 0;
  // Equal or falling thresholds would divide by zero or turn the gauge round.
  if (level->_need_exp <= start) return 1;
  // Experience can pass the threshold before the level is raised, hence the clamp.
  return std::clamp(static_cast<float>(group.exp - start) / static_cast<float>(level->_need_exp - start), 0.0f, 1.0f);
}

CollectionBonus BonusOf(const DBGame_tb_player_collection_stat& group) {
  // The name comes from the row of level 1, so a group still at level 0 can show which bonus it
  // will give, with a value of 0.
  const CollectionLevel* first = FindCollectionLevel(group.item_type, 1);
  const CollectionLevel* level = group.level == 0 ? nullptr : FindCollectionLevel(group.item_type, group.level);
  if (!first) return {};
  const int32_t name = NameOfBonus(first->_effect);
  return {name == 0 ? "" : TableManager::GetString(name), level ? level->_value : 0};
}

std::vector<CollectionBonus> BonusesOf(const std::vector<std::shared_ptr<DBGame_tb_player_collection_stat>>& groups) {
  std::vector<CollectionBonus> bonuses;
  for (const auto& group : groups) {
    const CollectionBonus bonus = BonusOf(*group);
    if (bonus.name.empty()) continue;
    // Bonuses are matched by their text, not by their kind. Two groups that give 10 and 5 of the
    // same name become one entry of 15, at the place of the first.
    const auto same = std::find_if(bonuses.begin(), bonuses.end(),
                                   [&](const CollectionBonus& other) { return other.name == bonus.name; });
    if (same == bonuses.end()) {
      bonuses.push_back(bonus);
    } else {
      same->value += bonus.value;
    }
  }
  return bonuses;
}
