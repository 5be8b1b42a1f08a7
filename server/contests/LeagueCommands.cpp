// The league in which heroes fight copies of other heroes, in rounds of a week.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Quests.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/contests/Contests.h"
#include "server/guilds/Guild.h"
#include "server/people/Inhabitants.h"
#include "server/rules/Describe.h"
#include "server/rules/Ranking.h"
#include "server/rules/Wealth.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Each refill adds another ten tries: after one refill and 12 fights, 10 * 2 - 12 = 8 are left.
// With all ten refills a hero can begin 110 fights a day.
constexpr int32_t kTries = 10, kMostRefills = 10;  // a day
constexpr size_t kChallengers = 4;
// The streak adds one point for each win before this one, up to five, so a win is worth 10 to 15
// points.
constexpr int32_t kPointsForWin = 10, kMostForStreak = 5;

// One week of a hero. What was paid is kept beside the score, so that a week paid too soon can be
// topped up by the difference instead of being paid twice.
struct Tally {
  int32_t points = 0, wins = 0, best_streak = 0;
  int32_t paid = 0;  // how much of the prize
  KEEPS(points, wins, best_streak, paid)
};

// The hero's page about the league. The tallies are split by week, while the wins, the streak and
// the best rank go on from week to week. The fights and refills count for one day and are reset by
// RenewTries. A best rank of 0 means that he has never been ranked.
struct Fighter {
  Weekly<Tally> tallies;
  int32_t wins = 0, streak = 0, best_rank = 0;
  int32_t fights_today = 0, refills_today = 0;
  std::map<int32_t, int32_t> challengers;  // and who has won against each; 0 before the fight
  // 0 while no fight is open.
  int32_t opponent = 0;                    // of the fight that has begun
  int32_t next_free_challengers = 0;       // seconds since 1970
  std::vector<RankPrize> prizes;
  Stall stall;
  BOOK("league", tallies, wins, streak, best_rank, fights_today, refills_today, challengers, opponent,
       next_free_challengers, prizes, stall)

  int32_t TriesLeft() const { return kTries * (1 + refills_today) - fights_today; }
};

// The latest fights of a hero, the newest first.
struct FightLog {
  std::vector<DBGame_tb_log_pvp> fights;
  BOOK("fights", fights)
};

// Makes the page if there is none, so it is for commands of the hero himself. Whoever only looks
// at others should peek, as TallyOf does.
Fighter& FighterOf(const Call& call) { return call.world.Book<Fighter>(*call.hero); }

Tally TallyOf(const World& world, const HeroRecord& hero, int32_t week) {
  // A page goes before everything else, even an empty one. Only without it does an inhabitant of
  // sufficient level get a made-up tally; other heroes have nothing.
  if (const Fighter* fighter = world.Peek<Fighter>(hero)) return fighter->tallies.Of(week);
  if (!world.IsInhabitant(hero) || hero.stat->level < Constants::PvpLevel.Whole()) return {};
  // The week is negated to keep these draws apart from those for the snow, which use the number of
  // the month as it is.
  engine::Random fate = FateOf(hero, -week);
  // The wins grow with the days played: at level 45 there are 1 to 2 + 45 / 15 = 5 a day, so a
  // draw of 3 over 4 days makes 12 wins.
  const int32_t wins = DaysPlayed(world.clock, week) * fate.RangeInclusive(1, 2 + hero.stat->level / 15);
  // Twelve wins give 120 points and a draw from the range 0 to 24 for streaks. The parts in braces
  // are evaluated from left to right, so the draws keep their order; changing it would change the
  // standings of all inhabitants.
  return {wins * kPointsForWin + fate.Range(0, 2 * wins), wins, fate.RangeInclusive(1, std::min(wins, 9))};
}

