/*
 * Lets layouts call member functions by name. The OPERATION lines fill one table while the program
 * starts; Parse turns a field's text into bound calls and refuses names that the table lacks; Call
 * later looks for a component that has the operation and runs it. A call that throws is logged and
 * does not stop the next.
 */
#include "engine/ui/Event.h"

#include "engine/core/Log.h"

namespace engine {

static auto& Operations() {
  // Made at first use, because registrations run in the initialisers of other files, whose order
  // is not fixed. Several classes may share a name, hence a multimap.
  static std::multimap<std::string, Operation, std::less<>> operations;
  return operations;
}

bool RegisterOperation(std::string name, Operation operation) {
  Operations().emplace(std::move(name), operation);
  return true;
}

bool HasOperation(std::string_view name) { return Operations().find(name) != Operations().end(); }

// ---- Argument ----

Argument Argument::Parse(std::string_view text) {
  bool truth = false;
  double number = 0;
  // 0 and 1 stay numbers, even if ParseField would take them for truth values.
  if (text != "0" && text != "1" && ParseField(truth, text)) return Argument(truth);
  if (ParseField(number, text)) {
    // Set by hand, as a double would fit the bool, int32_t and float constructors equally well.
    Argument result;
    result._value = number;
    return result;
  }
  return Argument(std::string(text));
}

Argument::operator std::string() const {
  const std::string* text = std::get_if<std::string>(&_value);
  return text ? *text : std::string();
}

// ---- BoundOperations ----

static std::string_view Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \n\t"), last = text.find_last_not_of(" \n\t");
  return first == text.npos ? std::string_view() : text.substr(first, last - first + 1);
}

bool BoundOperations::Parse(std::string_view text, const FieldSource& source) {
  _bound.clear();
  while (!text.empty()) {
    std::string_view call = text.substr(0, text.find(';'));
    text.remove_prefix(std::min(call.size() + 1, text.size()));
    call = Trimmed(call);
    Bound bound;
    // The argument is cut off first, so that the point in "OnPick(1.5)" is not taken for the one
    // after a node. "Popup.SetActive(false)" gives the argument false, the node "Popup" and the
    // operation "SetActive".
    if (const size_t open = call.find('('); open != call.npos) {
      if (!call.ends_with(')')) return false;
      bound.argument = Argument::Parse(Trimmed(call.substr(open + 1, call.size() - open - 2)));
      call = call.substr(0, open);
    }
    if (const size_t point = call.rfind('.'); point != call.npos) {
      bound.target = source.Node(call.substr(0, point));
      if (!bound.target) return false;
      bound.has_target = true;
      call = call.substr(point + 1);
    }
    if (!HasOperation(call)) return false;
    bound.operation = call;
    _bound.push_back(std::move(bound));
  }
  return true;
}

void BoundOperations::Copy(const BoundOperations& from, const CopyMap& copies) {
  _bound = from._bound;
  for (size_t i = 0; i < _bound.size(); ++i) {
    FieldTraits<Ref<SceneObject>>::Copy(_bound[i].target, from._bound[i].target, copies);
  }
}

// Calls the operation on the object, or on the nearest one above if `climbs`. False if none has it.
static bool CallOn(SceneObject* object, bool climbs, const std::string& name, const Argument& argument) {
  const auto [first, last] = Operations().equal_range(name);
  for (; object; object = climbs ? object->Parent() : nullptr) {
    for (const auto& component : object->Components()) {
      const auto found = std::find_if(first, last, [&](const auto& o) { return o.second.belongs_to(*component); });
      if (found == last) continue;
      found->second.call(*component, argument);
      // Leaves right after the call, which may have changed or destroyed what the loops walk over.
      return true;
    }
  }
  return false;
}

void BoundOperations::Call(SceneObject& sender, const Argument& value) const {
  // An operation may destroy the sender or change the bindings, so the loop runs over a copy and
  // asks the Ref anew each time.
  const Ref<SceneObject> still = &sender;
  const auto bound = _bound;
  for (const Bound& one : bound) {
    SceneObject* target = one.has_target ? one.target.get() : still.get();
    if (!target) continue;
    try {
      const Argument& argument = one.argument.IsNone() ? value : one.argument;
      if (!CallOn(target, !one.has_target, one.operation, argument)) {
        LogWarning("event", "nobody above \"" + target->name + "\" has " + one.operation);
      }
    } catch (...) {
      LogException(one.operation);
    }
  }
}

}  // namespace engine
