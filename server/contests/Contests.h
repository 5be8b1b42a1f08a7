#pragma once
#include "records/Pvp.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"
#include "tables/Reward.h"

// What the raid and the league have in common: a ranking for each week, rewards for its ranks, and an exchange.
namespace server {

Ranking RankRaiders(const World& world, int32_t week);
// What the hero has done to the colossus this week.
int32_t RaidDamageOf(const World& world, const HeroRecord& hero);
Ranking RankFighters(const World& world, int32_t week);
// The rows of those rankings, for this week.
engine::ValueMap DescribeRaider(const World& world, const HeroRecord& hero, int32_t rank);
engine::ValueMap DescribeFighter(const World& world, const HeroRecord& hero, int32_t rank);

// The rows of the first hundred of a ranking.
engine::ValueList ListBest(const World& world, const Ranking& ranking,
                           engine::ValueMap (*describe)(const World&, const HeroRecord&, int32_t));

// Sends the reward for the hero's rank in last week's ranking, once: `claimed_week` remembers.
Answer ClaimRankReward(const Call& call, const Ranking& last_week, const std::vector<const RankRewardRow*>& rewards,
                       Letter letter, int32_t& claimed_week);

// What an exchange offers a hero. New goods are free every few hours, and cost soul stones in between.
struct Stall {
  using Goods = std::vector<const ExchangeRewardRow*>;

  std::vector<DBGame_tb_raid_store> offers;
  int32_t next_free = 0;  // seconds since 1970
  KEEPS(offers, next_free)

  Answer Show(const Call& call, const Goods& goods);
  Answer Refresh(const Call& call, const Goods& goods, int32_t price);
  Answer Sell(const Call& call);

 private:
  void Restock(World& world, const Goods& goods);
  engine::ValueMap Reply(const Call& call, int32_t code);
};

// The rows of a table as those of its shape.
template <class Row, class Table>
std::vector<const Row*> RowsOf() {
  return {Table::_list.begin(), Table::_list.end()};
}

}  // namespace server