std::vector<DBGame_tb_log_pvp>& FightsOf(World& world, const HeroRecord& hero) {
  // Has to be asked before the page is booked below, since it exists from then on. Asked later, it
  // would always be false, and the old common list would never be copied.
  const bool is_new = !world.Peek<FightLog>(hero);
  auto& fights = world.Book<FightLog>(hero).fights;
  // The old list is read but not changed, so each of the two heroes of a fight can still find it
  // there. A hero copies his share just once, when his own page is made.
  if (const FightLog* old = world.Peek<FightLog>(); old && is_new)  // worlds once had one list for all heroes
    std::ranges::copy_if(old->fights, std::back_inserter(fights),
                         [&](const auto& fight) { return fight.killer_id == hero.id || fight.killed_id == hero.id; });
  return fights;
}

void LogFight(World& world, const HeroRecord& winner, const HeroRecord& loser) {
  constexpr size_t kLogged = 30;
  // Id 0 stands for no guild. Any other id must belong to a guild that exists, because its page is
  // used without a check.
  const auto guild_name = [&](int32_t id) { return id == 0 ? std::string() : world.Peek<Guild>(id)->name; };
  DBGame_tb_log_pvp fight;
  fight.killer_id = winner.id;
  fight.killer_name = winner.name;
  // The assignment within the call stores the id and hands it on to find the name.
  fight.killer_guild_name = guild_name(fight.killer_guild_id = GuildIdOf(world, winner));
  fight.killed_id = loser.id;
  fight.killed_name = loser.name;
  fight.killed_guild_name = guild_name(fight.killed_guild_id = GuildIdOf(world, loser));
  fight.regdate = engine::DateTime::FromSeconds(world.clock.Now()).ToLocal();
  for (const HeroRecord* hero : {&winner, &loser}) {
    // Inhabitants keep no log, so a fight against one is written down only for the other side.
    if (world.IsInhabitant(*hero)) continue;
    auto& fights = FightsOf(world, *hero);
    // The newest goes to the front, so the one dropped from the back is the oldest.
    fights.insert(fights.begin(), fight);
    if (fights.size() > kLogged) fights.pop_back();
  }
}

// ---- The lobby ----

// Four of the eight whose levels are nearest to the hero's.
void DrawChallengers(const Call& call) {
  // Asks for as many more as the account has heroes, as those are removed next. With 3 heroes it
  // asks for 11, and 8 are left even if all three are among them, the hero himself included.
  auto rivals = RankByLevel(call.world)
                    .Around(call.hero->stat->level, 2 * kChallengers + static_cast<size_t>(call.account.heroes.size()));
  std::erase_if(rivals, [&](const HeroRecord* rival) { return rival->account_id == call.account.id; });
  // Sorting by id first settles ties: the stable sort by distance keeps that order among rivals
  // who are equally far away. So the choice of the eight doesn't depend on the order in which they
  // arrive.
  std::ranges::sort(rivals, {}, &HeroRecord::id);
  std::ranges::stable_sort(
      rivals, {}, [&](const HeroRecord* rival) { return std::abs(rival->stat->level - call.hero->stat->level); });
  rivals.resize(std::min(rivals.size(), 2 * kChallengers));
  // Chance comes in only after the cut to eight; the second cut then takes four of them. In a
  // small world there may be fewer.
  call.world.random.Shuffle(rivals);
  rivals.resize(std::min(rivals.size(), kChallengers));
  FighterOf(call).challengers.clear();
  // 0 marks a challenger who hasn't been fought.
  for (const HeroRecord* rival : rivals) FighterOf(call).challengers[rival->id] = 0;
}

constexpr int32_t kChallengersPause = 10 * kMinute;  // until new ones are free again

