/*
 * Keeps heroes sorted by a score and answers questions about their ranks. Ranking::Of finds a
 * ranking by name among what the world keeps, and either builds it from all heroes or corrects it
 * with Rate for those who have changed. The sorted list and the map of scores must hold the same
 * heroes with the same scores, because a place in the list is found by searching for the score
 * that the map knows.
 */
#include "server/rules/Ranking.h"

#include "records/Player.h"

namespace server {

// What a world keeps of its rankings, by their names.
struct Ranking::Kept {
  struct Entry {
    Ranking ranking;
    size_t mark;  // of the changes that it knows
  };
  int32_t day = 0;  // on which they were made
  std::map<std::string, Entry> entries;
};

const Ranking& Ranking::Of(const World& world, const std::string& name, const Score& score_of) {
  Kept& kept = world.Findings<Kept>();
  // The inhabitants' scores grow with the calendar.
  if (std::exchange(kept.day, world.clock.Day()) != world.clock.Day()) kept.entries.clear();
  const auto known = kept.entries.find(name);
  const auto changed = known == kept.entries.end() ? std::nullopt : world.ChangedSince(known->second.mark);
  // Either the name is new or the world cannot say what has changed; both need a count of all
  // heroes.
  if (!changed) {
    size_t mark = 0;
    // The list of changes is not needed here: the call is made for the mark, which is kept with
    // the new ranking.
    world.ChangedSince(mark);
    return kept.entries.insert_or_assign(name, Kept::Entry{Ranking(world.Heroes(), score_of), mark})
        .first->second.ranking;
  }
  Ranking& ranking = known->second.ranking;
  for (const int32_t id : *changed) {
    const HeroRecord* hero = world.PeekHero(id);
    // A hero who is gone counts as 0, which makes Rate take him out.
    ranking.Rate(id, hero, hero ? score_of(*hero) : 0);
  }
  return ranking;
}

Ranking::Ranking(const std::vector<const HeroRecord*>& heroes, const Score& score_of) {
  for (const HeroRecord* hero : heroes) {
    const int64_t score = score_of(*hero);
    if (score <= 0) continue;
    _standings.push_back({score, hero->id, hero});
    _scores[hero->id] = score;
    _total += score;
  }
  std::ranges::sort(_standings, std::less());
}

void Ranking::Rate(int32_t hero_id, const HeroRecord* hero, int64_t score) {
  // The order looks at score and id only, so an old pointer in the list is never followed. The old
  // score must be used to find the old place: for a change from 50 to 80 the entry is erased at 50
  // and inserted at 80.
  const auto place_of = [&](int64_t its_score) {
    return std::ranges::lower_bound(_standings, Standing{its_score, hero_id, hero}, std::less());
  };
  if (const auto known = _scores.find(hero_id); known != _scores.end()) {
    const auto place = place_of(known->second);
    if (known->second == score) {
      place->hero = hero;  // its record may be another by now
      return;
    }
    _total -= known->second;
    _standings.erase(place);
    _scores.erase(known);
  }
  if (score <= 0) return;
  _standings.insert(place_of(score), {score, hero_id, hero});
  _scores[hero_id] = score;
  _total += score;
}

std::vector<Ranking::Place> Ranking::PlacesFrom(size_t first, size_t end) const {
  std::vector<Place> places;
  for (size_t i = first; i < end; ++i)
    places.push_back({_standings[i].hero, _standings[i].score, static_cast<int32_t>(i) + 1});
  return places;
}

std::vector<Ranking::Place> Ranking::Page(int32_t offset, int32_t limit) const {
  constexpr int32_t kLongestPage = 100;
  // A negative offset starts at the top, and one beyond the end gives an empty page. Offset 95
  // with limit 20 among 100 heroes gives ranks 96 to 100.
  const size_t first = std::min<size_t>(std::max(offset, 0), Count());
  return PlacesFrom(first, std::min(first + static_cast<size_t>(std::clamp(limit, 0, kLongestPage)), Count()));
}

std::vector<const HeroRecord*> Ranking::Around(int64_t score, size_t count) const {
  const auto middle = static_cast<size_t>(RankOfScore(score) - 1);
  std::vector<const HeroRecord*> heroes;
  // The inner minimum keeps the unsigned index from wrapping below 0: for rank 3 and a count of 5
  // the range is 0 to 6, or less if the list ends sooner.
  for (size_t i = middle - std::min(middle, count); i < std::min(middle + count, Count()); ++i)
    heroes.push_back(_standings[i].hero);
  return heroes;
}

int32_t Ranking::RankOf(const HeroRecord& hero) const {
  const auto known = _scores.find(hero.id);
  if (known == _scores.end()) return 0;
  const auto place = std::ranges::lower_bound(_standings, Standing{known->second, hero.id, &hero}, std::less());
  return static_cast<int32_t>(place - _standings.begin()) + 1;
}

int32_t Ranking::RankOfScore(int64_t score) const {
  // The lowest id sorts ahead of all who have the same score, so equals give the best rank among
  // them: with 90, 70 and 70, a score of 70 or 80 has rank 2, and 50 has rank 4.
  const auto place = std::ranges::lower_bound(_standings, Standing{score, INT32_MIN, nullptr}, std::less());
  return static_cast<int32_t>(place - _standings.begin()) + 1;
}

const Ranking& RankByLevel(const World& world) {
  return Ranking::Of(world, "level", [](const HeroRecord& hero) { return hero.stat->level; });
}

engine::Random FateOf(const HeroRecord& hero, int32_t occasion) {
  // The hero's id fills the upper half of the seed and the occasion the lower. The unsigned cast
  // keeps a negative occasion from spilling into the id.
  return engine::Random(static_cast<uint64_t>(hero.id) << 32 | static_cast<uint32_t>(occasion));
}

int32_t DaysPlayed(const Clock& clock, int32_t week) {
  // With seven whole days left this gives 7 - 6 = 1. Taking off a second first makes the last day
  // count as begun when exactly one day is left.
  return week < clock.Week() ? 7 : 7 - (clock.SecondsLeftOfWeek() - 1) / kDay;
}

}  // namespace server
