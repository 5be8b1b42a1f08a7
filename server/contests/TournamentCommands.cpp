// The great tournament of many against many, every evening. There is no server of rooms to fight it in, so dice decide.
#include "core/AtStart.h"
#include "data/records/GuildSupplies.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"
#include "server/rules/Wealth.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kTournamentBegins = 20 * kHour, kTournamentLasts = 30 * kMinute;  // of each day
constexpr int32_t kDaysListed = 30;

struct Band {
  int32_t lowest, highest;  // levels
  int32_t fee;
};
constexpr Band kBands[] = {{10, 29, 1000}, {30, 59, 5000}, {60, 999, 20000}};

struct Entrant {
  std::map<int32_t, int32_t> levels;       // with which the hero has entered, by day
  std::set<int32_t> paid;                  // the days for which it has had what it has won, if anything
  std::set<int32_t> told;                  // and those of which it has been told how it went
  int32_t paid_until = 0, told_until = 0;  // in older worlds: all days until then
  BOOK("tournament", levels, paid, told, paid_until, told_until)
};

// The tournament of one band on one day. It is fought out with dice: each throws up to its level, and the highest throw
// wins.
struct Tournament {
  int32_t day;
  const Band* band;
  std::vector<const HeroRecord*> entrants;
  const HeroRecord* winner = nullptr;
  float best_throw = -1;

  void Enter(const HeroRecord& hero, int32_t level) {
    entrants.push_back(&hero);
    const float thrown = FateOf(hero, Id()).Range(0.0f, static_cast<float>(level));
    if (thrown <= best_throw) return;
    best_throw = thrown;
    winner = &hero;
  }
  int32_t Id() const { return day * 10 + static_cast<int32_t>(band - kBands); }
  int32_t PrizeGold() const { return band->fee * static_cast<int32_t>(entrants.size()) / 2; }
  int32_t PrizeMarks() const { return 10 * static_cast<int32_t>(entrants.size()); }
};

int32_t NextTournamentDay(const Clock& clock) {
  return clock.Day() + (clock.SecondsOfToday() < kTournamentBegins ? 0 : 1);
}
int32_t LastFinishedDay(const Clock& clock) {
  return clock.Day() - (clock.SecondsOfToday() < kTournamentBegins + kTournamentLasts ? 1 : 0);
}
int32_t SecondsToTournament(const Clock& clock, int32_t day) {
  return (day - clock.Day()) * kDay + kTournamentBegins - clock.SecondsOfToday();
}

std::string DateIn(const Clock& clock, int32_t seconds) {
  return engine::DateTime::FromSeconds(clock.Now() + seconds).ToLocal().Format();
}

const Band* BandOf(int32_t level) {
  for (const Band& band : kBands)
    if (level >= band.lowest && level <= band.highest) return &band;
  return nullptr;
}

// With which level a hero has entered on a day; 0 if it has not. Inhabitants have no page, and come on every third day.
int32_t LevelEntered(const HeroRecord& hero, const Entrant* entrant, int32_t day) {
  if (!entrant) return FateOf(hero, day).Below(3) == 0 ? hero.stat->level : 0;
  const auto entered = entrant->levels.find(day);
  return entered == entrant->levels.end() ? 0 : entered->second;
}

// All who ever enter, the oldest first.
std::vector<const HeroRecord*> FindEntrants(const World& world) {
  const auto enters = [&](const HeroRecord& hero) {
    const Entrant* entrant = world.Peek<Entrant>(hero);
    return entrant ? !entrant->levels.empty() : world.IsInhabitant(hero);
  };
  std::vector<const HeroRecord*> entrants;
  for (const Ranking::Place& place : Ranking::Of(world, "entrants", enters).Places()) entrants.push_back(place.hero);
  return entrants;
}

// Those of some days, the newest first, and of each day one for each band.
std::vector<Tournament> TournamentsBetween(const World& world, int32_t first_day, int32_t last_day) {
  std::vector<Tournament> all;
  for (int32_t day = last_day; day >= first_day; --day)
    for (const Band& band : kBands) all.push_back({day, &band, {}});
  for (const HeroRecord* hero : FindEntrants(world)) {
    const Entrant* entrant = world.Peek<Entrant>(*hero);
    for (Tournament& tournament : all)
      if (const int32_t level = LevelEntered(*hero, entrant, tournament.day); BandOf(level) == tournament.band)
        tournament.Enter(*hero, level);
  }
  return all;
}

// The one that a hero has entered on that day, with that level.
Tournament TournamentEntered(const World& world, int32_t day, int32_t level) {
  return TournamentsBetween(world, day, day)[static_cast<size_t>(BandOf(level) - kBands)];
}

std::vector<Tournament> PastTournaments(const World& world) {
  const int32_t last_day = LastFinishedDay(world.clock);
  std::vector<Tournament> past = TournamentsBetween(world, last_day - kDaysListed + 1, last_day);
  std::erase_if(past, [](const Tournament& tournament) { return !tournament.winner; });
  return past;
}

// Writes to a hero how each tournament went that it has entered, once that is over.
void TellOutcomes(World& world, HeroRecord& hero) {
  const Entrant* known = world.Peek<Entrant>(hero);
  if (!known) return;
  for (const auto& [day, level] : known->levels) {
    if (!BandOf(level) || day <= known->told_until || day > LastFinishedDay(world.clock)) continue;
    if (!world.Book<Entrant>(hero).told.insert(day).second) continue;
    const bool has_won = TournamentEntered(world, day, level).winner->id == hero.id;
    SendLetter(world, hero.id, has_won ? Letter::TournamentWon : Letter::TournamentLost, {});
  }
}