// A reply of success that tells the hero's standing.
ValueMap ReplyWithStanding(const Call& call, const Ranking& league) {
  Fighter& fighter = FighterOf(call);
  const int32_t rank = league.RankOf(*call.hero);
  // A lower rank is better, but 0 means not ranked. Without both checks for 0, an unranked hero
  // would get 0 as his best, and no real rank could ever beat it. The best rank is noted only when
  // a standing is told.
  if (rank != 0 && (fighter.best_rank == 0 || rank < fighter.best_rank)) fighter.best_rank = rank;
  const ValueMap standing{
      {"scores", fighter.tallies.Of(call.world.clock.Week()).points},
      {"total_wins", fighter.wins},
      {"winning_streak", fighter.streak},
      {"rank_highest", fighter.best_rank},
      {"rank_current", rank},
      {"try_count_remains", fighter.TriesLeft()},
      {"refresh_remainsec_free", call.world.clock.SecondsUntil(fighter.next_free_challengers, kChallengersPause)},
      {"increase_try_count", fighter.refills_today},
      {"current_try_count", fighter.fights_today}};
  return {{"result", 1}, {"info", standing}};
}

// The same with the challengers and their heroes.
ValueMap ReplyWithChallengers(const Call& call, const Ranking& league) {
  ValueList challengers, heroes;
  for (const auto& [id, winner_id] : FighterOf(call).challengers) {
    // Relies on every challenger still being in the world. GetLobby and RefreshChallengers see to
    // that before they come here, and so must any new caller.
    const HeroRecord& rival = *call.world.PeekHero(id);
    challengers.push_back(ValueMap{{"challenger_id", id},
                                   {"challenger_scores", TallyOf(call.world, rival, call.world.clock.Week()).points},
                                   {"challenger_rank", league.RankOf(rival)},
                                   {"winner_id", winner_id}});
    heroes.push_back(DescribeToOthers(rival));
  }
  ValueMap reply = ReplyWithStanding(call, league);
  reply["challenger_infos"] = std::move(challengers);
  reply["players"] = std::move(heroes);
  return reply;
}

const Ranking& LeagueOf(const Call& call) { return RankFighters(call.world, call.world.clock.Week()); }

Answer GetLobby(const Call& call) {
  const auto& challengers = FighterOf(call).challengers;
  const auto is_gone = [&](const auto& challenger) { return !call.world.PeekHero(challenger.first); };
  // They are missing on the first visit and after each new day. If just one hero is gone, all of
  // them are drawn again, before the reply looks them up.
  if (challengers.empty() || std::ranges::any_of(challengers, is_gone)) DrawChallengers(call);
  const Ranking& league = LeagueOf(call);
  ValueMap lobby = ReplyWithChallengers(call, league);
  lobby["pvp_info"] =
      ValueMap{{"round_no", call.world.clock.Week()}, {"remains_timeend", call.world.clock.SecondsLeftOfWeek()}};
  lobby["rankers"] = ListBest(call.world, league, DescribeFighter);
  lobby["my_rank"] = DescribeFighter(call.world, *call.hero, league.RankOf(*call.hero));
  return lobby;
}

Answer RefreshChallengers(const Call& call) {
  // A reference into the page, so that the new time set below is kept.
  int32_t& next_free = FighterOf(call).next_free_challengers;
  const bool is_free = call.world.clock.SecondsUntil(next_free, kChallengersPause) == 0;
  const int32_t price = is_free ? 0 : Constants::PvpChallengersRefresh.Whole();
  if (!SpendSoulStones(call.account, price)) return Result(-1);
  // Only a free drawing starts the pause; paying in between doesn't put off the next free one.
  if (price == 0) next_free = call.world.clock.Now() + kChallengersPause;
  DrawChallengers(call);
  ValueMap reply = ReplyWithChallengers(call, LeagueOf(call));
  reply["used_soulstone_count"] = price;
  return reply;
}

Answer RefillTries(const Call& call) {
  constexpr int32_t kNotNow = -1, kNoSoulStones = -2;
  Fighter& fighter = FighterOf(call);
  // Tries can't be stocked up: the last must be used before more are sold.
  if (fighter.TriesLeft() > 0 || fighter.refills_today >= kMostRefills) return Result(kNotNow);
  // The price rises with each refill of the day: the third costs three times the first. It is
  // asked for last, so a refusal costs nothing.
  if (!SpendSoulStones(call.account, Constants::PvpMoreTries.Whole() * (fighter.refills_today + 1)))
    return Result(kNoSoulStones);
  ++fighter.refills_today;
  return ReplyWithStanding(call, LeagueOf(call));
}

