// A hero's lantern draws in gold and experience while nobody looks, for eight hours at most.
#include "core/AtStart.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Wealth.h"
#include "tables/Attendance.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Turns the time since a hero's lantern was last emptied into gold and experience. Both commands
// measure it with MinutesBurnt: one only tells whether the least time has passed, the other pays
// by the rates for the hero's level and starts the lantern anew. The start time is kept in the
// hero's book, and a new day sets it if it is still 0.
constexpr int32_t kLeastMinutes = 10, kMostMinutes = 8 * 60;

struct Lantern {
  int32_t lit = 0;  // when it was last emptied, in seconds since 1970
  BOOK("offline", lit)
};

int32_t MinutesBurnt(const Call& call) {
  // The upgrade adds a fraction of the eight hours: 0.25 makes 600 minutes out of 480.
  const auto most = static_cast<int32_t>(kMostMinutes * (1 + call.hero->upgrade->OfflineMaxTimeUp()));
  int32_t& lit = call.world.Book<Lantern>(*call.hero).lit;
  // Written back through the reference, so the minutes cannot be negative and count from the
  // clock's new time.
  lit = std::min(lit, call.world.clock.Now());  // the clock may have been put back since
  return std::min((call.world.clock.Now() - lit) / kMinute, most);
}

// Both ends of a range belong to it. Null means no rates for that level, and then nothing is paid.
const Table_OfflineReward::Values* RatesFor(int32_t level) {
  for (const auto* rates : Table_OfflineReward::_list)
    if (level >= rates->_level_min && level <= rates->_level_max) return rates;
  return nullptr;
}

Answer HasOfflineRewards(const Call& call) { return MinutesBurnt(call) >= kLeastMinutes ? Result(1) : ValueMap(); }

// A count includes its bonus.
Answer CollectOfflineRewards(const Call& call) {
  const int32_t minutes = MinutesBurnt(call);
  const auto* rates = RatesFor(call.hero->stat->level);
  ValueList rewards;
  const auto give = [&](int32_t item_id, float a_minute, int32_t most) {
    // The most is applied before the bonus, which may therefore exceed it. At 1.5 a minute, 100
    // minutes make 150; a most of 120 cuts that to 120, and a bonus of 0.25 adds 30, so 150 are
    // given.
    const int32_t amount = std::min(static_cast<int32_t>(a_minute * static_cast<float>(minutes)), most);
    const auto bonus = static_cast<int32_t>(static_cast<float>(amount) * call.hero->upgrade->OfflineRewardUp());
    Give(call.world, *call.hero, MakePlainItem(item_id, amount + bonus));
    rewards.push_back(ValueMap{{"item_id", item_id}, {"item_count", amount + bonus}, {"bonus_count", bonus}});
  };
  if (rates && minutes >= kLeastMinutes) {
    give(kGold, rates->_gold_per_min, rates->_gold_max);
    give(kExperience, rates->_exp_per_min, rates->_exp_max);
    // Only a paid visit empties the lantern. Coming too early, or at a level without rates, costs
    // no minutes.
    call.world.Book<Lantern>(*call.hero).lit = call.world.clock.Now();
  }
  return ValueMap{{"result", std::move(rewards)}, {"time", minutes}};
}

AT_START {
  AddCommands({{"/offline_info", ForHero(HasOfflineRewards)}, {"/offline_rewards", ForHero(CollectOfflineRewards)}});
  Whenever().new_day.Add([](World& world, HeroRecord& hero) {
    // 0 stands for never lit. Left so, the lantern would seem to have burnt since 1970 and would
    // pay for the longest time allowed.
    if (int32_t& lit = world.Book<Lantern>(hero).lit; lit == 0) lit = world.clock.Now();
  });
  Whenever().seasoning.Add(
      [](World& world, HeroRecord& hero) { world.Book<Lantern>(hero).lit = world.clock.Now() - 3 * kHour; });
}

}  // namespace
}  // namespace server
