#pragma once
#include <chrono>

#include "core/EditorDebug.h"

// Says in the game's log how long the steps of a piece of work take. A release measures nothing.
class ProcessTimeChecker {
 public:
  static void Reset() {
    _start_time = -1;
    _last_check_time = _total = 0;
  }
  // The first one starts the clock.
  static void Check([[maybe_unused]] std::string_view debug_name, [[maybe_unused]] bool print_debug) {
#ifndef NDEBUG
    using Clock = std::chrono::steady_clock;
    static const Clock::time_point begin = Clock::now();
    const float now = std::chrono::duration<float>(Clock::now() - begin).count();
    if (_start_time < 0) _start_time = _last_check_time = now;
    _total = now - _start_time;
    const float step = now - std::exchange(_last_check_time, now);
    if (print_debug) EditorDebug::Log(std::string(debug_name) + ": " + std::to_string(step) + " s");
#endif
  }
  static void Check(int32_t index, bool print_debug) { Check(std::to_string(index), print_debug); }

  static inline float _start_time = -1, _last_check_time = 0, _total = 0;
};
