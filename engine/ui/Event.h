#pragma once
#include "engine/core/SceneObject.h"
#include "engine/value/Numbers.h"

namespace engine {

// What an event hands to an operation: the value that the layout wrote beside its name, else the event's own.
class Argument {
 public:
  Argument() = default;
  Argument(bool value) : _value(value) {}
  Argument(int32_t value) : _value(double{1} * value) {}
  Argument(float value) : _value(double{value}) {}
  Argument(std::string value) : _value(std::move(value)) {}
  // true, false, a number, or any other text.
  static Argument Parse(std::string_view text);

  bool IsNone() const { return _value.index() == 0; }
  // Turns into whatever the operation takes; what does not fit is 0, false or empty.
  template <class T>
  requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) operator T() const {
    if (const bool* truth = std::get_if<bool>(&_value)) return static_cast<T>(*truth ? 1 : 0);
    const double* number = std::get_if<double>(&_value);
    if (!number) return T{};
    if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(*number);
    else
      return static_cast<T>(ToInt64(*number));
  }
  operator std::string() const;

 private:
  std::variant<std::monostate, bool, double, std::string> _value;
};

// A member function that layouts may bind events to, by its name.
struct Operation {
  bool (*belongs_to)(const Component& component);
  void (*call)(Component& component, const Argument& argument);
};
bool RegisterOperation(std::string name, Operation operation);
bool HasOperation(std::string_view name);

template <class F>
void CallOperation(F&& call) {
  if constexpr (requires { Detach(call()); })
    Detach(call());
  else
    call();
}

// OPERATION(UIMessageBox, OnBtnConfirm) stands beside REGISTER_COMPONENT. The function takes nothing or one
// value, and may be a task. It is virtual where the class has made it so.
#define OPERATION(Class, Name)                                                                                        \
  [[maybe_unused]] static const bool operation_##Class##_##Name = ::engine::RegisterOperation(                        \
      #Name, {[](const ::engine::Component& component) { return dynamic_cast<const Class*>(&component) != nullptr; }, \
              [](::engine::Component& component, const ::engine::Argument& argument) {                                \
                [](auto& target, const auto& value) {                                                                 \
                  constexpr bool takes_value = requires { target.Name(value); };                                      \
                  constexpr bool takes_nothing = requires { target.Name(); };                                         \
                  if constexpr (takes_value) {                                                                        \
                    if (!takes_nothing || !value.IsNone())                                                            \
                      return ::engine::CallOperation([&] { return target.Name(value); });                             \
                  }                                                                                                   \
                  if constexpr (takes_nothing) ::engine::CallOperation([&] { return target.Name(); });                \
                }(dynamic_cast<Class&>(component), argument);                                                         \
              }})

// OPERATIONS(UIMessageBox, OnBtnConfirm, OnBtnCancel): up to forty of one class.
#define OPERATIONS(Class, ...) OPERATIONS_X16(OPERATIONS_X16(OPERATIONS_EACH(Class, __VA_ARGS__)))
#define OPERATIONS_EACH(Class, Name, ...) \
  OPERATION(Class, Name);                 \
  __VA_OPT__(OPERATIONS_NEXT OPERATIONS_LATER(Class, __VA_ARGS__))
#define OPERATIONS_LATER ()
#define OPERATIONS_NEXT() OPERATIONS_EACH
#define OPERATIONS_X16(...) OPERATIONS_X4(OPERATIONS_X4(OPERATIONS_X4(OPERATIONS_X4(__VA_ARGS__))))
#define OPERATIONS_X4(...) OPERATIONS_X1(OPERATIONS_X1(OPERATIONS_X1(OPERATIONS_X1(__VA_ARGS__))))
#define OPERATIONS_X1(...) __VA_ARGS__

// The operations that a layout has bound to an event: "OnBtnClose", "OnBtnBag(3)", "Popup.SetActive(false)";
// several are separated by `;`. Without a node before the point it is the nearest one above that has the
// operation.
class BoundOperations {
 public:
  bool Parse(std::string_view text, const FieldSource& source);
  void Copy(const BoundOperations& from, const CopyMap& copies);
  void Call(SceneObject& sender, const Argument& value) const;

 private:
  struct Bound {
    std::string operation;
    bool has_target = false;  // by the layout; then nobody else is meant once that node is gone
    Ref<SceneObject> target;
    Argument argument;
  };
  std::vector<Bound> _bound;
};

// Something that a widget tells: first to the operations bound in the layout, then to listeners added by
// code.
template <class... Value>
class Event {
 public:
  using Listener = std::function<void(Value...)>;
  // Usually made with Bind, so that it ends with its owner.
  void Add(Listener listener) { _listeners.push_back(std::move(listener)); }
  // In place of all added before: for rows and cells that are filled again and again.
  void Set(Listener listener) {
    _listeners.clear();
    if (listener) Add(std::move(listener));
  }
  void Clear() { _listeners.clear(); }

  void Tell(SceneObject& sender, Value... value) const {
    bound.Call(sender, Argument(value...));
    const auto listeners = _listeners;  // they may change the list, or destroy the widget
    for (const Listener& listener : listeners) {
      try {
        listener(value...);
      } catch (...) {
        LogException("event");
      }
    }
  }

  BoundOperations bound;

 private:
  std::vector<Listener> _listeners;
};

template <class... Value>
struct FieldTraits<Event<Value...>> {
  static bool Parse(Event<Value...>& field, std::string_view text, const FieldSource& source) {
    return field.bound.Parse(text, source);
  }
  static void Copy(Event<Value...>& to, const Event<Value...>& from, const CopyMap& copies) {
    to.bound.Copy(from.bound, copies);
  }
};

}  // namespace engine