Answer GetTournaments(const Call& call) {
  const Clock& clock = call.world.clock;
  const int32_t day = NextTournamentDay(clock), wait = SecondsToTournament(clock, day);
  ValueList rules, entrants;
  for (const Tournament& next : TournamentsBetween(call.world, day, day)) {
    const Band& band = *next.band;
    rules.push_back(ValueMap{{"game_id", next.Id()},
                             {"time_to_start", DateIn(clock, wait)},
                             {"time_to_finish", DateIn(clock, wait + kTournamentLasts)},
                             {"remain_start", wait},
                             {"remain_finish", wait + kTournamentLasts},
                             {"level_min", band.lowest},
                             {"level_max", band.highest},
                             {"need_gold", band.fee},
                             {"entry_count", next.entrants.size()},
                             {"total_prize_gold", next.PrizeGold()},
                             {"total_prize_guild", next.PrizeMarks()}});
    for (const HeroRecord* hero : next.entrants)
      entrants.push_back(ValueMap{{"player_id", hero->id},
                                  {"game_id", next.Id()},
                                  {"player_level", hero->stat->level},
                                  {"player_name", hero->name},
                                  {"entry_fee", band.fee}});
  }
  return ValueMap{{"result", 1}, {"rule", std::move(rules)}, {"players", std::move(entrants)}};
}

Answer EnterTournament(const Call& call) {
  constexpr int32_t kNoGold = -1, kEnteredAlready = -2, kNoBand = -3;
  const int32_t day = NextTournamentDay(call.world.clock);
  const Band* band = BandOf(call.hero->stat->level);
  auto& levels = call.world.Book<Entrant>(*call.hero).levels;
  if (!band) return Result(kNoBand);
  if (levels.contains(day)) return Result(kEnteredAlready);
  if (!SpendGold(call.world, *call.hero, band->fee)) return Result(kNoGold);
  levels[day] = call.hero->stat->level;
  return Result(1);
}

// While it is being fought, the arena is closed to those who have not entered.
Answer MayVisitArena(const Call& call) {
  const Clock& clock = call.world.clock;
  const bool is_on = NextTournamentDay(clock) - LastFinishedDay(clock) > 1;
  const Entrant* entrant = call.world.Peek<Entrant>(*call.hero);
  return Result(!is_on || (entrant && entrant->levels.contains(clock.Day())) ? 1 : 0);
}

Answer ClaimTournamentPrizes(const Call& call) {
  Entrant& entrant = call.world.Book<Entrant>(*call.hero);
  int32_t gold = 0, marks = 0;
  for (const auto& [day, level] : entrant.levels) {
    if (!BandOf(level) || day <= entrant.paid_until || day > LastFinishedDay(call.world.clock)) continue;
    if (!entrant.paid.insert(day).second) continue;
    const Tournament held = TournamentEntered(call.world, day, level);
    if (held.winner->id != call.hero->id) continue;
    gold += held.PrizeGold();
    marks += held.PrizeMarks();
  }
  if (marks == 0) return Result(0);
  SendLetter(call.world, call.hero->id, Letter::Tournament,
             MakeItems(call.world, {{kGold, gold}, {kGuildMark, marks}}));
  return Result(1);
}

Answer GetChampions(const Call& call) {
  std::map<int32_t, int32_t> wins, entries;
  for (const Tournament& held : PastTournaments(call.world)) {
    ++wins[held.winner->id];
    for (const HeroRecord* hero : held.entrants) ++entries[hero->id];
  }
  const Ranking champions(FindEntrants(call.world), [&](const HeroRecord& hero) { return wins[hero.id]; });
  ValueList rows;
  for (const Ranking::Place& place : champions.Places())
    rows.push_back(ValueMap{{"player_id", place.hero->id},
                            {"player_name", place.hero->name},
                            {"win", place.score},
                            {"lose", entries[place.hero->id] - place.score}});
  return ValueMap{{"result", 1}, {"players", std::move(rows)}, {"myrank", champions.RankOf(*call.hero)}};
}

Answer GetTournamentHistory(const Call& call) {
  ValueList rows;
  for (const Tournament& held : PastTournaments(call.world))
    rows.push_back(ValueMap{{"player_id", held.winner->id},
                            {"player_name", held.winner->name},
                            {"prize_gold", held.PrizeGold()},
                            {"prize_guild", held.PrizeMarks()},
                            {"regdate", DateIn(call.world.clock, SecondsToTournament(call.world.clock, held.day))}});
  return Result(std::move(rows));
}

AT_START {
  AddCommands({
      {"/arena/pvp_nvsn_get_rule", GetTournaments},
      {"/arena/pvp_nvsn_reg", ForHero(EnterTournament)},
      {"/arena/pvp_nvsn_can_join", ForHero(MayVisitArena)},
      {"/arena/pvp_nvsn_get_reward", ForHero(ClaimTournamentPrizes)},
      {"/arena/pvp_nvsn_rank", ForHero(GetChampions)},
      {"/arena/pvp_nvsn_history", GetTournamentHistory},
  });
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap&) { TellOutcomes(world, hero); });
}

}  // namespace
}  // namespace server
