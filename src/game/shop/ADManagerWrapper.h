#pragma once

// The films that players watch for a reward, from whichever network has one ready.
class ADManagerWrapper {
 public:
  // Where none is ready, it asks all networks to load one.
  static bool IsReady();
  // Calls back with what the network says it has earned: an empty type and 0 when no film was shown.
  static void Show(std::function<void(const std::string& type, int32_t amount)> onEnded);
};
