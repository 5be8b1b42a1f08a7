#pragma once
#include "engine/value/Value.h"

// Names the fields of a struct that outlast the server. They are stored by these names, so fields may come and go
// between versions. They can be numbers, enumerations, texts, values, records (also behind a shared pointer), other
// such structs, and arrays, vectors, sets and maps of all these.
#define KEEPS(...)                                             \
  static constexpr std::string_view kKeptNames = #__VA_ARGS__; \
  auto Kept() { return std::tie(__VA_ARGS__); }                \
  auto Kept() const { return std::tie(__VA_ARGS__); }

// The same for a struct that is a page of one of the world's books (see World::Book). No two have the same name.
#define BOOK(name, ...)                           \
  static constexpr std::string_view kBook = name; \
  KEEPS(__VA_ARGS__)

namespace server {

// Takes the first name off a list such as "gold, items".
std::string_view NextKeptName(std::string_view& names);

// How many fields a struct has, those of its bases too, found out by trying how many values it can be made of. None of
// the values makes a whole base.
template <class T>
struct AnyFieldOf {
  template <class Field>
  requires(!std::is_base_of_v<Field, T>) operator Field() const;
};
template <class T, class... Fields>
consteval size_t CountFields() {
  if constexpr (requires { T{Fields()..., AnyFieldOf<T>()}; })
    return CountFields<T, Fields..., AnyFieldOf<T>>();
  else
    return sizeof...(Fields);
}

template <class T>
engine::Value Pack(const T& field) {
  if constexpr (requires { field.Kept(); }) {
    constexpr size_t kNamed = std::tuple_size_v<decltype(field.Kept())>;
    if constexpr (!requires { T::kIsPartlyKept; })
      static_assert(kNamed >= CountFields<T>(), "a field that is not named is lost at a restart");
    engine::ValueMap map;
    std::string_view names = T::kKeptNames;
    std::apply([&](const auto&... each) { ((map[NextKeptName(names)] = Pack(each)), ...); }, field.Kept());
    return map;
  } else if constexpr (requires { field.ToMap(); }) {
    return field.ToMap();
  } else if constexpr (requires { field.get(); }) {
    return field ? Pack(*field) : engine::Value();
  } else if constexpr (std::is_enum_v<T>) {
    return static_cast<int64_t>(field);
  } else if constexpr (std::is_constructible_v<engine::Value, T>) {
    return field;
  } else if constexpr (requires { field.second; }) {
    return engine::ValueList{Pack(field.first), Pack(field.second)};
  } else {
    engine::ValueList list;
    for (const auto& element : field) list.push_back(Pack(element));
    return list;
  }
}

// The reverse. A field that is missing, or was of another kind, keeps the value that it has.
template <class T>
void Unpack(const engine::Value& value, T& field) {
  const engine::ValueMap* map = value.Map();
  const engine::ValueList* list = value.List();
  if constexpr (requires { field.Kept(); }) {
    std::string_view names = T::kKeptNames;
    const auto read = [&](auto& each) {
      if (const engine::Value* found = map->Find(NextKeptName(names))) Unpack(*found, each);
    };
    if (map) std::apply([&](auto&... each) { (read(each), ...); }, field.Kept());
  } else if constexpr (requires { field.ToMap(); }) {
    if (map) field = T(map);
  } else if constexpr (requires { field.get(); }) {
    if (!value.IsNothing()) Unpack(value, *(field = std::make_shared<typename T::element_type>()));
  } else if constexpr (std::is_same_v<T, engine::Value>) {
    field = value;
  } else if constexpr (std::is_same_v<T, engine::ValueMap>) {
    if (map) field = *map;
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (value.Text()) field = *value.Text();
  } else if constexpr (std::is_same_v<T, bool>) {
    if (value.Bool()) field = *value.Bool();
  } else if constexpr (std::is_floating_point_v<T>) {
    if (value.Number()) field = static_cast<T>(*value.Number());
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    if (value.Int()) field = static_cast<T>(*value.Int());
  } else if constexpr (requires { field.second; }) {
    if (list && list->size() == 2) Unpack(list->front(), field.first), Unpack(list->back(), field.second);
  } else if constexpr (!requires { field.clear(); }) {
    for (size_t i = 0; list && i < std::min(list->size(), field.size()); ++i) Unpack((*list)[i], field[i]);
  } else if (list) {
    field.clear();
    for (const engine::Value& packed : *list) {
      auto element = [] {
        if constexpr (requires { typename T::mapped_type; })
          return std::pair<typename T::key_type, typename T::mapped_type>();
        else
          return typename T::value_type();
      }();
      Unpack(packed, element);
      field.insert(field.end(), std::move(element));
    }
  }
}

}  // namespace server
