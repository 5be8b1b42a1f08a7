#pragma once
#include "data/records/Record.h"

// Reads the fields of one record from a reply, leniently: a key that is missing or holds nothing leaves its
// field alone, a value that cannot be read gives 0, false or an empty text, and costs only itself. Numbers
// may come as texts; a bool is true for the number 1 only.
class RecordReader {
 public:
  explicit RecordReader(const engine::ValueMap& reply) : _reply(reply), _next(reply.begin()) {}

  // Says in the game's log that there is no reply to read: as an error, or by the way.
  static void SayMissing(std::string_view text);
  static void NoteMissing(std::string_view text);

  void operator()(std::string_view key, int32_t& field);
  void operator()(std::string_view key, int64_t& field);
  void operator()(std::string_view key, float& field);
  void operator()(std::string_view key, bool& field);
  void operator()(std::string_view key, std::string& field);
  void operator()(std::string_view key, engine::DateTime& field);
  void Flag(std::string_view key, bool& field);                  // true for every number but 0
  void UnixDate(std::string_view key, engine::DateTime& field);  // seconds since 1970, kept in local time
  void Stamp(std::string_view key, int32_t& field);              // a date, kept in such seconds

  void operator()(std::string_view key, std::vector<int32_t>& field);
  // From keys that end in 1, 2, 3 ..., where `key` has a #.
  void operator()(std::string_view key, std::span<int32_t> fields);

  template <class Record>
  void operator()(std::string_view key, std::shared_ptr<Record>& field) {
    const engine::Value* value = Find(key);
    if (!value) return;
    if constexpr (std::is_constructible_v<Record, const engine::ValueList&>) {
      if (value->List()) return void(field = std::make_shared<Record>(*value->List()));
    }
    field = std::make_shared<Record>(value->Map());
  }
  template <class Record>
  void operator()(std::string_view key, std::vector<std::shared_ptr<Record>>& field) {
    const engine::ValueList* list = FindList(key);
    if (!list) return;
    field.reserve(list->size());
    for (const engine::Value& element : *list) field.push_back(std::make_shared<Record>(element.Map()));
  }
  // Of two with the same number the later one stays.
  template <class Record>
  void operator()(std::string_view key, RecordMap<Record>& field, int32_t Record::*number) {
    const engine::ValueList* list = FindList(key);
    if (!list) return;
    for (const engine::Value& element : *list) {
      auto record = std::make_shared<Record>(element.Map());
      field.Set((*record).*number, record);
    }
  }

 private:
  // None for what is missing or nothing.
  const engine::Value* Find(std::string_view key);
  const engine::ValueList* FindList(std::string_view key);

  const engine::ValueMap& _reply;
  const engine::ValueMap::Entry* _next;  // replies mostly have their keys in the order of the fields
};

// Puts an empty record wherever there is none.
template <class... Record>
void FillIn(std::shared_ptr<Record>&... records) {
  ((records = records ? std::move(records) : std::make_shared<Record>()), ...);
}

// The same readings for single values, where a reply is read by hand. "Nothing" gives 0 as well.
int32_t AsInt32(const engine::Value& value);
int64_t AsInt64(const engine::Value& value);

// Whether there is anything under the key, and its text.
bool Holds(const engine::ValueMap& reply, std::string_view key);
std::string TextOf(const engine::ValueMap& reply, std::string_view key);
// The map under a key that comes as a JSON text. Anything else gives an empty value.
engine::Value ReadJsonOf(const engine::ValueMap& reply, std::string_view key);

// Some columns name a number by a word of their own. An unknown word gives 0, an unknown number no word.
template <class E>
using Words = std::span<const std::pair<std::string_view, E>>;

template <class E>
E ValueOf(std::type_identity_t<Words<E>> words, std::string_view text) {
  const auto found = std::find_if(words.begin(), words.end(), [&](const auto& word) { return word.first == text; });
  return found == words.end() ? E{} : found->second;
}
template <class E>
std::string_view WordOf(std::type_identity_t<Words<E>> words, E value) {
  const auto found = std::find_if(words.begin(), words.end(), [&](const auto& word) { return word.second == value; });
  return found == words.end() ? std::string_view() : found->first;
}
