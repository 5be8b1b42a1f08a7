/*
 * Turns the places of a weekly ranking into rows and prizes, and runs the stall where a hero
 * exchanges items for others. A prize is found by the first reward band that fits the place, then
 * waits in a list until it is shown once. A stall draws its offers at random, and its answers all
 * pass through one reply that first brings the countdown and the sold-out marks up to date. Buying
 * finds an offer by the id it got when it was drawn, so a refresh makes the former ids useless.
 */
#include "server/contests/Contests.h"

#include "data/lookups/Rows.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {

ValueList ListBest(const World& world, const Ranking& ranking,
                   ValueMap (*describe)(const World&, const HeroRecord&, int32_t)) {
  ValueList rows;
  for (const Ranking::Place& place : ranking.Page(0, 100)) rows.push_back(describe(world, *place.hero, place.rank));
  return rows;
}

// A band with a highest rank counts both its ends. One without covers a share of all who are
// ranked, from the top down: a ratio of 0.5 among 9 heroes gives 4.5, so rank 4 is in and rank 5
// is not.
static bool IsInBand(const RankRewardRow& band, int32_t rank, size_t ranked) {
  if (band._rank_max > 0) return rank >= band._rank_min && rank <= band._rank_max;
  return static_cast<float>(rank) <= band._rank_ratio_max * static_cast<float>(ranked);
}

std::optional<RankPrize> Contest::PrizeFor(const Ranking::Place& place, int32_t week, size_t ranked) const {
  // The first fitting band wins, so the order of the rows matters: a band by share has no lower
  // end and would swallow the top ranks if it came before theirs.
  for (const RankRewardRow* band : rewards())
    if (IsInBand(*band, place.rank, ranked))
      return RankPrize{week, place.rank, band->_reward_item_id, band->_reward_item_count};
  return std::nullopt;
}

Answer ShowPrize(std::vector<RankPrize>& prizes) {
  if (prizes.empty()) return Result(0);
  // Copied because the erasing destroys the entry. New prizes are added at the back, so the front
  // is the oldest. Nothing is given here, as the item went out by letter.
  const RankPrize prize = prizes.front();
  prizes.erase(prizes.begin());
  return ValueMap{{"result", 1},
                  {"reward", ValueMap{{"rank", prize.rank},
                                      {"round_no", prize.week},
                                      {"reward_item_id", prize.item_id},
                                      {"reward_item_count", prize.count}}}};
}

// ---- The exchange ----

static constexpr int32_t kPause = 6 * kHour;  // between two free refreshes

// Of the gold in a row, which is for a hero of level 50, others get what their level earns in the same time.
static int32_t GoldFor(Measure hero, int32_t row_count) {
  constexpr int32_t kLevelOfRows = 50, kRound = 100;
  // Whole numbers, multiplied before they are divided: a row of 5000 at level 25 gives 50 * 625 /
  // 2500 = 12, so 1200 gold. At level 1 the division gives 0, and the minimum of 1 makes it 100.
  return std::max(row_count / kRound * hero.level * hero.level / (kLevelOfRows * kLevelOfRows), 1) * kRound;
}

void Stall::Restock(const Call& call, const Goods& goods) {
  const Measure hero = MeasureOf(*call.hero);
  World& world = call.world;
  constexpr size_t kOffers = 6;
  offers.clear();
  for (Goods left = goods; offers.size() < kOffers;) {
    const ExchangeRewardRow* drawn = DrawByWeight(left, &ExchangeRewardRow::_weight, world.random);
    if (!drawn) return;
    // Erased before the skin is checked, so that a skipped row can't be drawn again and the loop
    // comes to an end. With few goods there may be fewer than six offers.
    std::erase(left, drawn);
    if (HasSkin(*call.hero, drawn->_reward_item_id)) continue;
    DBGame_tb_raid_store& offer = offers.emplace_back();
    offer.id = world.NextId();
    offer.need_item_id = drawn->_need_item_id;
    offer.need_item_count = drawn->_need_item_count;
    offer.reward_item_id = ForSmithOf(drawn->_reward_item_id, hero);
    offer.reward_item_count =
        drawn->_reward_item_id == kGold ? GoldFor(hero, drawn->_reward_item_count) : drawn->_reward_item_count;
  }
}

ValueMap Stall::Reply(const Call& call, int32_t code) {
  for (DBGame_tb_raid_store& offer : offers) {
    offer.free_refresh_remainsec = call.world.clock.SecondsUntil(next_free, kPause);
    // A skin may have come from elsewhere since the offer was drawn. The mark is only ever set
    // here, so a sold offer stays sold.
    offer.soldout |= HasSkin(*call.hero, offer.reward_item_id);
  }
  return {{"result", code}, {"items", ToList(offers)}};
}

Answer Stall::Show(const Call& call, const Goods& goods) {
  if (offers.empty()) Restock(call, goods);
  return Reply(call, 1);
}

Answer Stall::Refresh(const Call& call, const Goods& goods, int32_t price) {
  constexpr int32_t kFree = 1, kPaid = 2;
  const bool is_free = call.world.clock.SecondsUntil(next_free, kPause) == 0;
  // A free refresh costs nothing and starts the pause anew; a paid one leaves the next free one
  // where it was. Without enough soul stones the old offers stay.
  if (!is_free && !SpendSoulStones(call.account, price)) return Reply(call, -1);
  if (is_free) next_free = call.world.clock.Now() + kPause;
  Restock(call, goods);
  ValueMap reply = Reply(call, 1);
  reply["refresh_mode"] = is_free ? kFree : kPaid;
  return reply;
}

Answer Stall::Sell(const Call& call) {
  const auto offer = std::ranges::find(offers, call.Int("id"), &DBGame_tb_raid_store::id);
  // Taking the payment comes last in the condition, so nothing leaves the bags for an offer that
  // is unknown, sold or already owned.
  if (offer == offers.end() || offer->soldout || HasSkin(*call.hero, offer->reward_item_id) ||
      !TakeFromBags(*call.hero, offer->need_item_id, offer->need_item_count))
    return Reply(call, -1);
  offer->soldout = true;
  const Item bought = MakeItem(call.world.random, offer->reward_item_id, offer->reward_item_count);
  if (bought.id == kGold)
    AddGold(call.world, *call.hero, bought.count);
  else
    GiveByBagsOrMail(call.world, *call.hero, bought, Letter::Purchase);
  return Reply(call, 1);
}

}  // namespace server
