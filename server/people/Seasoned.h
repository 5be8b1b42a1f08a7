#pragma once
#include "server/World.h"

namespace server {

// Gives an account a knight and a wizard of level 60, for journeys and for looking around: the first chapter is
// behind them, and they have some of every kind of item, plenty of each currency, and mail. Other families of commands
// add friends and a guild (see `Occasions::seasoning`).
void AddSeasonedHeroes(World& world, Account& account);

// Notes a quest as done and rewarded, without its reward.
void PutQuestBehind(World& world, HeroRecord& hero, int32_t quest_id);

}  // namespace server
