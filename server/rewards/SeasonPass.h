#pragma once
#include "server/World.h"

// The season pass. A season is a month of the calendar.
namespace server {

void CountClearForSeason(World& world, const HeroRecord& hero);
// Lets the hero claim the paid rewards until the season ends.
void GrantPaidPass(World& world, const HeroRecord& hero);

}  // namespace server
