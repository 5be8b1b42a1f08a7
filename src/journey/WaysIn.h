#pragma once

namespace journey {

// Notes which panels a player has seen, and which dungeons he was in, with only fingers and keys to lead him there.
class WaysIn {
 public:
  // Something else puts him somewhere now. What he gets to from there counts nothing, until he is back in the street.
  void Leap() { _leap = ELeap::Begun; }
  // To be called after each frame.
  void LookAround();
  // Names of panels, and dungeons as "dungeon 6000".
  const std::set<std::string>& Reached() const { return _reached; }

 private:
  enum class ELeap { None, Begun, Away };

  ELeap _leap = ELeap::None;
  std::vector<std::string> _brought;  // panels from the last leap, as long as they stay
  std::set<std::string> _reached;
};

}  // namespace journey
