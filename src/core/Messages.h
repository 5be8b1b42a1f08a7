#pragma once
#include "engine/value/Value.h"
#include "events/EType.h"

// What travels over the event bus: one class an event, made with its payload, as schema/events describes them. Whoever
// listens tells them apart by `_type`. Objects in a payload belong to their owners and are only good during the call.
// OnGetItem, which carries a table row, stands in "data/OnGetItem.h".
namespace ObserverSystem::Msg {

struct Base {
  const EType _type;
  explicit Base(EType type) : _type(type) {}
  Base(const Base&) = default;
  virtual ~Base() = default;

  // Gives the message as the class that its type stands for. Another class throws, which the bus logs.
  template <class Message>
  const Message& As() const {
    return dynamic_cast<const Message&>(*this);
  }
};

// A message that says nothing but its type.
template <EType type>
struct Plain : Base {
  Plain() : Base(type) {}
};

}  // namespace ObserverSystem::Msg

#include "events/Messages.h"
