/*
 * Prolongs a hero's lasting buffs and adds up the percentages of those still running. ProlongBuff
 * writes to the LastingBuffs book, while the two boost functions only peek at it through
 * SumOfBoosts.
 */
#include "server/rules/Buffs.h"

#include "tables/Buff.h"

namespace server {

LastingBuffs::Buff& ProlongBuff(World& world, const HeroRecord& hero, int32_t buff_id, int64_t seconds) {
  LastingBuffs::Buff& buff = world.Book<LastingBuffs>(hero).buffs[buff_id];
  // Adds to the time left, up to the limit: 364 days left and 3 more give 365. `longest` must be
  // set along with `until`, since SecondsLeft uses it as its cap.
  buff.longest =
      static_cast<int32_t>(std::min<int64_t>(buff.SecondsLeft(world.clock) + seconds, LastingBuffs::kLongest));
  buff.until = world.clock.Now() + buff.longest;
  return buff;
}

// The boosts of one kind follow each other in EBufType, from `first` on.
static int32_t SumOfBoosts(const World& world, const HeroRecord& hero, EBufType first,
                           std::initializer_list<int32_t> percents) {
  const LastingBuffs* book = world.Peek<LastingBuffs>(hero);
  if (!book) return 0;
  int32_t sum = 0;
  for (const auto& [buff_id, buff] : book->buffs) {
    const auto* row = Table_Buff::GetItem(buff_id);
    // A type before `first` wraps round to a huge number and fails the size test, like an unknown
    // buff. The third type from `first` has place 2, which is 10 percent for experience.
    const size_t place = row ? static_cast<size_t>(row->_type) - static_cast<size_t>(first) : SIZE_MAX;
    if (place < percents.size() && buff.SecondsLeft(world.clock) > 0) sum += percents.begin()[place];
  }
  return sum;
}

int32_t ExpBoostPercent(const World& world, const HeroRecord& hero) {
  return SumOfBoosts(world, hero, EBufType::Bf_ExpBoost_3Percents, {3, 5, 10, 15, 30, 50, 100});
}

int32_t GoldBoostPercent(const World& world, const HeroRecord& hero) {
  return SumOfBoosts(world, hero, EBufType::Bf_GoldBoost_5Percents, {5, 10, 15, 30, 50, 100});
}

}  // namespace server
