/*
 * Puts an item with an id the game no longer knows straight into the server's world, then sends
 * the player's ordinary requests at it. One test lays it on the market, where a search must pass
 * over it, its owner keep it and a buyer be refused. The other puts it into a bag, where it must
 * outlast every command sent to take it.
 */
#include "enums/Combat.h"
#include "server/guilds/Guild.h"
#include "server/rules/Bags.h"
#include "server/shops/Market.h"
#include "tests/game/OnServer.h"

using engine::ValueMap;

namespace {

// A world that a newer version has played in, or one whose item an update has taken out.
struct UnknownItems : OnServer {
  static constexpr int32_t kUnknown = 987'654;

  UnknownItems() { must_agree = false; }  // the commands are sent past the mirror

  void Offer(const char* seller) {
    OnTheServer([&](server::World& world, server::HeroRecord&) {
      server::AddListing(world, *world.PeekHero(seller), {kUnknown}, 5, world.clock.Now() - server::kHour);
    });
  }
};

TEST_F(UnknownItems, LieOnTheMarketWithoutHarm) {
  Offer("Aldric");
  Offer("Maren");
  // The search is as wide as can be, with all four kinds asked for, so that a missing listing is
  // missing for its id.
  ValueMap search{{"item_max_level", 1000}, {"limit", 100}};
  for (const char* kind : {"weapon", "defense", "material", "etc"}) search[kind] = 1;
  const ValueMap found = Ask("/item/auction/list", search);
  ASSERT_TRUE(found.FindList("result"));
  // An empty result would let the loop below pass without a single comparison.
  EXPECT_FALSE(found.FindList("result")->empty());
  for (const engine::Value& listing : *found.FindList("result"))
    EXPECT_FALSE(*listing.Map()->Find("item_id") == kUnknown);
  EXPECT_EQ(Ask("/item/auction/mylist").FindList("result")->size(), 1u) << "its owner still has it";

  // Stays 0 if the other hero's listing is not found. His own would not do, as this is about a
  // buyer.
  int32_t id = 0;
  OnTheServer([&](server::World& world, server::HeroRecord& hero) {
    for (const server::Listing* listing : world.Pages<server::Listing>())
      if (listing->item.id == kUnknown && listing->owner_id != hero.id) id = listing->id;
  });
  EXPECT_EQ(Ask("/item/auction/buy", {{"auction_uid", id}, {"amount", 1}, {"request_price", 5}}),
            ValueMap({{"result", -2}}));
}

TEST_F(UnknownItems, StayInTheBagsWhoeverIsToTakeThem) {
  int32_t row_id = 0;
  OnTheServer([&](server::World&, server::HeroRecord& hero) {
    server::BagRow& row = *server::FirstEmptyRow(hero);
    server::PutInto(row, {kUnknown});
    row_id = row.id;
  });
  const ValueMap request{
      {"inven_uid", row_id}, {"item_uid", row_id}, {"item_id", kUnknown}, {"item_count", 1}, {"item_price", 5}};
  // Any reply will do here, a refusal too. What counts is that the row is still filled after all
  // eight.
  for (const char* path : {"/item/auction/add", "/store/sell", "/item/inn_warehouse/put_v3", "/item/change_vested",
                           "/item/engrave", "/skill/read_skillbook", "/item/bookcase/put", "/item/decocase/put"})
    EXPECT_FALSE(Ask(path, request).empty()) << path;
  OnTheServer([&](server::World&, server::HeroRecord& hero) { EXPECT_TRUE(server::FindFilled(hero, row_id)); });
}

}  // namespace
