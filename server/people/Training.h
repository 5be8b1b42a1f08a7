#pragma once
#include "server/World.h"

namespace server {

// Makes of a new hero what honest play up to a level would have: attributes, worn equipment, skills and perks, the
// tutorial behind it, the stages below its level cleared, and the counters of such a life.
void Train(World& world, HeroRecord& hero, int32_t level);

}  // namespace server
