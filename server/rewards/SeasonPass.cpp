/*
 * Keeps a hero's clears for the current month and gives the rewards of the tiers they reach, in
 * three kinds: free, for an ad, and paid. The commands, the hooks and the two public functions all
 * get the state from SeasonOf, which first closes a month that has passed and posts what was
 * earned in it. Claim both checks and records a taking, for the player's own requests as for that
 * closing letter, so the two can't give the same reward twice.
 */
#include "server/rewards/SeasonPass.h"

#include "core/AtStart.h"
#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "tables/Pass.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kFreeReward = 0, kAdReward = 1, kPaidReward = 2;

struct Season {
  int32_t month = 0;
  int32_t clears = 0;
  bool is_paid = false, was_seen = false;
  std::set<std::pair<int32_t, int32_t>> claimed;  // tier and kind of reward
  KEEPS(month, clears, is_paid, was_seen, claimed)
};

// Being a Season itself, it can be copied into `others` and restored from there without the list
// coming along.
struct CurrentSeason : Season {
  std::vector<Season> others;  // the last ones, for when a clock that has shown another month is put right
  BOOK("season", month, clears, is_paid, was_seen, claimed, others)
};

// Whatever is neither free nor ad counts as paid here, so a kind from outside must be checked
// first.
ItemCount RewardOf(const PassTierRow& tier, int32_t kind) {
  return kind == kFreeReward ? ItemCount{tier._free_reward_id, tier._free_reward_count}
         : kind == kAdReward ? ItemCount{tier._ad_reward_id, tier._ad_reward_count}
                             : ItemCount{tier._vip_reward_id, tier._vip_reward_count};
}

// Notes that a reward is taken. False if it was already, or hasn't been earned.
bool Claim(Season& season, const PassTierRow& tier, int32_t kind) {
  // The emplace stands last because it records the taking; a refusal by the tests before it leaves
  // no mark. With a target of 10, 9 clears give false, and 10 give true once for that kind.
  return season.clears >= tier._target_value2 && (season.is_paid || kind != kPaidReward) &&
         season.claimed.emplace(tier._key, kind).second;
}

// What was earned and not taken comes in one letter once the season is over; but for a film one has to see it.
void SendWhatIsLeft(World& world, const HeroRecord& hero, Season& season) {
  std::vector<Item> earned;
  for (const PassTierRow* tier : Table_Pass_StageClear::_list)
    for (const int32_t kind : {kFreeReward, kPaidReward}) {
      // Marking the claim here too keeps the reward from being taken again if the clock returns to
      // this month.
      if (!Claim(season, *tier, kind)) continue;
      for (const Item& item : MakeItems(world, {RewardOf(*tier, kind)})) {
        // Plain items of one id become one entry, so 100 and 50 make 150. Those with options stay
        // apart, since the options belong to the single piece.
        const auto same = std::ranges::find(earned, item.id, &Item::id);
        if (same == earned.end() || item.options)
          earned.push_back(item);
        else
          same->count += item.count;
      }
    }
  if (!earned.empty()) SendLetter(world, hero.id, Letter::SeasonPass, earned);
}

Season& SeasonOf(World& world, const HeroRecord& hero) {
  constexpr size_t kMostOthers = 3;
  CurrentSeason& current = world.Book<CurrentSeason>(hero);
  const int32_t month = world.clock.Month();
  if (current.month == month) return current;

  // Month 0 means that the book has had no season yet, so there is nothing to close.
  if (current.month != 0) {
    SendWhatIsLeft(world, hero, current);
    // The copy is made after the letter, so that it holds the claims which the letter has marked.
    current.others.push_back(current);
  }
  const auto known = std::ranges::find(current.others, month, &Season::month);
  // This has to copy before the erase below, which invalidates `known`. Only the Season part is
  // assigned; `others` stays as it is.
  static_cast<Season&>(current) = known == current.others.end() ? Season{.month = month} : *known;
  std::erase_if(current.others, [&](const Season& other) { return other.month == month; });
  // A call adds one season at most, so dropping one is enough: with 1, 2 and 3 kept, leaving 4
  // drops 1.
  if (current.others.size() > kMostOthers) current.others.erase(current.others.begin());
  return current;
}

ValueMap DescribeRight(World& world, const HeroRecord& hero) {
  return {{"paid_pass_stageclear_remains", SeasonOf(world, hero).is_paid ? world.clock.SecondsLeftOfMonth() : 0}};
}

Answer GetPass(const Call& call) {
  Season& season = SeasonOf(call.world, *call.hero);
  ValueList tiers;
  for (const PassTierRow* tier : Table_Pass_StageClear::_list) {
    const auto taken = [&](int32_t kind) { return season.claimed.contains({tier->_key, kind}) ? 1 : 0; };
    tiers.push_back(ValueMap{{"step", tier->_key},
                             {"get_free", taken(kFreeReward)},
                             {"get_ad", taken(kAdReward)},
                             {"get_paid", taken(kPaidReward)}});
  }
  // The exchange reads the flag and sets it at once, so a season is reported as new only the first
  // time it is asked for.
  const ValueMap about{{"pass_stageclear_season_remains", call.world.clock.SecondsLeftOfMonth()},
                       {"new_season_stageclear", std::exchange(season.was_seen, true) ? 0 : 1},
                       {"clear_count", season.clears}};
  return ValueMap{{"result", 1},
                  {"pass_stageclear", std::move(tiers)},
                  {"pass_right", DescribeRight(call.world, *call.hero)},
                  {"pass_season", about}};
}

Answer ClaimPassReward(const Call& call) {
  Season& season = SeasonOf(call.world, *call.hero);
  const PassTierRow* tier = Table_Pass_StageClear::GetItem(call.Int("step"));
  const int32_t kind = call.Int("type");
  // The range is checked before Claim: a kind of 3 would pass there without the paid pass, and
  // RewardOf would then give the paid reward for it. Claim comes last because it changes the
  // season.
  if (!tier || kind < kFreeReward || kind > kPaidReward || !Claim(season, *tier, kind)) return Result(0);
  SendLetter(call.world, call.hero->id, Letter::SeasonPass, MakeItems(call.world, {RewardOf(*tier, kind)}));
  return Result(1);
}

AT_START {
  AddCommands(
      {{"/player/pass_stageclear_get", ForHero(GetPass)}, {"/player/pass_stageclear_claim", ForHero(ClaimPassReward)}});
  Whenever().seasoning.Add([](World& world, HeroRecord& hero) { SeasonOf(world, hero).clears = 12; });
  Whenever().loading.Add(
      [](World& world, HeroRecord& hero, ValueMap& map) { map["pass_right"] = DescribeRight(world, hero); });
}

}  // namespace

// Through SeasonOf, the first clear of a new month closes the old season and counts for the new
// one.
void CountClearForSeason(World& world, const HeroRecord& hero) { ++SeasonOf(world, hero).clears; }
// Tiers reached before the purchase open as well, because Claim looks at the flag when a reward is
// taken.
void GrantPaidPass(World& world, const HeroRecord& hero) { SeasonOf(world, hero).is_paid = true; }

}  // namespace server
