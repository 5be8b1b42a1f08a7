#pragma once
#include "server/guilds/Guild.h"

// How the made-up inhabitants take part in guilds.
namespace server {

// Lets a few inhabitants who have no guild ask to join this one, or join it if it takes everybody.
void AttractInhabitants(World& world, Guild& guild, int32_t count);

}  // namespace server
