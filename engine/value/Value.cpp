/*
 * Implements a map that keeps its entries in the order they were added, and the conversions of
 * `Value`. The entries lie in one vector; beyond a few keys a hash table beside it leads from a
 * key to its position. A slot stores the position plus one, so 0 marks a free slot. Lookups by key
 * go through `Position`, and whatever changes positions has to bring the table in line.
 */
#include "engine/value/Value.h"

#include <bit>

#include "engine/value/Numbers.h"

namespace engine {
namespace {

constexpr size_t kFewKeys = 8;  // up to here a plain search beats the hash table

uint32_t Hash(std::string_view key) { return static_cast<uint32_t>(std::hash<std::string_view>()(key)); }

}  // namespace

ValueMap::ValueMap() = default;
ValueMap::ValueMap(ValueMap&& other) noexcept = default;
ValueMap::~ValueMap() = default;

ValueMap::ValueMap(std::initializer_list<Entry> entries) {
  Reserve(entries.size());
  for (const Entry& entry : entries) (*this)[entry.key] = entry.value;
}

// The table holds positions and no pointers, so a plain copy of it fits the copied entries.
ValueMap::ValueMap(const ValueMap& other)
    : _entries(other._entries), _slots(other._slots ? new std::vector<Slot>(*other._slots) : nullptr) {}

ValueMap& ValueMap::operator=(ValueMap other) noexcept {
  _entries.swap(other._entries);
  _slots.swap(other._slots);
  return *this;
}

// The position of `key`, or the number of entries when it is missing.
size_t ValueMap::Position(std::string_view key) const {
  if (!_slots) {
    size_t position = 0;
    while (position < _entries.size() && _entries[position].key != key) ++position;
    return position;
  }
  const std::vector<Slot>& slots = *_slots;
  const uint32_t hash = Hash(key);
  // The table size is a power of two, so the mask does the work of a remainder. The table is at
  // most half full, so the search meets a free slot and ends.
  const size_t mask = slots.size() - 1;
  for (size_t place = hash & mask; slots[place].entry != 0; place = (place + 1) & mask) {
    if (slots[place].hash == hash && _entries[slots[place].entry - 1].key == key) return slots[place].entry - 1;
  }
  return _entries.size();
}

// The key must not be in the table yet, as no equal one is looked for, and `_entries` must already
// hold it.
void ValueMap::Index(size_t position) {
  std::vector<Slot>& slots = *_slots;
  const uint32_t hash = Hash(_entries[position].key);
  const size_t mask = slots.size() - 1;
  size_t place = hash & mask;
  while (slots[place].entry != 0) place = (place + 1) & mask;
  slots[place] = {hash, static_cast<uint32_t>(position + 1)};
}

// Makes the hash table anew with room for `capacity` keys, at most half full.
void ValueMap::Reindex(size_t capacity) {
  _slots.reset();
  if (capacity <= kFewKeys) return;
  // Nine keys ask for 18 slots and get 32, the next power of two. `capacity` must cover the
  // present entries.
  _slots = std::make_unique<std::vector<Slot>>(std::bit_ceil(capacity * 2));
  for (size_t position = 0; position < _entries.size(); ++position) Index(position);
}

const Value* ValueMap::Find(std::string_view key) const {
  const size_t position = Position(key);
  return position < _entries.size() ? &_entries[position].value : nullptr;
}

Value* ValueMap::Find(std::string_view key) {
  return const_cast<Value*>(static_cast<const ValueMap*>(this)->Find(key));
}

const ValueMap* ValueMap::FindMap(std::string_view key) const {
  const Value* value = Find(key);
  return value ? value->Map() : nullptr;
}

const ValueList* ValueMap::FindList(std::string_view key) const {
  const Value* value = Find(key);
  return value ? value->List() : nullptr;
}

Value& ValueMap::operator[](std::string_view key) {
  const size_t position = Position(key);
  if (position < _entries.size()) return _entries[position].value;
  _entries.push_back({std::string(key), {}});
  // Without an earlier `Reserve`, the ninth key makes a table for 18, which has 64 slots and lasts
  // until the 33rd key; asking for twice the room keeps rebuilds rare.
  if (_entries.size() > (_slots ? _slots->size() / 2 : kFewKeys))
    Reindex(_entries.size() * 2);
  else if (_slots)
    Index(position);
  // The reference holds only until a key is added or removed, as the vector may then move its
  // entries.
  return _entries.back().value;
}

bool ValueMap::Remove(std::string_view key) {
  const size_t position = Position(key);
  if (position == _entries.size()) return false;
  _entries.erase(_entries.begin() + static_cast<ptrdiff_t>(position));
  // Later entries have moved down by one, so positions in the table no longer fit; it is built
  // anew, or dropped when eight keys or fewer are left.
  Reindex(_entries.size());
  return true;
}

void ValueMap::Clear() {
  _entries.clear();
  _slots.reset();
}

void ValueMap::Reserve(size_t count) {
  _entries.reserve(count);
  if (count > (_slots ? _slots->size() / 2 : kFewKeys)) Reindex(count);
}

// Order counts: the same keys and values added in another order are not equal.
bool ValueMap::operator==(const ValueMap& other) const { return _entries == other._entries; }

Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;
// The held types must match too: an Int 1 and a Double 1 differ.
bool Value::operator==(const Value& other) const { return _data == other._data; }

std::optional<double> Value::Number() const {
  switch (Kind()) {
    case ValueKind::Int: return static_cast<double>(*Int());
    case ValueKind::UInt: return static_cast<double>(*UInt());
    case ValueKind::Float: return std::get<float>(_data);
    case ValueKind::Double: return std::get<double>(_data);
    default: return std::nullopt;
  }
}

std::string Value::ToText() const {
  switch (Kind()) {
    case ValueKind::Bool: return *Bool() ? "True" : "False";
    case ValueKind::Int: return std::to_string(*Int());
    case ValueKind::UInt: return std::to_string(*UInt());
    case ValueKind::Float: return NumberText(std::get<float>(_data));
    case ValueKind::Double: return NumberText(std::get<double>(_data));
    case ValueKind::Text: return *Text();
    default: return {};
  }
}

}  // namespace engine
