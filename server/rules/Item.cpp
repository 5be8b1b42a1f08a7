/*
 * Makes items from the tables, with drawn properties for equipment, and opens boxes. MakePlainItem
 * lays the fixed base, over which MakeItem draws the variable properties and then lays the options
 * that a table prescribes. OpenBox picks rows by weight, fits the item to the opener and passes it
 * through MakeItem. An item has options exactly when MakePlainItem found it to be equipment, and
 * later steps go by that. Randomness comes from the Random handed in, so the number and order of
 * draws decide what comes out.
 */
#include "server/rules/Item.h"

#include "data/lookups/Equipment.h"
#include "data/lookups/Production.h"
#include "data/lookups/Rows.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Json.h"
#include "engine/value/Numbers.h"
#include "enums/Combat.h"
#include "server/World.h"
#include "tables/Item.h"
#include "tables/ItemBox.h"

namespace server {
namespace {

using OptionRow = Table_Item_Equipment_RandOption::Values;

constexpr int32_t kAsForged = 7;  // the condition that leaves the base values as they are
constexpr int32_t kFeelings = 20;

// Relies on the order of EItemType: Necklace and whatever follows it are accessories.
bool IsAccessory(const Table_Item_Base::Values& item) { return item._item_type >= EItemType::Necklace; }

// The lower of two draws is taken: for a bonus of 0 to 2 that is 0 in five cases of nine, 1 in
// three and 2 in one.
int32_t DrawOptionCount(engine::Random& random, EEquipRarity rarity) {
  const auto* rule = Table_Item_EquipmentGenerateRule_Rarity::GetItem(static_cast<int32_t>(rarity));
  if (!rule) return 0;
  const auto draw = [&] { return random.RangeInclusive(rule->_bonus_option_count_min, rule->_bonus_option_count_max); };
  return rule->_base_option_count + std::min(draw(), draw());  // many are rare
}

// The item must be equipment, as the row found is used without a check. Attack isn't drawn: it
// stays the range from minimum to maximum that MakePlainItem has set.
void DrawProperties(engine::Random& random, const Table_Item_Base::Values& item, DBGame_tb_item_option& options) {
  const Item_EquipmentRow& base = *FindEquipment(item._key);
  options.def_phy = random.RangeInclusive(base._phy_def_min, base._phy_def_max);
  options.def_mag = random.RangeInclusive(base._mag_def_min, base._mag_def_max);
  options.hp = random.RangeInclusive(base._hp_min, base._hp_max);
  options.mp = random.RangeInclusive(base._mana_min, base._mana_max);

  using Condition = Table_Item_Equipment_State::Values;
  // Accessories get a feeling from 1 to 20, other pieces a condition by weight. If no condition is
  // drawn, the one from MakePlainItem stays.
  if (IsAccessory(item))
    options.feeling = random.RangeInclusive(1, kFeelings);
  else if (const Condition* condition = DrawByWeight(Table_Item_Equipment_State::_list, &Condition::_weight, random))
    options.status = condition->_key;

  // A draw can give no option, so the count is an upper limit and not a promise.
  for (int32_t left = DrawOptionCount(random, item._rarity); left > 0; --left)
    if (auto option = DrawOption(random, item._key)) options.options->options.push_back(std::move(option));
  options.is_sealed = item._rarity == EEquipRarity::Legend;
}

// Replaces whole values by key and keeps the keys that the JSON doesn't name. Text that isn't a
// JSON object leaves the options as drawn.
void LayOver(DBGame_tb_item_option& options, std::string_view json) {
  const auto fixed = json.empty() ? std::nullopt : engine::ReadJson(json);
  if (!fixed || !fixed->Map()) return;
  engine::ValueMap all = options.ToMap();
  for (const auto& [key, value] : *fixed->Map()) all[key] = value;
  options = DBGame_tb_item_option(&all);
}

using BoxContents = std::vector<const BoxContentRow*>;

// The lambda captures nothing and so becomes a plain function pointer; that gives all the tables
// one type, as the map in ContentsOf needs.
template <class Table>
std::pair<std::string_view, BoxContents (*)()> BoxTable() {
  return {Table::kName, [] { return BoxContents(Table::_list.begin(), Table::_list.end()); }};
}

BoxContents ContentsOf(const std::string& table_name) {
  static const std::map kTables{
      BoxTable<Table_ItemBox_Giant>(),      BoxTable<Table_ItemBox_Gold>(),       BoxTable<Table_ItemBox_Halloween>(),
      BoxTable<Table_ItemBox_Hangawi>(),    BoxTable<Table_ItemBox_Legend>(),     BoxTable<Table_ItemBox_Magic>(),
      BoxTable<Table_ItemBox_Material_1>(), BoxTable<Table_ItemBox_Material_2>(), BoxTable<Table_ItemBox_Material_3>(),
      BoxTable<Table_ItemBox_Mine_1>(),     BoxTable<Table_ItemBox_Mine_2>(),     BoxTable<Table_ItemBox_Mine_3>(),
      BoxTable<Table_ItemBox_Mine_4>(),     BoxTable<Table_ItemBox_Mine_5>(),     BoxTable<Table_ItemBox_NewYear>(),
      BoxTable<Table_ItemBox_Normal>(),     BoxTable<Table_ItemBox_Silver>(),     BoxTable<Table_ItemBox_Warrior>(),
      BoxTable<Table_ItemBox_Wizard>(),     BoxTable<Table_ItemBox_Wooden>(),     BoxTable<Table_ItemBox_XMas>()};
  // The box rows name their table without the prefix, so "ItemBox_Gold" is looked up as
  // "Table_ItemBox_Gold". An unknown name gives no contents.
  const auto table = kTables.find("Table_" + table_name);
  return table == kTables.end() ? BoxContents() : table->second();
}

}  // namespace

engine::ValueMap Item::ToMap() const {
  engine::ValueMap map{{"item_id", id}, {"item_count", count}, {"vested", vested ? 1 : 0}};
  if (options) map["item_options"] = options->ToMap();
  return map;
}

bool IsEquipment(int32_t item_id) { return Table_Item_Base::GetItem(item_id) && FindEquipment(item_id); }

// Draws nothing: where the base has a range, defence, health and mana take its upper end. Anything
// but equipment comes back without options.
Item MakePlainItem(int32_t item_id, int32_t count) {
  if (!IsEquipment(item_id)) return {item_id, count};
  const Table_Item_Base::Values& item = *Table_Item_Base::GetItem(item_id);
  const Item_EquipmentRow& base = *FindEquipment(item_id);
  auto options = std::make_shared<DBGame_tb_item_option>(R"({"sealed": 0})");
  options->rarity = item._rarity;
  options->att_min_phy = base._phy_att_min;
  options->att_max_phy = base._phy_att_max;
  options->att_min_mag = base._mag_att_min;
  options->att_max_mag = base._mag_att_max;
  options->def_phy = base._phy_def_max;
  options->def_mag = base._mag_def_max;
  options->hp = base._hp_max;
  options->mp = base._mana_max;
  (IsAccessory(item) ? options->feeling : options->status) = kAsForged;
  options->rune_cost = UsualRuneCapacity(item._rarity);
  return {item_id, count, std::move(options)};
}

Item MakeItem(engine::Random& random, int32_t item_id, int32_t count, std::string_view fixed_options) {
  Item item = MakePlainItem(item_id, count);
  // Returns before any draw, so an item without options doesn't shift the results of those made
  // after it.
  if (!item.options) return item;
  DrawProperties(random, *Table_Item_Base::GetItem(item_id), *item.options);
  LayOver(*item.options, fixed_options);
  return item;
}

std::vector<Item> MakeItems(World& world, std::initializer_list<ItemCount> items) {
  std::vector<Item> made;
  for (const ItemCount& item : items)
    if (item.item_id != 0 && item.count > 0) made.push_back(MakeItem(world.random, item.item_id, item.count));
  return made;
}

std::shared_ptr<ItemRandomOption> DrawOption(engine::Random& random, int32_t item_id) {
  // The grouping by kind of equipment is static, so it is shared by all calls.
  static RowGroups<Table_Item_Equipment_RandOption, &OptionRow::_equip_type> kinds;
  const auto* item = Table_Item_Base::GetItem(item_id);
  const OptionRow* row = item ? DrawByWeight(kinds[item->_item_type], &OptionRow::_weight, random) : nullptr;
  if (!row) return nullptr;
  auto option = std::make_shared<ItemRandomOption>();
  option->_tableInfo = row;
  option->_value = DrawOptionValue(random, row->_key, item_id);
  return option;
}

// The lowest value grows with the item's level, the highest comes from HighestOptionValue. At
// level 20, with parameters 0, 0.5, 1, 2 and 1, the lowest is (0 + 20) * 0.5 to the power 1, plus
// 2, times 1, which is 12.
int32_t DrawOptionValue(engine::Random& random, int32_t option_id, int32_t item_id) {
  const OptionRow* row = Table_Item_Equipment_RandOption::GetItem(option_id);
  const auto* item = Table_Item_Base::GetItem(item_id);
  if (!row || !item) return 0;
  const int32_t highest = HighestOptionValue(option_id, item->_item_level).value_or(0);
  const float grown = std::pow((row->_min_p1 + static_cast<float>(item->_item_level)) * row->_min_p2, row->_min_p3);
  // An option that is counted in thousandths is worth a whole point at least.
  const int32_t lowest = engine::ToInt32(std::max(grown + row->_min_p4, 1.0f) * row->_min_p5);
  // Keeps the range in order when the formula exceeds the highest value: 12 against 9 always gives
  // 9.
  return random.RangeInclusive(std::min(lowest, highest), highest);
}

// A box can have several compartments, each with its own table and number of draws; the results go
// into one list.
std::vector<Item> OpenBox(engine::Random& random, int32_t box_item_id, Measure opener) {
  const std::string_view not_mine = opener.hero_class == static_cast<int32_t>(EClass::Knight)   ? "ItemBox_Wizard"
                                    : opener.hero_class == static_cast<int32_t>(EClass::Wizard) ? "ItemBox_Warrior"
                                                                                                : "";
  static RowGroups<Table_ItemBox_ItemCount, &Table_ItemBox_ItemCount::Values::_box_item_id> boxes;
  std::vector<Item> items;
  for (const auto* box : boxes[box_item_id]) {
    // A knight skips the wizard's compartment and a wizard the warrior's; other compartments are
    // open to both.
    if (box->_table_name == not_mine) continue;
    BoxContents contents = ContentsOf(box->_table_name);
    // A table can hold rows of other boxes, which must not take part in the draw by weight.
    std::erase_if(contents, [&](const BoxContentRow* row) { return row->_box_item_id != box_item_id; });
    // A drawn row of equipment leaves the pool unless it is the last. With two such rows and three
    // draws, the second row is given twice.
    for (int32_t left = box->_item_count; left > 0; --left)
      if (const BoxContentRow* drawn = DrawByWeight(contents, &BoxContentRow::_weight, random)) {
        // The id is fitted to the opener first, so that the properties are drawn for the piece he
        // really gets. The count is at least 1, even if the row's range allows 0.
        Item item = MakeItem(random, MadeToMeasure(drawn->_item_id, opener),
                             std::max(random.RangeInclusive(drawn->_count_min, drawn->_count_max), 1));
        // Nobody has worn it yet, so it may be better than forged, but not damaged.
        if (item.options) item.options->status = std::min(item.options->status, kAsForged);
        // A second piece like it would be of no use.
        if (item.options && contents.size() > 1) std::erase(contents, drawn);
        items.push_back(std::move(item));
      }
  }
  return items;
}

}  // namespace server
