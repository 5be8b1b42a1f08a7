#pragma once
#include "core/Singleton.h"

class Hero;

// The state and the rules of the present match of normal PvP. It outlives scenes.
class PVPSystemManager : public GenericSingleton<PVPSystemManager> {
 public:
  static constexpr int32_t MAX_COUNT_DOWN = 3, MAX_TIMER = 99;  // seconds

  // The HUD calls these once a second: the first before the fight, the second during it.
  void CountDownProcess() { _is_begin = ++_count_down >= MAX_COUNT_DOWN; }
  void ProcessTimer() {
    if (std::fmod(--_timer, 7.0f) == 0) _damage_multipler = (99 - _timer) / 11 + 1;
  }

  int32_t _count_down = 0;                     // seconds counted
  float _timer = 0;                            // seconds left
  engine::Ref<Hero> _aiplayer_for_pvp_normal;  // the copy of the rival
  bool _is_begin = false;       // the count-down is over, and the fight runs
  float _damage_multipler = 1;  // grows as the time runs out
};
