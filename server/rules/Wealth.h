#pragma once
#include "records/Player.h"
#include "server/World.h"
#include "server/rules/Item.h"

// What heroes gain and spend. Each of these also keeps the counters that achievements and the collection go by.
namespace server {

// What a hero has done in its life, and the achievements that it has claimed for it.
struct Lifetime {
  DBGame_tb_player_playing_stat done;
  DBGame_tb_player_playing_stat_reward claimed;
  BOOK("lifetime", done, claimed)
};

void AddGold(World& world, HeroRecord& hero, int64_t amount);
// Each takes all of it, or nothing and gives false.
bool SpendGold(World& world, HeroRecord& hero, int64_t amount);
bool SpendSoulStones(Account& account, int64_t amount);
// Adds given ones, which are spent before the bought ones.
void AddSoulStones(Account& account, int64_t amount);

// Gives the number of levels gained.
int32_t AddExperience(HeroRecord& hero, int64_t amount);
// Raises a hero to the beginning of a level, with the points that the way there gives. No hero is ever lowered.
void RaiseToLevel(HeroRecord& hero, int32_t level);

// Puts something into the bags. If it does not fit, it comes by mail, and the answer is false.
bool Stow(World& world, HeroRecord& hero, const Item& item);
// Gives a hero anything that an item id can stand for, as the client credits it: what lies in the bags like `Stow`, and
// it counts for the collection book.
bool Give(World& world, HeroRecord& hero, const Item& item);
// Counts found items for the collection book. `Give` does it by itself.
void Collect(HeroRecord& hero, int32_t item_id, int32_t count);

}  // namespace server
