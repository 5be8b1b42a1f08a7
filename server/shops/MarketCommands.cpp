// The commands of the market.
#include "core/AtStart.h"
#include "core/ScriptExtensions.h"
#include "data/lookups/Quests.h"
#include "records/Pvp.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "server/shops/Market.h"
#include "tables/Buff.h"
#include "tables/Item.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// ---- Lists ----

ValueMap DescribeListing(const World& world, const Listing& listing) {
  DBGame_tb_player_auction record;
  record.id = listing.id;
  record.owner_player_id = listing.owner_id;
  record.owner_player_name = world.PeekHero(listing.owner_id)->name;
  record.item_id = listing.item.id;
  record.item_count = listing.item.count;
  record.item_options = listing.item.options;
  record.date_start = world.clock.ToLocal(listing.since);
  record.timestamp_date_start = listing.since;
  // Both prices are totals for the pieces still on offer, not for one piece. With 4 left at 50,
  // after an earlier 80, the client gets 200 and an original price of 320.
  record.price = listing.Price();
  record.price_origin = listing.first_unit_price * listing.item.count;
  return record.ToMap();
}

// The part of a list that a call asks for by "offset" and "limit".
template <class T>
std::span<const T> PageOf(const Call& call, const std::vector<T>& all) {
  constexpr int32_t kLongestPage = 100;
  // An offset below zero counts as zero, and one past the end leaves an empty page instead of
  // running off the list. Of 250 entries, offset 200 with limit 100 gives the last 50. The page is
  // a view into the list passed in, so that list must outlive it.
  const auto rest = std::span(all).subspan(std::min<size_t>(std::max(call.Int("offset"), 0), all.size()));
  return rest.first(std::min<size_t>(std::clamp(call.Int("limit"), 0, kLongestPage), rest.size()));
}

ValueMap ListListings(const World& world, std::span<const Listing* const> listings) {
  ValueList list;
  for (const Listing* listing : listings) list.push_back(DescribeListing(world, *listing));
  return Result(std::move(list));
}

// The switch of a search that a kind of item belongs to.
const char* CategoryOf(EItemType type) {
  using enum EItemType;
  static const std::map<EItemType, const char*> kCategories{
      {Weapon, "weapon"}, {Helm, "defense"},       {Armor, "defense"},       {Gloves, "defense"},
      {Shoes, "defense"}, {Necklace, "accessory"}, {Earring, "accessory"},   {Ring, "accessory"},
      {Food, "food"},     {Potion, "potion"},      {Tool, "tool"},           {Gem, "gem"},
      {Ore, "ore"},       {Material, "material"},  {SkillBook, "skillbook"}, {Rune, "rune"}};
  // Types that the map does not name fall under the switch "etc", so a new item type can be
  // searched for before it is added here.
  return kCategories.contains(type) ? kCategories.at(type) : "etc";
}

// Reads the comma-separated ids of a search. An empty set means that the search is not narrowed to
// certain items, not that nothing fits.
std::set<int32_t> WantedItems(const Call& call) {
  std::set<int32_t> wanted;
  std::istringstream ids(call.Words("item_ids", 8000));
  for (std::string id; std::getline(ids, id, ',');) wanted.insert(ScriptExtensions::AsInt(id));
  return wanted;
}

// Collects pointers to the listings, strikes out what does not fit, sorts the rest and describes
// just one page of it. The inhabitants must trade first: they may add listings or buy them up, and
// the pointers are gathered only afterwards.
Answer SearchMarket(const Call& call) {
  LetInhabitantsTrade(call.world);
  const std::set<int32_t> wanted = WantedItems(call);
  std::vector<const Listing*> found = call.world.Pages<Listing>();
  std::erase_if(found, [&](const Listing* listing) {
    const auto* item = Table_Item_Base::GetItem(listing->item.id);
    // Items without a level count as level 1, so a search from level 1 upwards finds them too.
    const int32_t level = item ? std::max(item->_item_level, 1) : 0;
    return !item || !listing->IsOpen(call.world.clock) || call.Int(CategoryOf(item->_item_type)) != 1 ||
           level < call.Int("item_min_level") || level > call.Int("item_max_level") ||
           (!wanted.empty() && !wanted.contains(item->_key));
  });
  const bool by_price = call.Text("order_by") == "price/item_count";
  // Sorts by the price of one piece, or else by the time of listing. The sort goes upwards and is
  // reversed below unless the call wants it ascending, which also turns round the order of equal
  // entries.
  std::ranges::stable_sort(found, {},
                           [=](const Listing* listing) { return by_price ? listing->unit_price : listing->since; });
  if (call.Int("order_asc") != 1) std::ranges::reverse(found);
  return ListListings(call.world, PageOf(call, found));
}

