#include "core/Handler.h"

#include "core/Messages.h"
#include "engine/core/Engine.h"

namespace ObserverSystem {
namespace {

using Listeners = std::vector<Listener*>;

// A broadcast on its way: its own copy of the list, kept in step with what its listeners change.
struct BroadcastingInfo {
  EType _type = EType::None;  // none while the slot is free
  Listeners _listeners;
  int64_t _listenerIndex = 0;
  bool _changed = false;  // the list or the index, by a listener
};

// One bus an engine. The slots stay for reuse, so that a broadcast allocates nothing once they are large enough.
struct Bus {
  std::deque<Listeners> _listeners;  // by type, up to the highest that was asked for
  std::deque<BroadcastingInfo> _broadcastingInfos;

  Listeners& Of(EType type) {
    const auto place = static_cast<size_t>(type);
    if (place >= _listeners.size()) _listeners.resize(place + 1);
    return _listeners[place];
  }

  BroadcastingInfo& TakeSlot() {
    for (BroadcastingInfo& info : _broadcastingInfos)
      if (info._type == EType::None) return info;
    return _broadcastingInfos.emplace_back();
  }

  void Remove(Listener* listener, EType type) {
    Listeners& registered = Of(type);
    const auto at = std::find(registered.begin(), registered.end(), listener);
    if (at != registered.end()) registered.erase(at);
    // Also without a registration: a broadcast goes on after the bus was cleared.
    for (BroadcastingInfo& info : _broadcastingInfos) {
      if (info._type != type) continue;
      const auto called = std::find(info._listeners.begin(), info._listeners.end(), listener);
      if (called == info._listeners.end()) continue;
      const int64_t place = called - info._listeners.begin();
      info._listeners.erase(called);
      if (info._listenerIndex >= place) --info._listenerIndex;
      info._changed = true;
    }
  }
};

Bus& TheBus() { return engine::Engine::Current().Get<Bus>(); }

}  // namespace

Listener::~Listener() {
  if (_was_registered) Handler::RemoveListner(this);
}

void Handler::RegListner(Listener* listener, EType type) {
  Bus& bus = TheBus();
  Listeners& registered = bus.Of(type);
  if (std::find(registered.begin(), registered.end(), listener) != registered.end()) return;
  listener->_was_registered = true;
  registered.push_back(listener);
  for (BroadcastingInfo& info : bus._broadcastingInfos) {
    if (info._type != type) continue;
    info._listeners.push_back(listener);
    info._changed = true;
  }
}

void Handler::RemoveListner(Listener* listener) {
  Bus& bus = TheBus();
  for (size_t type = 1; type < bus._listeners.size(); ++type) bus.Remove(listener, static_cast<EType>(type));
}

void Handler::RemoveListner(Listener* listener, EType type) { TheBus().Remove(listener, type); }

bool Handler::HasListner(const Listener* listener) {
  const Bus& bus = TheBus();
  return std::any_of(bus._listeners.begin(), bus._listeners.end(), [&](const Listeners& registered) {
    return std::find(registered.begin(), registered.end(), listener) != registered.end();
  });
}

void Handler::Broadcast(const Msg::Base& msg) {
  Bus& bus = TheBus();
  const Listeners& registered = bus.Of(msg._type);
  if (registered.empty()) return;
  BroadcastingInfo& info = bus.TakeSlot();
  info._type = msg._type;
  info._listeners.assign(registered.begin(), registered.end());
  info._listenerIndex = 0;
  while (info._listenerIndex < std::ssize(info._listeners)) {
    info._changed = false;
    Listener* const* listeners = info._listeners.data();
    const int64_t count = std::ssize(info._listeners);
    try {
      for (int64_t i = info._listenerIndex; i < count && !info._changed; ++i) {
        info._listenerIndex = i;
        listeners[i]->OnEvent(msg);
      }
    } catch (...) {
      engine::LogException("event");
    }
    ++info._listenerIndex;
  }
  info._type = EType::None;
}

void Handler::ClearListener() {
  // Broadcasts on their way keep their slots, and call the rest of their lists.
  for (Listeners& registered : TheBus()._listeners) registered.clear();
}

}  // namespace ObserverSystem
