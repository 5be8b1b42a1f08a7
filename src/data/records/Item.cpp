/*
 * Reads and writes the options of an item and moves items between slots. ReadRest and WriteRest
 * use the same keys and rarity words, so a change to one needs the same change in the other. The
 * slot methods work on the contents of a slot, and a swap that is refused returns false with both
 * sides untouched.
 */
#include "records/Item.h"

#include "core/EditorDebug.h"
#include "data/records/ItemOptions.h"
#include "data/records/RecordReader.h"

// The words are matched and written exactly as spelled here; note that Set stands for Epic.
static constexpr std::pair<std::string_view, EEquipRarity> kRarityWords[] = {
    {"Common", EEquipRarity::Common}, {"Excellent", EEquipRarity::Excellent}, {"Rare", EEquipRarity::Rare},
    {"Set", EEquipRarity::Epic},      {"Legend", EEquipRarity::Legend},       {"Acient", EEquipRarity::Ego}};

// Text that is not JSON, or is JSON but not a map, leaves the fields at their defaults.
DBGame_tb_item_option::DBGame_tb_item_option(std::string_view json) {
  const std::optional<engine::Value> value = engine::ReadJson(json);
  if (value && value->Map()) ParseDic(*value->Map());
}

DBGame_tb_item_option::DBGame_tb_item_option(const DBGame_tb_item_option& other) {
  *this = other;
  // Comes after the assignment, which would otherwise overwrite it. The copy gets its own lists,
  // so adding or removing an option leaves the other item alone, but the entries in them are still
  // shared. A null list becomes an empty one.
  options =
      other.options ? std::make_shared<ItemRandomOptionList>(*other.options) : std::make_shared<ItemRandomOptionList>();
  produce_options = other.produce_options ? std::make_shared<ItemProduceOptionList>(*other.produce_options)
                                          : std::make_shared<ItemProduceOptionList>();
}

void DBGame_tb_item_option::ReadRest(const engine::ValueMap& dic) {
  if (dic.empty()) return;
  // An item whose options do not mention the seal counts as sealed.
  if (!Holds(dic, "sealed")) is_sealed = true;
  rarity = ValueOf<EEquipRarity>(kRarityWords, TextOf(dic, "rarity"));
  // The three lists take the same map, and each picks out its own key.
  options = std::make_shared<ItemRandomOptionList>(&dic);
  produce_options = std::make_shared<ItemProduceOptionList>(&dic);
  runes = std::make_shared<DBRuneOptionList>(&dic);
}

void DBGame_tb_item_option::WriteRest(engine::ValueMap& dic) const {
  if (rarity != EEquipRarity::None) dic["rarity"] = WordOf(kRarityWords, rarity);
  const auto write = [&](const char* key, const auto& list) {
    engine::ValueList values;
    for (const auto& option : list) {
      engine::ValueMap entry;
      // An option without a row is written without an id but keeps its value; reading it back then
      // finds no id and logs nothing.
      if (option->_tableInfo) entry["id"] = option->_tableInfo->_key;
      entry["value"] = option->_value;
      // Only rune entries have this field, so the line is compiled for their list alone.
      if constexpr (requires { option->_rune; }) entry["rune"] = option->_rune;
      values.emplace_back(std::move(entry));
    }
    dic[key] = std::move(values);
  };
  if (options) write("options", options->options);
  if (produce_options) write("produce_options", produce_options->produceOptions);
  if (runes) write("runes", runes->options);
}

// ---- Slots ----

void DBGame_tb_player_inventory::Consume(int32_t count) {
  // Asking for more than there is logs an error and takes nothing.
  if (item_count < count) return EditorDebug::LogError("wrong consume. id = " + std::to_string(id));
  item_count -= count;
  // The last one also clears the options and the vested mark, so an empty slot carries nothing
  // over to the next item.
  if (item_count == 0) Discard();
}

void DBGame_tb_player_inventory::Discard() {
  item_id = item_count = 0;
  item_options = nullptr;
  vested = false;
}

// A template because bag and equipment slots are different types with the same four fields. Only
// these change places; the lock and the id stay with the slot.
template <class A, class B>
static bool SwapItems(A* lhs, B* rhs) {
  if (!lhs || !rhs) return false;
  std::swap(lhs->item_id, rhs->item_id);
  std::swap(lhs->item_count, rhs->item_count);
  std::swap(lhs->item_options, rhs->item_options);
  std::swap(lhs->vested, rhs->vested);
  return true;
}

bool DBGame_tb_player_inventory::Swap(DBGame_tb_player_inventory* lhs, DBGame_tb_player_inventory* rhs) {
  if ((lhs && lhs->locked) || (rhs && rhs->locked)) return false;
  return SwapItems(lhs, rhs);
}

// Only the bag side is checked for a lock.
bool DBGame_tb_player_inventory::Swap(DBGame_tb_player_inventory* lhs, DBGame_tb_player_equipment* rhs) {
  return !(lhs && lhs->locked) && SwapItems(lhs, rhs);
}

bool DBGame_tb_player_quickslot::Swap(DBGame_tb_player_quickslot* lhs, DBGame_tb_player_quickslot* rhs) {
  if (!lhs || !rhs) return false;
  std::swap(lhs->in_equipments, rhs->in_equipments);
  std::swap(lhs->in_inventory, rhs->in_inventory);
  std::swap(lhs->item_id, rhs->item_id);
  return true;
}
