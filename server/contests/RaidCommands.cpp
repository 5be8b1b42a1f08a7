// The Sleeping Colossus, whom everybody strikes together, and who is whole again every Monday.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/contests/Contests.h"
#include "server/rules/Ranking.h"
#include "server/rules/Wealth.h"
#include "server/stages/Run.h"

using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kColossusHp = 50'000'000;

struct Assault {
  int32_t damage = 0, tries = 0;
  int32_t paid = 0;  // how much of the prize
  KEEPS(damage, tries, paid)
};

// Having this page matters by itself: once it exists, AssaultOf takes the hero's score from it,
// even if nothing has been struck that week.
struct Raider {
  Weekly<Assault> assaults;
  std::vector<RankPrize> prizes;
  Stall stall;
  BOOK("raid", assaults, prizes, stall)
};

Raider& RaiderOf(const Call& call) { return call.world.Book<Raider>(*call.hero); }

// Inhabitants who are old enough strike once a day.
Assault AssaultOf(const World& world, const HeroRecord& hero, int32_t week) {
  if (const Raider* raider = world.Peek<Raider>(hero)) return raider->assaults.Of(week);
  const int32_t level = hero.stat->level, days = DaysPlayed(world.clock, week);
  if (!world.IsInhabitant(hero) || level < Constants::RaidLevel.Whole()) return {};
  // Damage goes with the square of the level and grows daily, with one try for each day. After 3
  // days, level 30 makes 3 * 900 = 2,700 times a throw of 12 to 36: from 32,400 to 97,200.
  return {days * level * level * FateOf(hero, week).RangeInclusive(12, 36), days};
}

// All the damage together may come to more than the colossus has, so the rest stops at 0: after
// 60,000,000 it is 0, not -10,000,000.
int32_t HpLeft(const Ranking& raiders) {
  return static_cast<int32_t>(std::max<int64_t>(kColossusHp - raiders.Total(), 0));
}

Answer GetRaid(const Call& call) {
  const Clock& clock = call.world.clock;
  // A dungeon_id of 0 asks for the raid of the moment and gets stage 1, whatever stage_no says.
  // Any other must be kRaidId, with a stage that FindStage knows.
  const bool asks_for_current = call.Int("dungeon_id") == 0;
  const int32_t stage_no = asks_for_current ? 1 : call.Int("stage_no");
  if ((!asks_for_current && call.Int("dungeon_id") != kRaidId) || !FindStage(kRaidId, stage_no))
    return Error("no such raid");
  const Ranking& raiders = RankRaiders(call.world, clock.Week());
  const Assault own = AssaultOf(call.world, *call.hero, clock.Week());
  // Now plus what is left of the week comes to the same second all week long, so begin and end
  // stay put however often the client asks.
  const int32_t ends = clock.Now() + clock.SecondsLeftOfWeek();
  const ValueMap raid{{"id", clock.Week()},           {"dungeon_id", kRaidId},
                      {"stage_no", stage_no},         {"custom_hp", HpLeft(raiders)},
                      {"custom_hp_max", kColossusHp}, {"round_no", clock.Week()},
                      {"time_begin", ends - kWeek},   {"time_end", ends}};
  const ValueMap standing{{"total_damage", own.damage},
                          {"try_count", own.tries},
                          {"rank", raiders.RankOf(*call.hero)},
                          {"remain_refresh_sec", clock.SecondsLeftOfDay()}};
  return ValueMap{{"result", 1}, {"raid", raid}, {"myinfo", standing}};
}

Answer GetRaiders(const Call& call) {
  const Ranking& raiders = RankRaiders(call.world, call.world.clock.Week());
  return ValueMap{{"result", 1},
                  {"rankers", ListBest(call.world, raiders, DescribeRaider)},
                  {"myrank", DescribeRaider(call.world, *call.hero, raiders.RankOf(*call.hero))}};
}

