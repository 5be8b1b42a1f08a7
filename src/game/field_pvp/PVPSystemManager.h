#pragma once
#include "core/Singleton.h"

// The state and the rules of the present match of normal PvP. It outlives scenes.
class PVPSystemManager : public GenericSingleton<PVPSystemManager> {
 public:
  bool _is_begin = false;       // the count-down is over, and the fight runs
  float _damage_multipler = 1;  // grows as the time runs out
};
