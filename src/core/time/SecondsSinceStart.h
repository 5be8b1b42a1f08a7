#pragma once
#include "engine/core/Engine.h"

// Goes on by the time of day, and so also while the game is paused or the device sleeps: for all that a server counts
// down as well. A clock that is set back takes no time away.
inline double SecondsSinceStart() {
  struct Passed {
    int64_t counted_until = 0, milliseconds = 0;
  };
  const int64_t now = engine::Engine::Current().clock.UtcMilliseconds();
  Passed& passed = engine::Engine::Current().Get<Passed>();
  if (passed.counted_until != 0) passed.milliseconds += std::max(now - passed.counted_until, int64_t{0});
  passed.counted_until = now;
  return static_cast<double>(passed.milliseconds) / 1000;
}
