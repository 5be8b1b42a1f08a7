#pragma once
#include "records/Pvp.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"
#include "tables/Reward.h"

// What the raid and the league have in common: a ranking for each week, rewards for its ranks, and an exchange.
namespace server {

const Ranking& RankRaiders(const World& world, int32_t week);
// What the colossus has left this week.
int32_t ColossusHp(const World& world);
// What the hero has done to the colossus this week.
int32_t RaidDamageOf(const World& world, const HeroRecord& hero);
const Ranking& RankFighters(const World& world, int32_t week);
// The rows of those rankings, for this week.
engine::ValueMap DescribeRaider(const World& world, const HeroRecord& hero, int32_t rank);
engine::ValueMap DescribeFighter(const World& world, const HeroRecord& hero, int32_t rank);

// The rows of the first hundred of a ranking.
engine::ValueList ListBest(const World& world, const Ranking& ranking,
                           engine::ValueMap (*describe)(const World&, const HeroRecord&, int32_t));

// Where a hero has ended a week that is over, and what he was sent for it.
struct RankPrize {
  int32_t week = 0, rank = 0, item_id = 0, count = 0;
  KEEPS(week, rank, item_id, count)
};

// A ranking that pays its best when a week is over, by letter, whether or not they come back soon.
struct Contest {
  const Ranking& (*rank)(const World&, int32_t week);
  std::vector<const RankRewardRow*> (*rewards)();
  Letter letter;

  // What that place earns; none below the last reward.
  std::optional<RankPrize> PrizeFor(const Ranking::Place& place, int32_t week, size_t ranked) const;
};

// When a contest was last paid, by the number of its letter.
struct Payday {
  int32_t week = 0;
  BOOK("payday", week)
};

// The score of a hero who goes on in this week. So it is not over, even if a clock that was ahead has had it paid.
template <class Score>
Score& ScoreOfThisWeek(World& world, Letter letter, Weekly<Score>& record) {
  world.Book<Payday>(static_cast<int32_t>(letter)).week = world.clock.Week();
  return record.Change(world.clock.Week());
}

// Pays everybody for the weeks that are over since the last time. `Page` is a hero's page about the contest, where
// `prizes` wait to be shown to him. A clock that was ahead may have ended a week too soon: once it really ends, whoever
// has come further gets the rest of his prize.
template <class Page, class Score>
void PayContest(World& world, const Contest& contest, Weekly<Score> Page::*record) {
  const int32_t now = world.clock.Week();
  const int32_t last = std::exchange(world.Book<Payday>(static_cast<int32_t>(contest.letter)).week, now);
  if (last >= now) return;
  std::set<int32_t> weeks;
  for (const HeroRecord* hero : world.Heroes())
    if (const Page* page = world.Peek<Page>(*hero))
      for (const auto& [week, score] : (page->*record).weeks)
        if (week >= last && week < now) weeks.insert(week);
  for (const int32_t week : weeks) {
    const Ranking& ranking = contest.rank(world, week);
    for (const Ranking::Place& place : ranking.Places()) {
      auto prize = contest.PrizeFor(place, week, ranking.Count());
      if (!prize || !world.Peek<Page>(*place.hero)) continue;
      Page& page = world.Book<Page>(*place.hero);
      int32_t& paid = (page.*record).Change(week).paid;
      if (paid >= prize->count) continue;
      prize->count -= std::exchange(paid, prize->count);
      SendLetter(world, place.hero->id, contest.letter, MakeItems(world, {{prize->item_id, prize->count}}));
      page.prizes.push_back(*prize);
    }
  }
}

// Tells of the oldest prize that the hero hasn't been shown yet.
Answer ShowPrize(std::vector<RankPrize>& prizes);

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
  void Restock(const Call& call, const Goods& goods);
  engine::ValueMap Reply(const Call& call, int32_t code);
};

// The rows of a table as those of its shape.
template <class Row, class Table>
std::vector<const Row*> RowsOf() {
  return {Table::_list.begin(), Table::_list.end()};
}

}  // namespace server
