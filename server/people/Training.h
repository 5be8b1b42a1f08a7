#pragma once
#include "server/World.h"

namespace server {

// Makes of a new hero what honest play up to a level would have: attributes, worn equipment and skills, the tutorial
// behind it, the stages below its level cleared, and the counters of such a life. Its points for perks are left.
// One in `share_of_health` of its other points goes into constitution.
void Train(World& world, HeroRecord& hero, int32_t level, int32_t share_of_health = 8);
// Spends them on the first perk of any sign,
void LearnAnyPerk(World& world, HeroRecord& hero);
// or on the sign that strengthens the blows of the hero's class, as most players do.
void LearnSignOfClass(HeroRecord& hero);

}  // namespace server