// Goods whose time is over are included. The owner has to see them to take them back, and they go
// on filling the stall in PutUpForSale until they are removed.
std::vector<const Listing*> OwnListings(const Call& call) {
  std::vector<const Listing*> listings = call.world.Pages<Listing>();
  std::erase_if(listings, [&](const Listing* listing) { return listing->owner_id != call.hero->id; });
  return listings;
}

// The client replaces these two lists whatever page it asks for, so they come whole.
Answer GetOwnListings(const Call& call) {
  LetInhabitantsTrade(call.world);
  return ListListings(call.world, OwnListings(call));
}
Answer GetUnpaidSales(const Call& call) {
  const Sales* sales = call.world.Peek<Sales>(*call.hero);
  if (!sales) return Result(ValueList());
  return Result(ToList(std::span(sales->unpaid).last(std::min(sales->unpaid.size(), Sales::kMostTrades))));
}

// Works on a copy, because the record keeps the oldest first and the client is shown the newest
// first. The list is reversed before the page is cut, so offset 0 is the latest trade.
Answer GetPaidSales(const Call& call) {
  const Sales* known = call.world.Peek<Sales>(*call.hero);
  auto sales = known ? known->paid : std::vector<Sales::Trade>();
  std::ranges::reverse(sales);
  return Result(ToList(PageOf(call, sales)));
}

Answer GetMarketStatistics(const Call& call) {
  constexpr int32_t kLastWeek = 1, kThisWeek = 2;
  constexpr size_t kBest = 10;
  const MarketLedger* known = call.world.Peek<MarketLedger>();
  const MarketLedger ledger = known ? *known : MarketLedger();
  const int32_t period = call.Int("stat_type"), week = call.world.clock.Week();
  // Any period other than the two weeks gives the totals of all time.
  const Trades trades = period == kThisWeek   ? ledger.Of(week)
                        : period == kLastWeek ? ledger.Of(week - 1)
                                              : ledger.total;
  const auto list_best = [&](const char* key, int64_t Trade::*gold) {
    // Sorted by amount, the largest first. A multimap keeps heroes with equal amounts, where a map
    // would drop all but one; they stay in the order of their ids, in which the trades are walked.
    // Heroes who can't be found or have no gold of this kind are left out.
    std::multimap<int64_t, const HeroRecord*, std::greater<>> ranking;
    for (const auto& [hero_id, trade] : trades)
      if (const HeroRecord* hero = call.world.PeekHero(hero_id); hero && trade.*gold > 0)
        ranking.emplace(trade.*gold, hero);
    ValueList best;
    for (const auto& [amount, hero] : ranking)
      if (best.size() < kBest) best.push_back(ValueMap{{"id", hero->id}, {"player_name", hero->name}, {key, amount}});
    return best;
  };
  return ValueMap{{"best_seller", list_best("income", &Trade::income)},
                  {"best_buyer", list_best("outgo", &Trade::outgo)}};
}

// ---- Selling ----

// Two perks of the moon widen a stall.
size_t MostListings(const HeroRecord& hero) {
  // Every matching perk with at least one point adds ten places: 10 without, 20 with one, 30 with
  // two.
  size_t most = 10;
  for (const auto& [perk_id, perk] : hero.perks) {
    const auto* row = Table_Perk::GetItem(perk_id);
    if (row && perk->point > 0 && (row->_buf == EBufType::Perk_18_Moon_2_0 || row->_buf == EBufType::Perk_18_Moon_2_1))
      most += 10;
  }
  return most;
}

// The price of one of `count` pieces, by the call's "item_price" for all; none when that is too little or too much.
std::optional<int64_t> AskedUnitPrice(const Call& call, int32_t count) {
  constexpr int64_t kHighestUnitPrice = 100'000'000'000;
  // The division rounds down, so the total may shrink a little: 1000 for 3 pieces becomes 333
  // each, or 999 together. 2 gold for 3 pieces becomes 0 and is refused. The count must not be
  // zero; the callers see to that.
  const int64_t unit_price = call.Int64("item_price") / count;
  return unit_price > 0 && unit_price <= kHighestUnitPrice ? std::optional(unit_price) : std::nullopt;
}