// The splinters are those that the client lets fall: three for coming, and up to three a second for damage.
Answer EndAssault(const Call& call) {
  constexpr int32_t kForComing = 3, kMostForDamage = 3 * 32;
  World& world = call.world;
  HeroRecord& hero = *call.hero;
  // With another dungeon_id CloseRun is not even called, and the answer is -1.
  const Run* run = call.Int("dungeon_id") == kRaidId ? CloseRun(call) : nullptr;
  if (!run) return Result(-1);
  // Of two who fight him at once neither loses what he has done, though the other is first to tell of it.
  const int32_t damage = std::clamp(call.Int("damage"), 0, std::max(run->colossus_hp, ColossusHp(world)));
  Assault& assault = ScoreOfThisWeek(world, Letter::Raid, RaiderOf(call).assaults);
  // The limit on damage has to be reckoned before this line, since ColossusHp counts the hero's
  // own blows too. An assault without damage is still a try.
  assault.damage += damage;
  ++assault.tries;

  // The max with 1 keeps a table value of 0 from dividing. At 1,000 damage a stone, 50,500 damage
  // gives 3 + 50 = 53 splinters, and 200,000 gives 3 + 96 = 99, which is the most.
  const int32_t splinters =
      kForComing + std::min(damage / std::max(Constants::RaidDamagePerStone.Whole(), 1), kMostForDamage);
  Give(world, hero, MakeItem(world.random, Constants::RaidStone.Whole(), splinters));
  ++hero.guide_mission->mission_raid_clear;
  hero.guide_mission->mission_raid_token += splinters;
  ++world.Book<Lifetime>(hero).done.stat_raid_clear;
  return ValueMap{{"result", 1}, {"reward", ValueMap{{"id", Constants::RaidStone.Whole()}, {"count", splinters}}}};
}

Answer ClaimRaidReward(const Call& call) { return ShowPrize(RaiderOf(call).prizes); }

constexpr Contest kRaid{RankRaiders, RowsOf<RankRewardRow, Table_Item_RaidReward_RankReward>, Letter::Raid};

Stall::Goods RaidGoods() { return RowsOf<ExchangeRewardRow, Table_Item_RaidReward>(); }
Answer ShowRaidStall(const Call& call) { return RaiderOf(call).stall.Show(call, RaidGoods()); }
Answer BuyAtRaidStall(const Call& call) { return RaiderOf(call).stall.Sell(call); }
Answer RefreshRaidStall(const Call& call) {
  return RaiderOf(call).stall.Refresh(call, RaidGoods(), Constants::RaidStoreRefresh.Whole());
}

AT_START {
  AddCommands({
      {"/stage/get_raidinfo", ForHero(GetRaid)},
      {"/stage/get_raidrank", ForHero(GetRaiders)},
      {"/stage/clear_raid1_v1", ForHero(EndAssault)},
      {"/stage/get_prevweek_reward", ForHero(ClaimRaidReward)},
      {"/stage/get_raidstore", ForHero(ShowRaidStall)},
      {"/stage/buy_raidstore", ForHero(BuyAtRaidStall)},
      {"/stage/get_raidstore_refresh", ForHero(RefreshRaidStall)},
  });
  Whenever().new_week.Add([](World& world, HeroRecord&) { PayContest(world, kRaid, &Raider::assaults); });
}

}  // namespace

// The week is part of the name, so that each week has a ranking of its own and an earlier one can
// still be asked for.
const Ranking& RankRaiders(const World& world, int32_t week) {
  return Ranking::Of(world, "raid " + std::to_string(week),
                     [&](const HeroRecord& hero) { return AssaultOf(world, hero, week).damage; });
}

// His health is stored nowhere: it is what this week's damage leaves of kColossusHp, so with a new
// week number the sum starts afresh.
int32_t ColossusHp(const World& world) { return HpLeft(RankRaiders(world, world.clock.Week())); }

int32_t RaidDamageOf(const World& world, const HeroRecord& hero) {
  return AssaultOf(world, hero, world.clock.Week()).damage;
}

// The rank is taken as given, but damage and tries are those of the current week, so this does not
// suit a ranking of another week.
ValueMap DescribeRaider(const World& world, const HeroRecord& hero, int32_t rank) {
  const Assault assault = AssaultOf(world, hero, world.clock.Week());
  return {{"rank", rank},
          {"player_id", hero.id},
          {"player_name", hero.name},
          {"player_level", hero.stat->level},
          {"total_damage", assault.damage},
          {"total_trycount", assault.tries}};
}

}  // namespace server
