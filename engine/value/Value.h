#pragma once

#include "engine/core/Bytes.h"

namespace engine {

class Value;
using ValueList = std::vector<Value>;

// Text keys with their values, in the order in which the keys were first set. Setting a key again replaces
// its value and keeps its place.
class ValueMap {
 public:
  struct Entry;

  ValueMap();
  ValueMap(std::initializer_list<Entry> entries);
  ValueMap(const ValueMap& other);
  ValueMap(ValueMap&& other) noexcept;
  ValueMap& operator=(ValueMap other) noexcept;
  ~ValueMap();

  size_t size() const;
  bool empty() const;
  const Entry* begin() const;
  const Entry* end() const;

  // None when the key is missing. Valid until the map changes.
  const Value* Find(std::string_view key) const;
  Value* Find(std::string_view key);
  bool Contains(std::string_view key) const { return Find(key) != nullptr; }
  // The map or list under `key`; none when the key is missing or holds something else.
  const ValueMap* FindMap(std::string_view key) const;
  const ValueList* FindList(std::string_view key) const;

  // The value under `key`; a missing key is added with nothing in it.
  Value& operator[](std::string_view key);
  bool Remove(std::string_view key);
  void Clear();
  void Reserve(size_t count);

  bool operator==(const ValueMap& other) const;

 private:
  // One place of the hash table: an entry's position from 1, 0 while it is free.
  struct Slot {
    uint32_t hash = 0, entry = 0;
  };

  size_t Position(std::string_view key) const;
  void Index(size_t position);
  void Reindex(size_t capacity);

  std::vector<Entry> _entries;
  std::unique_ptr<std::vector<Slot>> _slots;  // none while there are only a few keys
};

// The order is that of the alternatives inside `Value`.
enum class ValueKind : uint8_t { Nothing, Bool, Int, UInt, Float, Double, Text, Bytes, List, Map };

// One value of a server reply, a request or a JSON text, exactly as it came.
// It converts nothing: lenient readings ("5" as a number) belong to whoever needs them.
class Value {
 public:
  Value() = default;
  Value(bool value) : _data(value) {}
  template <std::integral T>
  Value(T value) : _data(static_cast<int64_t>(value)) {
    if (value > 0 && *Int() < 0) _data = static_cast<uint64_t>(value);
  }
  Value(float value) : _data(value) {}
  Value(double value) : _data(value) {}
  Value(const char* text) : _data(std::string(text)) {}
  Value(std::string_view text) : _data(std::string(text)) {}
  Value(std::string text) : _data(std::move(text)) {}
  Value(engine::Bytes bytes) : _data(std::move(bytes)) {}
  Value(ValueList list) : _data(std::move(list)) {}
  Value(ValueMap map) : _data(std::move(map)) {}
  Value(const Value& other);
  Value(Value&& other) noexcept;
  Value& operator=(const Value& other);
  Value& operator=(Value&& other) noexcept;
  ~Value();

  ValueKind Kind() const { return static_cast<ValueKind>(_data.index()); }
  bool IsNothing() const { return Kind() == ValueKind::Nothing; }

  // Each is none when the value is of another kind.
  const bool* Bool() const { return std::get_if<bool>(&_data); }
  const int64_t* Int() const { return std::get_if<int64_t>(&_data); }
  const uint64_t* UInt() const { return std::get_if<uint64_t>(&_data); }  // only above the range of Int
  const std::string* Text() const { return std::get_if<std::string>(&_data); }
  const engine::Bytes* Bytes() const { return std::get_if<engine::Bytes>(&_data); }
  const ValueList* List() const { return std::get_if<ValueList>(&_data); }
  const ValueMap* Map() const { return std::get_if<ValueMap>(&_data); }
  ValueList* List() { return std::get_if<ValueList>(&_data); }
  ValueMap* Map() { return std::get_if<ValueMap>(&_data); }
  // Any of the four kinds of number.
  std::optional<double> Number() const;

  // "5", "62.5", "True", a text itself; nothing, bytes, lists and maps give the empty text.
  std::string ToText() const;

  bool operator==(const Value& other) const;

 private:
  std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, engine::Bytes, ValueList, ValueMap>
      _data;
};

struct ValueMap::Entry {
  std::string key;
  Value value;

  bool operator==(const Entry& other) const = default;
};

inline size_t ValueMap::size() const { return _entries.size(); }
inline bool ValueMap::empty() const { return _entries.empty(); }
inline const ValueMap::Entry* ValueMap::begin() const { return _entries.data(); }
inline const ValueMap::Entry* ValueMap::end() const { return _entries.data() + _entries.size(); }

}  // namespace engine