// Checks everything before it changes anything, so a refusal leaves bags and market as they were.
Answer PutUpForSale(const Call& call) {
  constexpr int32_t kNotFound = -1, kUnfit = -2, kStallFull = -4;
  BagRow* row = FindFilled(*call.hero, call.Int("inven_uid"));
  const int32_t count = call.Int("item_count");
  if (!row || count < 1 || count > row->item_count) return Result(kNotFound);
  const auto* item = Table_Item_Base::GetItem(row->item_id);
  if (!item || item->_item_type == EItemType::Quest || !ItemIn(*row).CanChangeHands()) return Result(kUnfit);
  // Expired goods count here as well, as OwnListings does not look at the time.
  if (OwnListings(call).size() >= MostListings(*call.hero)) return Result(kStallFull);
  const auto unit_price = AskedUnitPrice(call, count);
  if (!unit_price) return Result(0);
  // The listing is made while the row still holds the goods, since their id and options are read
  // from it. Only then are the pieces taken from the bag.
  AddListing(call.world, *call.hero, {row->item_id, count, row->item_options}, *unit_price, call.world.clock.Now());
  row->Consume(count);
  NoteService(*call.hero, EQuestType::Market_Register);
  return Result(1);
}

// Looks with Peek first, and opens the listing for change only once it is known to exist and to be
// the hero's. Another hero's listing is treated like one that is gone.
Listing* FindOwnListing(const Call& call) {
  const Listing* listing = call.world.Peek<Listing>(call.Int("auction_uid"));
  return listing && listing->owner_id == call.hero->id ? &call.world.Book<Listing>(listing->id) : nullptr;
}

// Offers the same goods under another id.
Listing& Relist(World& world, const Listing& old) {
  const int32_t id = world.NextId();
  // The copy brings the old id along, so it is set anew. The starting time is kept: a higher price
  // buys no further days on the market. The old listing is gone afterwards, so callers must go on
  // with the one returned.
  Listing& listing = world.Book<Listing>(id) = old;
  listing.id = id;
  world.TearOut<Listing>(old.id);
  return listing;
}

// A buyer only names the price of all pieces that he has seen. Fewer and dearer ones could come to the same, so goods
// whose price rises are a new listing.
Answer ChangePrice(const Call& call) {
  Listing* listing = FindOwnListing(call);
  if (!listing || !listing->IsOpen(call.world.clock)) return Result(-1);
  // Some pieces may have been sold since the owner last saw the stall.
  const auto unit_price = AskedUnitPrice(call, std::max(call.Int("item_count"), listing->item.count));
  if (!unit_price) return Result(0);
  // Suppose 5 pieces at 100 were seen for 500, and the last 2 now cost 250 each: the total is 500
  // again. Under the new id the buyer's old request finds nothing. A lower price can keep the id,
  // since the old total is then above what HasCost accepts.
  if (*unit_price > listing->unit_price) listing = &Relist(call.world, *listing);
  // Has to come before the new price is stored, as it compares the two. The count belongs to the
  // old price and would let HasCost accept totals that were never shown at the new one.
  if (*unit_price != listing->unit_price) listing->priced_count = 0;
  listing->unit_price = *unit_price;
  listing->first_unit_price = std::max(listing->first_unit_price, *unit_price);
  return Result(1);
}

// Goods can be taken back in their first minute, and once their time is over.
Answer TakeOffMarket(const Call& call) {
  constexpr int32_t kGone = -1, kBagsFull = -2, kNotYet = -3;
  const Listing* listing = FindOwnListing(call);
  if (!listing) return Result(kGone);
  // A listing moved by Relist keeps its starting time, so raising the price does not open another
  // minute for taking goods back.
  if (listing->IsOpen(call.world.clock) && call.world.clock.Now() > listing->since + kMinute) return Result(kNotYet);
  // The goods go into the bags before the listing is torn out. If they don't fit, the listing
  // stays and nothing is lost.
  if (PutIntoBags(*call.hero, listing->item).empty()) return Result(kBagsFull);
  call.world.TearOut<Listing>(listing->id);
  return Result(1);
}

