#pragma once
#include "server/World.h"

namespace server {

// Heroes by a score, the best first. Of two with the same the older one leads; who has none is left out.
class Ranking {
 public:
  struct Place {
    const HeroRecord* hero;
    int64_t score;
    int32_t rank;  // from 1
  };

  Ranking(const World& world, const std::function<int64_t(const HeroRecord&)>& score_of);

  const std::vector<Place>& Places() const { return _places; }
  // Those that fall into a page.
  std::span<const Place> Page(int32_t offset, int32_t limit) const;
  // 0 for a hero without a score.
  int32_t RankOf(const HeroRecord& hero) const;
  // The rank that a score would have.
  int32_t RankOfScore(int64_t score) const;

 private:
  std::vector<Place> _places;
};

// What a hero has done in this week, and in the one before.
template <class Score>
struct Weekly {
  std::map<int32_t, Score> weeks;
  KEEPS(weeks)

  Score Of(int32_t week) const { return weeks.contains(week) ? weeks.at(week) : Score(); }
  Score& Change(int32_t this_week) {
    weeks.erase(weeks.begin(), weeks.lower_bound(this_week - 1));
    return weeks[this_week];
  }
};

// Dice that always fall alike for a hero on an occasion. What the made-up inhabitants achieve is thrown with them
// whenever somebody asks, so they keep up with the calendar without being played.
engine::Random FateOf(const HeroRecord& hero, int32_t occasion);
// The days of a week that have begun: 7 for one that is over.
int32_t DaysPlayed(const Clock& clock, int32_t week);

}  // namespace server
