// Rankings of all heroes, and the snow collection.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/contests/Contests.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

using Stat = DBGame_tb_player_stat;

ValueMap DescribeFame(const HeroRecord& hero, int64_t value, int32_t rank) {
  return {{"rank", rank}, {"value", value}, {"player_id", hero.id}, {"player_name", hero.name}};
}

// Ranks by a plain number; the contests have rows of their own, which ListBest makes.
ValueList ListFamous(const Ranking& ranking, int32_t count) {
  ValueList rows;
  for (const Ranking::Place& place : ranking.Page(0, count))
    rows.push_back(DescribeFame(*place.hero, place.score, place.rank));
  return rows;
}

const Ranking& RankByGold(const World& world) { return Ranking::Of(world, "gold", &HeroRecord::gold); }

Answer GetRanks(const Call& call) {
  const World& world = call.world;
  // Without a describing function the rows hold just the score and the name. The hero's own rank
  // is told even if he is below the hundred that are listed.
  const auto reply = [&](const Ranking& ranking,
                         ValueMap (*describe)(const World&, const HeroRecord&, int32_t) = nullptr) {
    return ValueMap{{"ranklist", describe ? ListBest(world, ranking, describe) : ListFamous(ranking, 100)},
                    {"myrank", ranking.RankOf(*call.hero)}};
  };
  const std::string type = call.Text("type");
  if (type == "level") return reply(RankByLevel(world));
  if (type == "gold") return reply(RankByGold(world));
  if (type == "raid") return reply(RankRaiders(world, world.clock.Week()), DescribeRaider);
  if (type == "pvp_normal") return reply(RankFighters(world, world.clock.Week()), DescribeFighter);
  return Error("no such ranking");
}

// Whom the bard sings of. How many soul stones somebody has is nobody's business.
Answer GetFamous(const Call& call) {
  constexpr int32_t kSungOf = 5;
  constexpr std::pair<const char*, int32_t Stat::*> kVirtues[] = {
      {"level", &Stat::level},   {"fame", &Stat::fame},        {"str", &Stat::strength},
      {"dex", &Stat::dexterity}, {"int", &Stat::intelligence}, {"con", &Stat::constitution},
      {"wis", &Stat::wisdom},    {"luk", &Stat::luck},         {"produce_level", &Stat::produce_level}};
  ValueMap famous{{"cash", ValueList()}, {"gold", ListFamous(RankByGold(call.world), kSungOf)}};
  // The key names both the ranking and the entry of the reply, so two virtues must not share one.
  for (const auto& [key, stat] : kVirtues)
    famous[key] = ListFamous(
        Ranking::Of(call.world, key, [stat](const HeroRecord& hero) { return (*hero.stat).*stat; }), kSungOf);
  return famous;
}

// ---- The snowman's collection, which begins anew each month ----

struct Snow {
  // The flakes belong to this month alone; whatever was given in another one has to be looked up
  // in the others.
  int32_t month = 0, flakes = 0;
  Weekly<int32_t> others;  // the flakes of other months
  BOOK("snow", month, flakes, others)

  int32_t Of(int32_t wanted) const { return wanted == month ? flakes : others.Of(wanted); }
  // The turn gets the former month, the new one and the flakes so far, and must come before the
  // adding. Otherwise the new flakes would be counted with the old month.
  void Add(int32_t now, int32_t count) {
    others.Turn(std::exchange(month, now), now, flakes);
    flakes += count;
  }
};

int32_t FlakesOf(const World& world, const HeroRecord& hero) {
  // Inhabitants give no snow; theirs is drawn from their fate for the month, with a range that
  // grows with their level: at level 20 it is drawn from the range 0 to 40.
  if (world.IsInhabitant(hero)) return FateOf(hero, world.clock.Month()).Range(0, 2 * hero.stat->level);
  const Snow* snow = world.Peek<Snow>(hero);
  return snow ? snow->Of(world.clock.Month()) : 0;
}

const Ranking& RankBySnow(const World& world) {
  return Ranking::Of(world, "snow", [&](const HeroRecord& hero) { return FlakesOf(world, hero); });
}

ValueMap DescribeSnow(const World& world, const HeroRecord& hero) {
  // Local time, so that the month begins at midnight where the server is and not at that of UTC.
  const engine::DateTime now = engine::DateTime::FromSeconds(world.clock.Now()).ToLocal();
  DBGame_tb_event_snow_collect collection;
  collection.event_id = world.clock.Month();
  collection.item_count = FlakesOf(world, hero);
  collection.event_start = engine::DateTime(now.Year(), now.Month(), 1);
  // Counted from now by the clock's own seconds, so the length of the month needn't be known here.
  collection.event_finish = now.AddSeconds(world.clock.SecondsLeftOfMonth());
  // The page holds one place at most. If nobody is ranked the loop doesn't run, and the record
  // keeps its defaults.
  for (const Ranking::Place& best : RankBySnow(world).Page(0, 1)) {
    collection.highest = static_cast<int32_t>(best.score);
    collection.highest_player_name = best.hero->name;
  }
  return collection.ToMap();
}

Answer GetSnow(const Call& call) { return Result(DescribeSnow(call.world, *call.hero)); }

Answer GiveSnow(const Call& call) {
  const int32_t flakes = call.Int("item_count");
  // Counts below 1 are refused before the bags are touched. The flakes must be gone from the bags
  // before they are counted and thanked for, or the same ones could be given twice.
  if (flakes < 1 || !TakeFromBags(*call.hero, kSnowflake, flakes)) return Error("too few snowflakes");
  call.world.Book<Snow>(*call.hero).Add(call.world.clock.Month(), flakes);
  // The thanks grow with the gift: if the constant were 2, 5 flakes would bring 10 soul stones.
  // They come by letter, so full bags don't matter.
  SendLetter(call.world, call.hero->id, Letter::Snow,
             {MakePlainItem(kSoulStone, flakes * Constants::ThanksForSnow.Whole())});
  // Described after the adding, so the reply already has the new count.
  return GetSnow(call);
}

// The bard's list is the same for everybody and needs no hero. The snow is also sent along when a
// hero is loaded, in the same shape as its command gives.
AT_START {
  AddCommands({
      {"/rank", ForHero(GetRanks)},
      {"/statistics/famous", GetFamous},
      {"/event/get_snow", ForHero(GetSnow)},
      {"/event/give_snow", ForHero(GiveSnow)},
  });
  Whenever().loading.Add(
      [](World& world, HeroRecord& hero, ValueMap& map) { map["event_snow_collect"] = DescribeSnow(world, hero); });
}

}  // namespace
}  // namespace server