Answer GetFighters(const Call& call) {
  return ValueMap{{"result", 1}, {"rankers", ListBest(call.world, LeagueOf(call), DescribeFighter)}};
}

Answer GetChallenger(const Call& call) {
  const HeroRecord* rival = call.world.PeekHero(call.Int("player_id"));
  // Finds any hero, not just one of the challengers. An unknown id gives an empty reply instead of
  // an error.
  return rival ? ValueMap{{"player", DescribeToOthers(*rival)}} : ValueMap();
}

Answer GetFightLog(const Call& call) { return Result(ToList(FightsOf(call.world, *call.hero))); }

// ---- A fight ----

// Until it is reported as won, a fight counts as lost: running away from it does not help.
Answer BeginFight(const Call& call) {
  Fighter& fighter = FighterOf(call);
  const auto challenger = fighter.challengers.find(call.Int("challenger_id"));
  // Each challenger can be fought once, as a winner other than 0 shows that the fight has begun or
  // is over.
  if (challenger == fighter.challengers.end() || challenger->second != 0 || fighter.TriesLeft() < 1) return Result(0);
  if (call.hero->stat->level < Constants::PvpLevel.Whole()) return Result(0);
  // An opponent who is still set means that the last fight was never reported, so it ends the
  // streak.
  if (fighter.opponent != 0) fighter.streak = 0;
  // Enters the challenger as the winner for now; only FinishFight puts the hero in his place.
  fighter.opponent = challenger->second = challenger->first;
  // The try is used up at the start, so a fight that is never reported costs one too.
  ++fighter.fights_today;
  return Result(1);
}

// Gives the points that it earns.
int32_t CountWin(World& world, Fighter& fighter) {
  // Uses the streak before this win: none gives 10 points, three give 13, and five or more give
  // 15. It must therefore come before the streak is raised below.
  const int32_t points = kPointsForWin + std::min(fighter.streak, kMostForStreak);
  Tally& tally = ScoreOfThisWeek(world, Letter::Arena, fighter.tallies);
  tally.points += points;
  ++tally.wins;
  ++fighter.wins;
  // The streak is raised first and then compared, so this win counts. A streak begun last week
  // goes on and counts in full for this week's best.
  tally.best_streak = std::max(tally.best_streak, ++fighter.streak);
  return points;
}

Answer FinishFight(const Call& call) {
  constexpr int32_t kMedalsForWin = 5, kMedalsForLoss = 1;
  World& world = call.world;
  HeroRecord& hero = *call.hero;
  Fighter& fighter = FighterOf(call);
  if (fighter.opponent == 0 || fighter.opponent != call.Int("challenger_id")) return Result(0);
  // Closes the fight at once, so a second report of it finds no opponent and earns nothing.
  const int32_t rival_id = std::exchange(fighter.opponent, 0);
  const bool is_won = call.Int("is_win") == 1;
  const int32_t points = is_won ? CountWin(world, fighter) : 0;
  if (!is_won) fighter.streak = 0;
  // New challengers may have been drawn, or the day may have turned, during the fight. Without the
  // check, the brackets would add the rival to a list that he no longer belongs to.
  if (is_won && fighter.challengers.contains(rival_id)) fighter.challengers[rival_id] = hero.id;
  // A rival who has left the world can't be described, so that fight isn't logged; the points and
  // medals still count.
  if (const HeroRecord* rival = world.PeekHero(rival_id))
    LogFight(world, is_won ? hero : *rival, is_won ? *rival : hero);
  // Both count a fight whether it was won or lost.
  ++hero.guide_mission->mission_pvp;
  NoteService(hero, EQuestType::Character_Training);

  const Item medals = MakeItem(world.random, Constants::HonorMedal.Whole(), is_won ? kMedalsForWin : kMedalsForLoss);
  // Made after the win is counted, so the standing includes it. Its score is the total of the
  // week, while the one added below is what this fight earned.
  ValueMap reply = ReplyWithStanding(call, LeagueOf(call));
  reply["insert_inventory"] = Give(world, hero, medals) ? 1 : 0;
  reply["reward_item_count"] = medals.count;
  reply["scores"] = points;
  return reply;
}

