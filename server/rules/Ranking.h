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
  using Score = std::function<int64_t(const HeroRecord&)>;

  // That of all heroes. The world keeps it under its name, and asks again only for the scores of heroes that have changed
  // since, or of all on a new day: a question costs the same in a large world as in a small one. It is good until the
  // next call.
  static const Ranking& Of(const World& world, const std::string& name, const Score& score_of);
  Ranking(const std::vector<const HeroRecord*>& heroes, const Score& score_of);

  size_t Count() const { return _standings.size(); }
  int64_t Total() const { return _total; }  // of all scores
  std::vector<Place> Places() const { return PlacesFrom(0, Count()); }
  // Those that fall into a page.
  std::vector<Place> Page(int32_t offset, int32_t limit) const;
  // At least `count` of those on either side of a score.
  std::vector<const HeroRecord*> Around(int64_t score, size_t count) const;
  // 0 for a hero without a score.
  int32_t RankOf(const HeroRecord& hero) const;
  // The rank that a score would have.
  int32_t RankOfScore(int64_t score) const;

 private:
  struct Standing {
    int64_t score;
    int32_t hero_id;
    const HeroRecord* hero;  // not to be looked at before it is known to be there still
    friend bool operator<(const Standing& one, const Standing& other) {
      return one.score != other.score ? one.score > other.score : one.hero_id < other.hero_id;
    }
  };
  struct Kept;

  std::vector<Place> PlacesFrom(size_t first, size_t end) const;
  void Rate(int32_t hero_id, const HeroRecord* hero, int64_t score);

  std::vector<Standing> _standings;
  std::unordered_map<int32_t, int64_t> _scores;  // by hero
  int64_t _total = 0;
};

// All heroes by their level.
const Ranking& RankByLevel(const World& world);

// What a hero has done in each of the three weeks in which something was done last; also for days and months. Those need
// not be the newest: what was done while the clock was wrong takes nothing from what was done before.
template <class Score>
struct Weekly {
  std::vector<std::pair<int32_t, Score>> weeks;  // the one changed last at the end
  KEEPS(weeks)

  Score Of(int32_t week) const {
    const auto found = std::ranges::find(weeks, week, [](const auto& each) { return each.first; });
    return found == weeks.end() ? Score() : found->second;
  }
  Score& Change(int32_t week) {
    std::pair<int32_t, Score> changed(week, Of(week));
    std::erase_if(weeks, [week](const auto& each) { return each.first == week; });
    if (weeks.size() >= 3) weeks.erase(weeks.begin());
    return weeks.emplace_back(std::move(changed)).second;
  }
  // Puts away what belongs to one week, and takes out what belongs to another.
  void Turn(int32_t from, int32_t to, Score& current) {
    Change(from) = current;
    current = Of(to);
  }
};

// Dice that always fall alike for a hero on an occasion. What the made-up inhabitants achieve is thrown with them
// whenever somebody asks, so they keep up with the calendar without being played.
engine::Random FateOf(const HeroRecord& hero, int32_t occasion);
// The days of a week that have begun: 7 for one that is over.
int32_t DaysPlayed(const Clock& clock, int32_t week);

}  // namespace server
