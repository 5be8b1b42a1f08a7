/*
 * Builds the option lists of an item from its option map. Each list reads its own key, and each
 * entry reads its numbers and then looks up its table row through FindOption. A null map leaves a
 * list empty and an entry at its defaults.
 */
#include "data/records/ItemOptions.h"

#include "core/EditorDebug.h"
#include "data/records/RecordReader.h"

namespace {

// The row of an option, with a word to the log when there is none.
const Table_Item_Equipment_RandOption::Values* FindOption(const engine::ValueMap& dic, int32_t value,
                                                          std::string_view where) {
  const engine::Value* id = dic.Find("id");
  // An entry without an id is no error and gives no row silently; an id that the table lacks is
  // logged, unless `where` is blank.
  if (!id || id->IsNothing()) return nullptr;
  const auto* row = Table_Item_Equipment_RandOption::GetItem(AsInt32(*id));
  if (!row && !where.empty()) {
    EditorDebug::LogError(std::string(where) + " id is null : " + id->ToText() + " / value = " + std::to_string(value));
  }
  return row;
}

}  // namespace

ItemRandomOption::ItemRandomOption(const engine::ValueMap* dic) {
  if (!dic) return;
  RecordReader reader(*dic);
  reader("value", _value);
  // Comes after the value is read, because the log line shows it.
  _tableInfo = FindOption(*dic, _value, "Table_Item_Equipment_RandOption");
}

ItemRandomOptionList::ItemRandomOptionList(const engine::ValueMap* dic) {
  if (!dic) return;
  RecordReader reader(*dic);
  reader("options", options);
}

ItemProduceOptionList::ItemProduceOptionList(const engine::ValueMap* dic) {
  if (!dic) return;
  RecordReader reader(*dic);
  reader("produce_options", produceOptions);
}

DBRuneOption::DBRuneOption(const engine::ValueMap* dic) {
  if (!dic) return;
  RecordReader reader(*dic);
  reader("rune", _rune);
  reader("value", _value);
  constexpr int32_t kRuneWithoutOption = 7016;
  // Needs the rune to be read already: for 7016 the blank name keeps a missing row out of the log.
  _tableInfo = FindOption(*dic, _value, _rune == kRuneWithoutOption ? "" : "Table_Item_rune_RandOption");
}

DBRuneOptionList::DBRuneOptionList(const engine::ValueMap* dic) {
  if (!dic) return;
  RecordReader reader(*dic);
  reader("runes", options);
}

bool DBRuneOptionList::HasRune(int32_t rune_id) const {
  return std::any_of(options.begin(), options.end(), [&](const auto& option) { return option->_rune == rune_id; });
}

int32_t DBRuneOptionList::Cost() const {
  static constexpr std::array kCosts = {0, 0, 1, 1, 1, 0, 0, 0, 0, 0, 3, 7, 0, 1, 8, 4, 15};  // of runes 7001 to 7017
  int32_t sum = 0;
  for (const auto& option : options) {
    // The place in the table is the id less 7001, so 7012 has place 11 and costs 7. The wider type
    // keeps the subtraction from overflowing for very low ids.
    const int64_t place = int64_t{option->_rune} - 7001;
    // A rune outside the table adds 999.
    sum += place >= 0 && place < std::ssize(kCosts) ? kCosts[static_cast<size_t>(place)] : 999;
  }
  return sum;
}
