#pragma once
#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"

// Counts the seconds that pass by the time of day, and so also those for which the game was paused or the device slept.
// A clock that is set back adds none.
class SecondsCounter {
 public:
  // Gives the whole seconds since the last ones that it gave.
  int32_t Take() {
    const int64_t now = Now();
    if (now < _counted_until) _counted_until = now;
    const int64_t seconds = (now - _counted_until) / 1000;
    _counted_until += seconds * 1000;
    return engine::ToInt32(static_cast<double>(seconds));
  }

 private:
  static int64_t Now() { return engine::Engine::Current().clock.UtcMilliseconds(); }

  int64_t _counted_until = Now();  // in milliseconds since 1970
};
