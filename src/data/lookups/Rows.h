#pragma once
#include <mutex>

#include "core/EditorDebug.h"
#include "data/tables/TableList.h"
#include "engine/core/Random.h"

// How the look-ups of this folder find rows. They take what they need to know as arguments and change
// nothing. Where a row is missing they say so in the log and give the empty answer.

// None, with a line in the log, when the table has no such row.
template <class Table, class Key>
const typename Table::Values* RowOf(Key key) {
  const auto* row = Table::GetItem(key);
  if (!row) {
    EditorDebug::LogError(std::string(Table::kName) + " not found(key = " + std::to_string(static_cast<int32_t>(key)) +
                          ")");
  }
  return row;
}

// The rows of a table by the value of a column that is not their key, in file order.
//
//   RowGroups<Table_Perk, &Table_Perk::Values::_group> g_perks;
//   for (const auto* perk : g_perks[tree]) ...
template <class Table, auto kColumn>
class RowGroups {
 public:
  using Row = typename Table::Values;
  using Rows = std::vector<const Row*>;
  using Value = std::remove_cvref_t<decltype(std::declval<Row>().*kColumn)>;

  // Good until the table is read again.
  const Rows& operator[](const Value& value) {
    const std::lock_guard lock(_mutex);  // the local server asks on its own thread
    if (_changes != Table::_list.Changes()) Sort();
    const auto group = _groups.find(value);
    return group == _groups.end() ? _none : group->second;
  }
  const Row* First(const Value& value) {
    const Rows& rows = (*this)[value];
    return rows.empty() ? nullptr : rows.front();
  }

 private:
  void Sort() {
    _groups.clear();
    for (const Row* row : Table::_list) _groups[row->*kColumn].push_back(row);
    _changes = Table::_list.Changes();
  }

  std::mutex _mutex;
  std::unordered_map<Value, Rows> _groups;
  Rows _none;
  uint64_t _changes = 0;
};

// One of `items` at random, each as likely; an empty one when there are none.
template <class T>
T DrawOne(const std::vector<T>& items, engine::Random& random) {
  return items.empty() ? T() : items[random.Below(items.size())];
}

// One of `rows`, as likely as the weight in `column` says; none when they weigh nothing.
template <class Rows, class Row>
const Row* DrawByWeight(const Rows& rows, int32_t Row::*column, engine::Random& random) {
  int64_t total = 0;
  for (const Row* row : rows) total += std::max(row->*column, 0);
  if (total <= 0) return nullptr;
  auto left = static_cast<int64_t>(random.Below(static_cast<uint64_t>(total)));
  for (const Row* row : rows) {
    left -= std::max(row->*column, 0);
    if (left < 0) return row;
  }
  return nullptr;
}
