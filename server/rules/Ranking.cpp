#include "server/rules/Ranking.h"

#include "records/Player.h"

namespace server {

Ranking::Ranking(const World& world, const std::function<int64_t(const HeroRecord&)>& score_of) {
  for (const HeroRecord* hero : world.Heroes())
    if (const int64_t score = score_of(*hero); score > 0) _places.push_back({hero, score, 0});
  std::ranges::stable_sort(_places, std::greater(), &Place::score);
  int32_t rank = 0;
  for (Place& place : _places) place.rank = ++rank;
}

std::span<const Ranking::Place> Ranking::Page(int32_t offset, int32_t limit) const {
  constexpr int32_t kLongestPage = 100;
  const size_t first = std::min<size_t>(std::max(offset, 0), _places.size());
  return std::span(_places).subspan(first,
                                    std::min<size_t>(std::clamp(limit, 0, kLongestPage), _places.size() - first));
}

int32_t Ranking::RankOf(const HeroRecord& hero) const {
  const auto place = std::ranges::find(_places, &hero, &Place::hero);
  return place == _places.end() ? 0 : place->rank;
}

int32_t Ranking::RankOfScore(int64_t score) const {
  return 1 + static_cast<int32_t>(
                 std::ranges::count_if(_places, [score](const Place& place) { return place.score > score; }));
}

engine::Random FateOf(const HeroRecord& hero, int32_t occasion) {
  return engine::Random(static_cast<uint64_t>(hero.id) << 32 | static_cast<uint32_t>(occasion));
}

int32_t DaysPlayed(const Clock& clock, int32_t week) {
  return week < clock.Week() ? 7 : 7 - (clock.SecondsLeftOfWeek() - 1) / kDay;
}

}  // namespace server
