#pragma once
#include "records/Player.h"
#include "server/World.h"
#include "server/rules/Item.h"
#include "server/rules/Post.h"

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

// ---- What is new to a hero. What only changes its place, or was checked and paid for, goes by `PutIntoBags`. ----

// Gives anything that an item id can stand for: gold goes to the purse, experience to the hero, and what lies in the bags
// also counts for the collection book. What finds no room there comes by mail, and the answer is false. For commands
// after which the client credits the same by itself.
bool Give(World& world, HeroRecord& hero, const Item& item);
// The same for commands after which the client only loads its bags anew: gold and all else that takes no place there
// comes by mail, as `letter`. True when it went into the bags.
bool GiveByBagsOrMail(World& world, HeroRecord& hero, const Item& item, Letter letter);
// Counts found items for the collection book, as `Give` does by itself.
void Collect(HeroRecord& hero, int32_t item_id, int32_t count);

}  // namespace server
