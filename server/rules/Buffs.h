#pragma once
#include "server/World.h"

namespace server {

// The buffs that outlast a run: what boosts and a night's sleep give.
struct LastingBuffs {
  static constexpr int32_t kLongest = 365 * kDay;
  struct Buff {
    int32_t until = 0;
    int32_t longest = kLongest;  // that it had to go when it was last prolonged
    std::array<float, 5> values{};
    KEEPS(until, longest, values)

    // No more than it had then, also when the clock was ahead and has been put right since.
    int32_t SecondsLeft(const Clock& clock) const { return std::min(clock.SecondsUntil(until), longest); }
  };
  std::map<int32_t, Buff> buffs;  // by their keys in Table_Buff
  BOOK("buffs", buffs)
};

// Gives a hero a buff, or makes the one that it has last that much longer.
LastingBuffs::Buff& ProlongBuff(World& world, const HeroRecord& hero, int32_t buff_id, int64_t seconds);

// What the hero's buffs add to the experience and to the gold of a run, in percent.
int32_t ExpBoostPercent(const World& world, const HeroRecord& hero);
int32_t GoldBoostPercent(const World& world, const HeroRecord& hero);

}  // namespace server
