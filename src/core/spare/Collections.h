#pragma once
#include <stdexcept>

// Small general containers.

template <class T>
struct List_AutoCapacity : std::vector<T> {
  void Add_AutoCapacity(T item) { this->push_back(std::move(item)); }
};

template <class T, class U>
struct Pair {
  T First{};
  U Second{};
};

// Several values under each key, the keys in order.
template <class TKey, class TValue, class Comparer = std::less<TKey>>
class MultiDictionary {
 public:
  explicit MultiDictionary(Comparer comparer = {}) : dic(std::move(comparer)) {}

  void Add(const TKey& key, TValue value) { dic[key].push_back(std::move(value)); }
  void Clear() { dic.clear(); }
  bool ContainsKey(const TKey& key) const { return dic.contains(key); }
  std::vector<TKey> Keys() const {
    std::vector<TKey> keys;
    for (const auto& [key, values] : dic) keys.push_back(key);
    return keys;
  }
  // The key's own list; for a missing key an empty one that is not kept.
  std::vector<TValue>& operator[](const TKey& key) {
    const auto found = dic.find(key);
    return found == dic.end() ? (_missing = {}) : found->second;
  }

 private:
  std::map<TKey, std::vector<TValue>, Comparer> dic;
  std::vector<TValue> _missing;
};

// What went wrong inside a MultiMap; the first error is nested in it.
struct MultiDictionaryException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Several values under each key, read one after the other. Values that have a `Dispose` are disposed with it.
template <class Key, class Value>
class MultiMap {
 public:
  MultiMap() = default;
  MultiMap(const MultiMap& DictToCopy) : dictMultiMap(DictToCopy.dictMultiMap) {}
  MultiMap& operator=(const MultiMap&) = delete;
  ~MultiMap() { Dispose(); }

  void Add(const Key& KeyElement, Value ValueElement) {
    Guarded([&] { dictMultiMap[KeyElement].push_back(std::move(ValueElement)); });
  }

  // The default when there is no such key, or no further value.
  Value GetFirstItem(const Key& ItemToFind) {
    return Guarded([&] {
      const auto found = dictMultiMap.find(ItemToFind);
      if (found == dictMultiMap.end()) return Value();
      CurrentKey = ItemToFind;
      CurrentItemIndex = 1;
      return found->second.front();
    });
  }
  Value GetNextItem(const Key& ItemToFind) {
    return Guarded([&] {
      const auto found = dictMultiMap.find(ItemToFind);
      if (found == dictMultiMap.end()) return Value();
      if (!(CurrentKey == ItemToFind)) CurrentItemIndex = 0;
      if (CurrentItemIndex >= found->second.size()) return Value();
      CurrentKey = ItemToFind;
      return found->second[CurrentItemIndex++];
    });
  }
  Value Iterate(const Key& ItemToFind) { return GetNextItem(ItemToFind); }

  bool DeleteAll(const Key& KeyElement) {
    return Guarded([&] { return dictMultiMap.erase(KeyElement) > 0; });
  }
  // Takes out the first such value. True only if it was the key's last.
  bool Delete(const Key& KeyElement, const Value& ValueElement) {
    return Guarded([&] {
      const auto found = dictMultiMap.find(KeyElement);
      if (found == dictMultiMap.end()) return false;
      std::vector<Value>& values = found->second;
      const auto value = std::find(values.begin(), values.end(), ValueElement);
      if (value != values.end()) values.erase(value);
      if (!values.empty()) return false;
      dictMultiMap.erase(found);
      return true;
    });
  }

  // Once; the map can be used afterwards.
  void Dispose() {
    const std::lock_guard lock(lockThisToDispose);
    if (std::exchange(dispose, true)) return;
    for (auto& [key, values] : dictMultiMap)
      for (Value& value : values) DisposeOf(value);
    dictMultiMap.clear();
  }

 private:
  template <class F>
  static auto Guarded(F work) {
    try {
      return work();
    } catch (const std::exception& error) {
      std::throw_with_nested(MultiDictionaryException(error.what()));
    }
  }
  static void DisposeOf(Value& value) {
    try {
      if constexpr (requires { value.Dispose(); }) value.Dispose();
      if constexpr (requires { value->Dispose(); })
        if (value) value->Dispose();
    } catch (...) {  // the others are disposed all the same
    }
  }

  std::unordered_map<Key, std::vector<Value>> dictMultiMap;
  std::optional<Key> CurrentKey;
  size_t CurrentItemIndex = 0;
  bool dispose = false;
  std::mutex lockThisToDispose;
};
