#pragma once
#include "engine/value/Numbers.h"
#include "records/Shop.h"
#include "server/World.h"
#include "server/rules/Item.h"
#include "server/rules/Ranking.h"

// The market on which heroes sell to each other, and on which the made-up inhabitants trade as well.
namespace server {

// Goods on offer; a numbered page of the world.
struct Listing {
  static constexpr int32_t kDuration = 3 * kDay;  // then it only waits for its owner

  int32_t id = 0, owner_id = 0;
  Item item;
  int64_t unit_price = 0;
  int64_t first_unit_price = 0;  // the highest that it has had: buyers see the discount
  int32_t since = 0;
  int32_t priced_count = 0;  // the pieces before the first was sold at this price; 0 if none has been
  BOOK("listing", id, owner_id, item, unit_price, first_unit_price, since, priced_count)

  int64_t Price() const { return unit_price * item.count; }
  // Whether all pieces together have cost that since the price of one changed last.
  bool HasCost(int64_t price) const {
    return price >= Price() && price <= unit_price * std::max(priced_count, item.count) &&
           price % std::max<int64_t>(unit_price, 1) == 0;
  }
  bool IsOpen(const Clock& clock) const { return clock.Now() < since + kDuration; }
};

// What a hero has sold.
struct Sales {
  using Trade = DBGame_tb_player_auction_sold_log;
  static constexpr size_t kMostTrades = 100;  // of each kind

  std::vector<Trade> unpaid, paid;  // the oldest first; purchases stand among the paid
  int64_t owed = 0;                 // for sales that no longer stand among the unpaid

  void Log(Trade trade) {
    paid.push_back(std::move(trade));
    if (paid.size() > kMostTrades) paid.erase(paid.begin());
  }
  void Owe(Trade sale) {
    unpaid.push_back(std::move(sale));
    const auto rest = unpaid.end() - static_cast<std::ptrdiff_t>(std::min(unpaid.size(), kMostTrades));
    for (auto old = unpaid.begin(); old != rest; ++old) {
      engine::Increase(owed, old->sell_price);
      Log(std::move(*old));
    }
    unpaid.erase(unpaid.begin(), rest);
  }
  BOOK("stall", unpaid, paid, owed)
};

// The gold that each hero has taken in and spent on the market, by week.
struct Trade {
  int64_t income = 0, outgo = 0;
  KEEPS(income, outgo)
};
using Trades = std::map<int32_t, Trade>;  // by hero
struct MarketLedger : Weekly<Trades> {
  Trades total;
  BOOK("market ledger", total, weeks)
};

void AddListing(World& world, const HeroRecord& owner, const Item& item, int64_t unit_price, int32_t since);
// Takes pieces off a listing and books the sale for its owner, less the fee. Goods and gold of the buyer are the
// caller's business.
void Sell(World& world, int32_t listing_id, const HeroRecord& buyer, int32_t amount);

// Lets the inhabitants do what they would have done by now: offer fresh goods, and buy what players offer at a fair
// price.
void LetInhabitantsTrade(World& world);

}  // namespace server
