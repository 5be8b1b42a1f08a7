#pragma once
#include "data/tables/TableIndex.h"
#include "engine/value/DateTime.h"
#include "engine/value/Value.h"

// What the servers tell the game, row by row: plain records that screens and rules share and change in place.
// A newer reply replaces a record whole, so whoever shows one holds it by its shared pointer.
//
// tools/schemac writes them from schema/records. Each can be read from a reply's map, where none leaves
// everything as it is, and written as such a map. What this takes beyond the plain fields stands in
// this folder, in the source of the schema file's name.

// Records by the number that finds them, in the order in which they came.
template <class Record>
class RecordMap {
 public:
  using Entry = std::pair<int32_t, std::shared_ptr<Record>>;

  size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }

  // None when there is no such record.
  std::shared_ptr<Record> Find(int32_t key) const {
    const uint32_t place = _places.Find(key);
    return place == TableIndex::kNone ? nullptr : _entries[place].second;
  }
  // A record that takes the place of another keeps its position.
  void Set(int32_t key, std::shared_ptr<Record> record) {
    if (_places.Add(key, static_cast<uint32_t>(_entries.size()))) {
      _entries.emplace_back(key, std::move(record));
    } else {
      _entries[_places.Find(key)].second = std::move(record);
    }
  }
  bool Remove(int32_t key) {
    if (std::erase_if(_entries, [key](const Entry& entry) { return entry.first == key; }) == 0) return false;
    _places.Clear();
    for (uint32_t place = 0; place < _entries.size(); ++place) _places.Add(_entries[place].first, place);
    return true;
  }
  void Clear() { *this = {}; }

 private:
  std::vector<Entry> _entries;
  TableIndex _places;
};
