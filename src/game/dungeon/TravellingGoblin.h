#pragma once
#include "engine/core/Task.h"

class MapRoom;

// In one run out of eight a goblin with things to sell turns up in a room that the hero has cleared.
namespace TravellingGoblin {

// Whether he comes to the run that begins. New heroes and parties never meet him.
bool IsOnHisWay();
// Puts him as near to the hero as there is place in that room. False if there is none.
engine::Task<bool> CoTurnUpIn(engine::Ref<MapRoom> room);

}  // namespace TravellingGoblin
