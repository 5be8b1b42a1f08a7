#pragma once

namespace engine {

// Tells the makers of the game what brought a player here. There is no such service on this device, so
// nothing is told; phones derive from it. Each event is named by a token that the service gave out for it.
class Attribution {
 public:
  virtual ~Attribution() = default;
  virtual void Start(const std::string& /*app_token*/) {}
  virtual void Track(const std::string& /*event_token*/) {}
  virtual void TrackRevenue(const std::string& /*event_token*/, double /*amount*/, const std::string& /*currency*/) {}
};

}  // namespace engine