// Destroys the goods: nothing goes back into the bags. Unlike taking them back, this works at any
// time.
Answer ThrowListingAway(const Call& call) {
  const Listing* listing = FindOwnListing(call);
  if (listing) call.world.TearOut<Listing>(listing->id);
  return Result(listing ? 1 : -1);
}

// Pays out one sale, or without an id all.
ValueMap PayOut(const Call& call, std::optional<int32_t> sale_id) {
  Sales& sales = call.world.Book<Sales>(*call.hero);
  const auto is_due = [&](const auto& sale) { return !sale_id || sale.id == *sale_id; };
  int64_t gold = 0;
  // Each sale is copied, since it gets its date and moves to the paid ones while the unpaid list
  // is being walked. The list itself is thinned out only after the loop, by the same test.
  for (auto sale : sales.unpaid) {
    if (!is_due(sale)) continue;
    gold += sale.sell_price;
    sale.date_get_reward = call.world.clock.Now();
    sales.Log(std::move(sale));
  }
  std::erase_if(sales.unpaid, is_due);
  // The gold for sales pushed out of the full list has no entry to collect it by, so it comes
  // along once the last unpaid sale is settled. The exchange sets it to zero, so that it is paid
  // once.
  if (sales.unpaid.empty()) engine::Increase(gold, std::exchange(sales.owed, 0));
  AddGold(call.world, *call.hero, gold);
  if (gold > 0) NoteService(*call.hero, EQuestType::Market_Sell);
  return Result(gold);
}

Answer CollectPayment(const Call& call) { return PayOut(call, call.Int("auction_uid")); }
Answer CollectAllPayments(const Call& call) { return PayOut(call, std::nullopt); }

// ---- Buying ----

Answer BuyOnMarket(const Call& call) {
  constexpr int32_t kLacksGold = -1, kGone = -2, kPriceChanged = -3, kBagsFull = -4, kNotThatMany = -5, kOwnGoods = -6;
  HeroRecord& hero = *call.hero;
  const Listing* listing = call.world.Peek<Listing>(call.Int("auction_uid"));
  if (!listing || !listing->IsOpen(call.world.clock) || StackSize(listing->item.id) < 1) return Result(kGone);
  if (listing->owner_id == hero.id) return Result(kOwnGoods);
  // A copy of the goods with the wanted count, since Sell changes the listing itself.
  const Item item{listing->item.id, call.Int("amount"), listing->item.options};
  if (item.count < 1) return Result(0);
  // The request names the total for all pieces seen, not for the amount wanted. If 10 were offered
  // at 50 and 3 are sold, 500 still passes, as do the multiples of 50 down to 350.
  if (!listing->HasCost(call.Int64("request_price"))) return Result(kPriceChanged);
  if (item.count > listing->item.count) return ValueMap{{"result", kNotThatMany}, {"remains", listing->item.count}};
  if (!HasRoom(hero, item)) return Result(kBagsFull);
  // The first step that changes anything, so it stands after the other checks: gold is not taken
  // for goods that are gone or don't fit. The hero pays the unit price times the amount, whatever
  // total the request named.
  if (!SpendGold(call.world, hero, listing->unit_price * item.count)) return Result(kLacksGold);
  PutIntoBags(hero, item);
  Sell(call.world, listing->id, hero, item.count);
  NoteService(hero, EQuestType::Market_Buy);
  return Result(1);
}

// Search and statistics don't touch call.hero. The other handlers use it without a check, so they
// are registered through ForHero, and a new one that needs the hero must be too.
AT_START {
  AddCommands({
      {"/item/auction/list", SearchMarket},
      {"/item/auction/mylist", ForHero(GetOwnListings)},
      {"/item/auction/mysoldlist", ForHero(GetUnpaidSales)},
      {"/item/auction/logs", ForHero(GetPaidSales)},
      {"/statistics/market", GetMarketStatistics},
      {"/item/auction/add", ForHero(PutUpForSale)},
      {"/item/auction/modify", ForHero(ChangePrice)},
      {"/item/auction/cancel_sell", ForHero(TakeOffMarket)},
      {"/item/auction/discard", ForHero(ThrowListingAway)},
      {"/item/auction/get_payment", ForHero(CollectPayment)},
      {"/item/auction/get_all_payments", ForHero(CollectAllPayments)},
      {"/item/auction/buy", ForHero(BuyOnMarket)},
  });
}

}  // namespace
}  // namespace server
