#pragma once
#include "server/World.h"

namespace server {

// Lets four dozen made-up heroes of all levels move into a world that has none yet, and the families of commands
// give them a life (see `Occasions::founding`), so that no screen is empty for who plays alone.
void SettleOnce(World& world);

// The made-up heroes, from the lowest level to the highest.
std::vector<const HeroRecord*> Inhabitants(const World& world);

}  // namespace server
