#pragma once

namespace engine {

// Messages that reach the player while the game is closed. There is no such service on this device, so nobody
// is ever subscribed; phones derive from it.
class Push {
 public:
  struct Subscription {
    std::string user_id, token;  // empty: none yet. Both are secret
    bool subscribed = false;
  };
  using Changed = std::function<void(const Subscription&)>;

  virtual ~Push() = default;
  // `changed` is told of every later change, on the game thread.
  virtual void Start(const std::string& /*app_id*/, Changed /*changed*/) {}
  virtual Subscription Current() const { return {}; }
  // Takes away the messages that are still shown.
  virtual void ClearShown() {}
};

}  // namespace engine
