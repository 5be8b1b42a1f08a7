#pragma once
#include "engine/value/Value.h"

namespace ScClient {

// Keeps who listens to the server's events and to its channels. A name has one listener: a new one replaces the old.
class Emitter {
 public:
  using Listener = std::function<void(const std::string& name, const engine::Value& data)>;
  using Ackcall = std::function<void(const std::string& name, const engine::Value& error, const engine::Value& data)>;
  // For events whose sender wants an answer: `ack` gives it, and ignores its name.
  using AckListener = std::function<void(const std::string& name, const engine::Value& data, const Ackcall& ack)>;

  void On(const std::string& event, Listener listener) { _singlecallbacks[event] = std::move(listener); }
  void On(const std::string& event, AckListener listener) { _singleackcallbacks[event] = std::move(listener); }
  void OnSubscribe(const std::string& channel, Listener listener) { _publishcallbacks[channel] = std::move(listener); }

 protected:
  // These call the listener of that name, if there is one.
  void HandleEmit(const std::string& event, const engine::Value& data) const { Tell(_singlecallbacks, event, data); }
  void HandlePublish(const std::string& channel, const engine::Value& data) const {
    Tell(_publishcallbacks, channel, data);
  }
  void HandleEmitAck(const std::string& event, const engine::Value& data, const Ackcall& ack) const {
    Tell(_singleackcallbacks, event, data, ack);
  }
  bool HasEventAck(const std::string& event) const { return _singleackcallbacks.contains(event); }

 private:
  // Calls a copy, because a listener may replace itself.
  template <class Callback>
  static void Tell(const std::map<std::string, Callback>& listeners, const std::string& name, const auto&... news) {
    const auto found = listeners.find(name);
    if (found != listeners.end()) Callback(found->second)(name, news...);
  }

  std::map<std::string, Listener> _singlecallbacks, _publishcallbacks;
  std::map<std::string, AckListener> _singleackcallbacks;
};

}  // namespace ScClient