// ---- Rewards ----

Answer ClaimLeagueReward(const Call& call) { return ShowPrize(FighterOf(call).prizes); }

// The letter is also the number under which the last payday is kept, so CountWin has to name the
// same one.
constexpr Contest kLeague{RankFighters, RowsOf<RankRewardRow, Table_Item_PvpNormalReward_RankReward>, Letter::Arena};

Stall::Goods LeagueGoods() { return RowsOf<ExchangeRewardRow, Table_Item_PvpNormalReward>(); }
Answer ShowLeagueStall(const Call& call) { return FighterOf(call).stall.Show(call, LeagueGoods()); }
Answer BuyAtLeagueStall(const Call& call) { return FighterOf(call).stall.Sell(call); }
Answer RefreshLeagueStall(const Call& call) {
  return FighterOf(call).stall.Refresh(call, LeagueGoods(), Constants::PvpStoreRefresh.Whole());
}

void RenewTries(World& world, HeroRecord& hero) {
  // Booking would make a page for heroes who have never been here. For an inhabitant this would be
  // harmful: TallyOf would find an empty page and no longer draw his points.
  if (!world.Peek<Fighter>(hero)) return;
  Fighter& fighter = world.Book<Fighter>(hero);
  fighter.fights_today = fighter.refills_today = 0;
  // An open fight is not touched and can still be finished, though its challenger is no longer
  // listed. The next visit to the lobby draws new ones.
  fighter.challengers.clear();
}

// Only the ranking and the look at a challenger need no hero. The weekly hook ignores the hero it
// gets, as PayContest pays for all at once and returns early when it is called again in the same
// week.
AT_START {
  AddCommands({
      {"/pvp/normal/get_info", ForHero(GetLobby)},
      {"/pvp/normal/refresh_challengers", ForHero(RefreshChallengers)},
      {"/pvp/normal/reset_try_count", ForHero(RefillTries)},
      {"/pvp/normal/get_rank", GetFighters},
      {"/pvp/normal/get_challenger", GetChallenger},
      {"/pvp/normal/begin_challenge", ForHero(BeginFight)},
      {"/pvp/normal/finish_challenge", ForHero(FinishFight)},
      {"/pvp/normal/get_prevweek_reward", ForHero(ClaimLeagueReward)},
      {"/pvp/normal/get_store", ForHero(ShowLeagueStall)},
      {"/pvp/normal/buy_store", ForHero(BuyAtLeagueStall)},
      {"/pvp/normal/get_store_refresh", ForHero(RefreshLeagueStall)},
      {"/statistics/pvp", ForHero(GetFightLog)},
  });
  Whenever().new_week.Add([](World& world, HeroRecord&) { PayContest(world, kLeague, &Fighter::tallies); });
  Whenever().new_day.Add(RenewTries);
}

}  // namespace

const Ranking& RankFighters(const World& world, int32_t week) {
  // The week is part of the name, so the rankings of two weeks aren't taken for each other.
  // Payment asks for past weeks, the lobby for this one.
  return Ranking::Of(world, "league " + std::to_string(week),
                     [&](const HeroRecord& hero) { return TallyOf(world, hero, week).points; });
}

ValueMap DescribeFighter(const World& world, const HeroRecord& hero, int32_t rank) {
  // The rank is handed in by the caller, but the tally is that of the current week. Rows of an
  // older ranking would therefore show the wrong points.
  const Tally tally = TallyOf(world, hero, world.clock.Week());
  return {{"rank", rank},
          {"player_id", hero.id},
          {"player_name", hero.name},
          {"player_level", hero.stat->level},
          {"scores", tally.points},
          {"wins_current", tally.wins},
          {"highest_winning_streak", tally.best_streak}};
}

}  // namespace server
