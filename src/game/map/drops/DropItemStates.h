#pragma once
#include "game/map/drops/DropItem.h"

// How a drop comes into its room: the parameter of the state Enter.
struct DropThrow {
  int32_t roomID = 0;
  float x = 0;
  float delay = 0;  // seconds
  bool is_boss_item = false;
  bool _force_auto_take = true,
       _spawn_only = false;  // the first lets it be caught in the air, unless the second is set
};
