/*
 * Sleeps until one target interval after the previous call and returns the whole gap, capped at a
 * third of a second; the first call gives 0.
 */
#include <thread>

#include "engine/window/Window.h"

namespace engine {

double FrameTimer::Next() {
  if (_last && _target > 0)
    std::this_thread::sleep_until(
        *_last + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / _target)));
  const Clock::time_point now = Clock::now();
  const double seconds = _last ? std::chrono::duration<double>(now - *_last).count() : 0;
  _last = now;
  return std::min(seconds, 1.0 / 3);
}

}  // namespace engine
