#pragma once
#include "game/map/drops/DropItem.h"

// How a drop comes into its room: the parameter of the state Enter.
struct DropThrow {
  int32_t roomID = 0;
  float x = 0;
  float delay = 0;  // seconds
  bool is_boss_item = false;
  bool catchable_in_the_air = false;
};

// Gives the drop item on that object its six states.
void AddDropItemStates(FSMSystem<EDropItemState>& fsm, engine::SceneObject& object);
