#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Ref.h"

namespace engine {

class SceneObject;

// What authored text may point at while a layout is read.
class FieldSource {
 public:
  virtual ~FieldSource() = default;
  // The node of that name or path in the same layout; none if there is no such node.
  virtual SceneObject* Node(std::string_view path) const = 0;
};

// While a tree is copied: from each original to its copy, so that references inside the tree stay inside it.
class CopyMap {
 public:
  void Add(const TaskOwner& original, TaskOwner& copy) { _copies[original.Id()] = &copy; }
  TaskOwner* Find(const TaskOwner& original) const {
    auto found = _copies.find(original.Id());
    return found == _copies.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<uint64_t, TaskOwner*> _copies;
};

// How a field of type T is read from text and copied. Specialize it, beside the type, for a new kind of field:
//   static bool Parse(T& field, std::string_view text, const FieldSource& source);   false: the text is wrong
//   static void Copy(T& to, const T& from, const CopyMap& copies);                   only if `=` will not do
template <class T>
struct FieldTraits;

struct Field {
  // Where it points when the layout says nothing: a reference to the node below that is called like it, a list
  // of them to that node's children.
  enum class Finds : uint8_t { Nothing, Node, Children };

  std::string_view name;
  Finds finds;
  void* address;
  bool (*parse)(void* field, std::string_view text, const FieldSource& source);
  void (*copy)(void* to, const void* from, const CopyMap& copies);
};

template <class T>
constexpr Field::Finds kFinds = Field::Finds::Nothing;
template <class T>
constexpr Field::Finds kFinds<Ref<T>> = Field::Finds::Node;
template <class T>
constexpr Field::Finds kFinds<std::vector<Ref<T>>> = Field::Finds::Children;

// The authored fields of a component. A component lists them once, in `ListFields`; layouts, copies and
// re-pointed references all use that list. Run-time state (listeners, handles, tweens) is never in it.
class FieldList {
 public:
  template <class T>
  void Add(std::string_view name, T& field) {
    _fields.push_back({name, kFinds<T>, &field,
                       [](void* to, std::string_view text, const FieldSource& source) {
                         return FieldTraits<T>::Parse(*static_cast<T*>(to), text, source);
                       },
                       [](void* to, const void* from, const CopyMap& copies) {
                         if constexpr (requires(T & t) { FieldTraits<T>::Copy(t, t, copies); })
                           FieldTraits<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from), copies);
                         else
                           *static_cast<T*>(to) = *static_cast<const T*>(from);
                       }});
  }
  // Several at once, by a list of their names: see FIELDS.
  template <class... T>
  void AddAll(std::string_view names, T&... fields) {
    (Add(TakeName(names), fields), ...);
  }
  const Field* Find(std::string_view name) const {
    for (const Field& field : _fields)
      if (field.name == name) return &field;
    return nullptr;
  }
  std::vector<Field>::const_iterator begin() const { return _fields.begin(); }
  std::vector<Field>::const_iterator end() const { return _fields.end(); }

 private:
  static std::string_view TakeName(std::string_view& names) {
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(std::min(names.find_first_not_of(", ", name.size()), names.size()));
    return name;
  }
  std::vector<Field> _fields;
};

// Lists fields of a component under their own names, after those of its base class. It stands among its public
// members: FIELDS(UIPanel_Base, _title, _rows)
#define FIELDS(Base, ...)                                 \
  void ListFields(::engine::FieldList& fields) override { \
    Base::ListFields(fields);                             \
    fields.AddAll(#__VA_ARGS__, __VA_ARGS__);             \
  }

bool ParseField(bool& field, std::string_view text);  // true, false, 1, 0
bool ParseField(float& field, std::string_view text);
bool ParseField(double& field, std::string_view text);
bool ParseField(int64_t& field, std::string_view text);
bool ParseField(std::string& field, std::string_view text);
bool ParseField(Vec2& field, std::string_view text);   // "3, 4"; one number stands for both
bool ParseField(Vec3& field, std::string_view text);   // "3, 4" or "3, 4, 5"
bool ParseField(Color& field, std::string_view text);  // "#RRGGBB" or "#RRGGBBAA"
bool ParseField(Rect& field, std::string_view text);   // "x, y, width, height"
// One number for all sides, two for the left and right and for above and below, or "left, top, right, bottom".
bool ParseField(Sides& field, std::string_view text);

template <class T>
requires requires(T& field) { ParseField(field, std::string_view()); }
struct FieldTraits<T> {
  static bool Parse(T& field, std::string_view text, const FieldSource&) { return ParseField(field, text); }
};

template <class T>
requires(std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, int64_t>) struct FieldTraits<T> {
  static bool Parse(T& field, std::string_view text, const FieldSource&) {
    int64_t value = 0;
    if (!ParseField(value, text) || !std::in_range<T>(value)) return false;
    field = static_cast<T>(value);
    return true;
  }
};

// Enumerations are authored by name if a function `bool FromText(std::string_view, E&)` stands beside them,
// else by number.
template <class E>
requires std::is_enum_v<E>
struct FieldTraits<E> {
  static bool Parse(E& field, std::string_view text, const FieldSource& source) {
    if constexpr (requires { FromText(text, field); })
      if (FromText(text, field)) return true;
    std::underlying_type_t<E> number{};
    if (!FieldTraits<std::underlying_type_t<E>>::Parse(number, text, source)) return false;
    field = static_cast<E>(number);
    return true;
  }
};

// The component of class T on the node that the text names.
template <class T>
struct FieldTraits<Ref<T>> {
  static bool Parse(Ref<T>& field, std::string_view text, const FieldSource& source) {
    if (text.empty()) {
      field = nullptr;
      return true;
    }
    field = On(source.Node(text));
    return static_cast<bool>(field);
  }
  template <class Node>
  static T* On(Node* node) {
    if constexpr (std::same_as<T, Node>)
      return node;
    else
      return node ? node->template GetComponent<T>() : nullptr;
  }
  static void Copy(Ref<T>& to, const Ref<T>& from, const CopyMap& copies) {
    T* target = from.get();
    TaskOwner* copy = target ? copies.Find(*target) : nullptr;
    to = copy ? dynamic_cast<T*>(copy) : target;
  }
};

// Several values are separated by `|`.
template <class T>
struct FieldTraits<std::vector<T>> {
  static bool Parse(std::vector<T>& field, std::string_view text, const FieldSource& source) {
    field.clear();
    while (!text.empty()) {
      const size_t end = std::min(text.find('|'), text.size());
      T item{};
      if (!FieldTraits<T>::Parse(item, text.substr(0, end), source)) return false;
      field.push_back(std::move(item));
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    return true;
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from, const CopyMap& copies) {
    to.resize(from.size());
    for (size_t i = 0; i < from.size(); ++i) {
      if constexpr (requires(T & t) { FieldTraits<T>::Copy(t, t, copies); })
        FieldTraits<T>::Copy(to[i], from[i], copies);
      else
        to[i] = from[i];
    }
  }
};

}  // namespace engine
