#pragma once
#include "server/World.h"

namespace server {

// A hero as its player gets it, with what the families of commands add (see `Occasions::loading`).
engine::ValueMap Describe(World& world, HeroRecord& hero);
// What anybody may see of a hero, and what a copy of it needs to fight: looks, attributes, equipment, skills.
engine::ValueMap DescribeToOthers(const HeroRecord& hero);

}  // namespace server
