#pragma once
#include "server/World.h"

enum class EClass : int32_t;

namespace server {

// Gives an account a knight and a wizard of level 60, for journeys and for looking around: three chapters are
// behind them, and they have some of every kind of item, plenty of each currency, and mail. Other families of commands
// add friends and a guild (see `Occasions::seasoning`).
void AddSeasonedHeroes(World& world, Account& account);

// Gives an account one more hero, which is played next: what honest play up to that level makes of one, with the
// potions and the oil that it would carry.
void AddPlainHero(World& world, Account& account, EClass hero_class, int32_t level);

// Notes a quest as done and rewarded, without its reward.
void PutQuestBehind(World& world, HeroRecord& hero, int32_t quest_id);

}  // namespace server
