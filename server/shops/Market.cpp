/*
 * Runs the market on which players and the world's inhabitants trade. A sale goes through Sell,
 * which records it for the players involved, enters its price in the ledger and lowers or removes
 * the listing. LetInhabitantsTrade goes over the listings, buys from players, clears away
 * inhabitants' goods that are no longer open and refills the stalls by way of AddListing. The
 * founding of a world fills only the ledger, and the deletion of a hero takes its listings along.
 */
#include "server/shops/Market.h"

#include "core/AtStart.h"
#include "data/lookups/Guild.h"
#include "data/lookups/Rows.h"
#include "server/Command.h"
#include "server/guilds/Guild.h"
#include "server/people/Inhabitants.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

namespace server {
namespace {

// Both sides are entered with the full price, before the fee: a sale for 1000 adds 1000 to the
// seller's income and to the buyer's outgo, in the total as well as in the week.
void Enter(World& world, int32_t week, int32_t seller_id, int32_t buyer_id, int64_t price) {
  MarketLedger& ledger = world.Book<MarketLedger>();
  for (Trades* trades : {&ledger.total, &ledger.Change(week)}) {
    (*trades)[seller_id].income += price;
    (*trades)[buyer_id].outgo += price;
  }
}

void OfferSomething(World& world, const std::vector<const HeroRecord*>& inhabitants,
                    const std::vector<int32_t>& wares) {
  engine::Random& random = world.random;
  const int32_t item_id = DrawOne(wares, random);
  const Item item = MakeItem(random, item_id, random.RangeInclusive(1, std::min(StackSize(item_id), 20)));
  // Never so cheap that another inhabitant would pay more for it.
  const int32_t price = MarketPriceOf(item_id) * random.RangeInclusive(110, 250) / 100;
  // Dated up to a day back, so that goods put up together differ in age.
  AddListing(world, *DrawOne(inhabitants, random), item, price, world.clock.Now() - random.Range(0, kDay));
}

void FillStalls(World& world, int32_t count) {
  std::vector<int32_t> wares;
  for (const auto* item : Table_Item_Base::_list)
    if (item->_sell_price > 0 && item->_rarity <= EEquipRarity::Legend) wares.push_back(item->_key);
  const auto inhabitants = Inhabitants(world);
  for (; count > 0 && !wares.empty(); --count) OfferSomething(world, inhabitants, wares);
}

// The inhabitants have traded for two weeks before the first player comes.
void OpenMarket(World& world) {
  const auto inhabitants = Inhabitants(world);
  for (const HeroRecord* seller : inhabitants)
    for (const int32_t week : {world.clock.Week() - 1, world.clock.Week()})
      Enter(world, week, seller->id, DrawOne(inhabitants, world.random)->id,
            seller->stat->level * world.random.RangeInclusive(100, 900));
}

AT_START {
  Whenever().founding.Add(OpenMarket);
  Whenever().deletion.Add([](World& world, HeroRecord& hero) {
    // Sell and LetInhabitantsTrade look up the owner of a listing and rely on finding it, so no
    // listing may outlast its hero.
    for (const Listing* listing : world.Pages<Listing>())
      if (listing->owner_id == hero.id) world.TearOut<Listing>(listing->id);
  });
}

}  // namespace

// The owner is not changed: taking the item out of its bags is left to the caller.
void AddListing(World& world, const HeroRecord& owner, const Item& item, int64_t unit_price, int32_t since) {
  const int32_t id = world.NextId();
  world.Book<Listing>(id) = {id, owner.id, item, unit_price, unit_price, since};
}

// The amount must lie between 1 and the count that is left, as only a rest of exactly 0 takes the
// listing down.
void Sell(World& world, int32_t listing_id, const HeroRecord& buyer, int32_t amount) {
  Listing& listing = world.Book<Listing>(listing_id);
  const HeroRecord& owner = *world.PeekHero(listing.owner_id);
  DBGame_tb_player_auction_sold_log sale;
  sale.id = world.NextId();
  sale.owner_player_id = owner.id;
  sale.owner_player_name = owner.name;
  sale.item_id = listing.item.id;
  sale.item_count = amount;
  sale.item_options = listing.item.options;
  sale.date_start = listing.since;
  sale.date_sold = world.clock.Now();
  sale.buyer_id = buyer.id;
  sale.buyer_name = buyer.name;
  sale.price = listing.unit_price * amount;
  const MarketFee fee = MarketFeeOf(sale.price, GuildSkillLevel(world, owner, EGuildSkill::Haggling));
  // The fee is the seller's loss alone: with a price of 1500 and a fee of 75, sell_price is 1425,
  // while the ledger still gets 1500.
  sale.sell_price = sale.price - fee.gold;

  if (!world.IsInhabitant(owner)) world.Book<Sales>(owner).Owe(sale);
  if (!world.IsInhabitant(buyer)) world.Book<Sales>(buyer).Log(sale);
  Enter(world, world.clock.Week(), owner.id, buyer.id, sale.price);
  // Must come before the count falls: when 4 of 10 pieces are sold, priced_count holds 10 while 6
  // are left.
  listing.priced_count = std::max(listing.priced_count, listing.item.count);
  listing.item.count -= amount;
  if (listing.item.count == 0) world.TearOut<Listing>(listing_id);
}

void LetInhabitantsTrade(World& world) {
  constexpr int32_t kListings = 80, kTimeToDecide = 10 * kMinute;
  int32_t open = 0;
  for (const Listing* listing : world.Pages<Listing>()) {
    if (!world.IsInhabitant(*world.PeekHero(listing->owner_id))) {
      // A player's goods are bought whole once they have stood for kTimeToDecide at no more than
      // the market price: where that is 1000, a unit price of 1000 sells and 1001 does not.
      const bool is_tempting = listing->unit_price <= MarketPriceOf(listing->item.id);
      if (is_tempting && listing->since + kTimeToDecide <= world.clock.Now())
        Sell(world, listing->id, *DrawOne(Inhabitants(world), world.random), listing->item.count);
    } else if (listing->IsOpen(world.clock)) {
      ++open;
    } else {
      world.TearOut<Listing>(listing->id);
    }
  }
  // Refills to 80, but only from below 40: 39 open listings bring 41 new ones, 40 bring none.
  // Players' listings are not counted.
  if (open < kListings / 2) FillStalls(world, kListings - open);
}

}  // namespace server
