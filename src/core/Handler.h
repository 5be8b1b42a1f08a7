#pragma once
#include "events/EType.h"

namespace ObserverSystem {

namespace Msg {
struct Base;
}

// Somebody who wants to hear of events. It leaves the bus by itself when it is destroyed.
class Listener {
 public:
  Listener() = default;
  Listener(const Listener&) = delete;
  Listener& operator=(const Listener&) = delete;
  virtual ~Listener();
  virtual void OnEvent(const Msg::Base& msg) = 0;

 private:
  friend class Handler;
  bool _was_registered = false;
};

// The event bus: who raises an event broadcasts a message (see Messages.h), and every listener of its type is
// called at once, in the order of registration.
//
// Listeners may register, remove, clear and broadcast from inside OnEvent. Who joins during a broadcast of its
// type still gets that message, after the others; who is removed is not called any more; nobody is skipped or
// called twice. A scene change clears the bus.
class Handler {
 public:
  static void RegListner(Listener* listener, EType type);
  static void RemoveListner(Listener* listener);
  static void RemoveListner(Listener* listener, EType type);
  static bool HasListner(const Listener* listener);
  static void Broadcast(const Msg::Base& msg);
  static void ClearListener();
};

}  // namespace ObserverSystem
