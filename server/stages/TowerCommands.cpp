// The Crooked Tower, and the Catacombs of the Week, which are forgotten every Monday.
#include "core/AtStart.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"
#include "server/stages/Earnings.h"
#include "tables/Mine.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

using ClimbRecord = DBGame_tb_player_tomb_raider;

// A cleared floor with 12 kills brings 12 * 10 + 100 = 220 points.
constexpr int32_t kPointsForKill = 10, kPointsForFloor = 100;
// kNoClimbLeft serves twice: as the refusal in EnterFloor and as the answer of CountClimbsLeft
// when nothing is left.
constexpr int32_t kWeeklyClimbs = 5, kNoClimbLeft = -1;

// Tells the shared handlers which tower they serve. `climb` points to the member of HeroRecord
// that holds the hero's record of that tower.
struct Tower {
  int32_t dungeon_id;
  int32_t config;  // its row of Table_Infinite_Dungeon_Config
  bool is_weekly;
  std::shared_ptr<ClimbRecord> HeroRecord::*climb;
};
// These live as long as the program, which the commands rely on, as they keep references to them.
constexpr Tower kTower{900, 1, false, &HeroRecord::tomb_dungeon},
    kWeeklyTower{901, 2, true, &HeroRecord::tomb_dungeon_weekly};

// A hero's best floor and score. For the weekly tower it is stored by week, along with the climbs
// begun; for the other one BestOf builds it from the hero's record.
struct Best {
  int32_t floor = 0, total = 0;
  int32_t climbs = 0;
  KEEPS(floor, total, climbs)
};

// One per hero for both towers, so only one climb can be waiting between floors: entering a floor
// of either tower gives up a climb that waits in the other.
struct Climber {
  int32_t tower = 0;  // the dungeon in which the hero stands between two floors; 0 when the next entry begins anew
  bool has_new_record = false;
  Weekly<Best> weekly;
  BOOK("towers", tower, has_new_record, weekly)
};

// ---- Rankings ----

Best BestOfInhabitant(const World& world, const HeroRecord& hero, const Tower& tower, int32_t week) {
  // The tower that is always open passes 0 for the week, so the week asked for has no influence on
  // its inhabitants.
  engine::Random fate = FateOf(hero, tower.is_weekly ? week : 0);
  // In the lasting tower level 40 reaches 2 * 25 = 50. In the weekly one level 68 reaches 28 * 7 /
  // 14 = 14 when DaysPlayed gives 7, so the reach grows with the days.
  const int32_t reach =
      tower.is_weekly ? (hero.stat->level - 40) * DaysPlayed(world.clock, week) / 14 : 2 * (hero.stat->level - 15);
  // Too low a level or too early a day gives no climb at all, and a score of 0.
  if (reach < 1) return {};
  const int32_t floor = fate.RangeInclusive((reach + 1) / 2, reach);
  // The score follows the players' rules with 12 to 15 kills a floor: floor 30 at 13 kills makes
  // 30 * (130 + 100) = 6900.
  return {floor, floor * (fate.RangeInclusive(12, 15) * kPointsForKill + kPointsForFloor)};
}

Best BestOf(const World& world, const HeroRecord& hero, const Tower& tower, int32_t week) {
  if (world.IsInhabitant(hero)) return BestOfInhabitant(world, hero, tower, week);
  // The lasting tower's best is in the hero's record. The weekly one is looked up by week instead,
  // because that record follows only the climb begun last.
  if (!tower.is_weekly) return {hero.tomb_dungeon->max_level, hero.tomb_dungeon->max_total};
  const Climber* climber = world.Peek<Climber>(hero);
  return climber ? climber->weekly.Of(week) : Best();
}

const Ranking& RankClimbers(const World& world, const Tower& tower, int32_t week) {
  // Dungeon and week are both part of the name, which keeps the rankings of the two towers and of
  // different weeks apart.
  return Ranking::Of(world, engine::Format("tower {0} {1}", tower.dungeon_id, week),
                     [&](const HeroRecord& hero) { return BestOf(world, hero, tower, week).total; });
}

// A climb belongs to the week in which it began, which is the one changed last: it may go on after midnight.
int32_t WeekOfClimb(const World& world, const HeroRecord& hero, const Tower& tower) {
  const Climber* climber = tower.is_weekly ? world.Peek<Climber>(hero) : nullptr;
  // A climb begun on Sunday and ended on Monday still finds Sunday's week here. Without any weekly
  // climb, the present week is used.
  return climber && !climber->weekly.weeks.empty() ? climber->weekly.weeks.back().first : world.clock.Week();
}

// The hero's record of a tower, with its best and its ranks of a week. Its score is the one that it is ranked by.
ValueMap DescribeClimb(const World& world, const HeroRecord& hero, const Tower& tower, int32_t week) {
  const Ranking& ranking = RankClimbers(world, tower, week);
  const Best best = BestOf(world, hero, tower, week);
  // A copy is filled in for the client, so the best of another week or a rank never gets into the
  // hero's stored record.
  ClimbRecord climb = *(hero.*tower.climb);
  climb.max_level = best.floor;
  climb.max_total = best.total;
  climb.id = hero.id;
  climb.player_name = hero.name;
  climb.player_level = hero.stat->level;
  climb.tomb_id = tower.dungeon_id;
  climb.current_score = climb.current_total;
  climb.max_score = climb.max_total;
  climb.rank_total = climb.rank_level = climb.rank_score = ranking.RankOfScore(climb.max_total);
  // A current score below the best is ranked behind the hero's own best, which must not count as a
  // rival: rank 4 becomes 3. When both are equal nothing is taken off.
  climb.rank_total_current = ranking.RankOfScore(climb.current_total) - (climb.current_total < climb.max_total ? 1 : 0);
  return climb.ToMap();
}

Answer ListClimbers(const Call& call, const Tower& tower) {
  // Lists and scores are those of the present week, also for a hero whose climb began in the last
  // one.
  const Ranking& ranking = RankClimbers(call.world, tower, call.world.clock.Week());
  ValueList rows;
  for (const Ranking::Place& place : ranking.Page(call.Int("offset"), call.Int("limit"))) {
    const Best best = BestOf(call.world, *place.hero, tower, call.world.clock.Week());
    rows.push_back(ValueMap{{"id", place.hero->id},
                            {"player_name", place.hero->name},
                            {"player_level", place.hero->stat->level},
                            {"tomb_id", tower.dungeon_id},
                            {"rank_total", place.rank},
                            {"max_level", best.floor},
                            {"max_score", best.total},
                            {"max_total", best.total}});
  }
  return Result(std::move(rows));
}

// ---- Floors ----

template <class Table>
int32_t DrawDweller(World& world, int32_t floor) {
  std::vector<int32_t> ids;
  // A monster stays in the draw on every floor from its first one upwards, so higher floors have
  // more kinds to choose from.
  for (const auto* row : Table::_list)
    if (row->_appear_level <= floor) ids.push_back(row->_key);
  return DrawOne(ids, world.random);
}

// Whose monsters a floor's are worth, and to which part of it.
struct FloorPay {
  // The row whose monster tables set exp and gold; the level of the monsters does not come from
  // it.
  const StageRow* like;
  int32_t percent;
};

// The week's tower pays a twentieth more on each floor, as its climbs are few. The other one is always open: it pays like
// the stages that are as hard, and never like one above the hero's level. Where he has been before it pays less.
FloorPay PayOfFloor(const HeroRecord& hero, const Tower& tower, const StageRow& stage, int32_t floor) {
  constexpr int32_t kLevelOfFirst = 20, kFloorsForLevel = 20, kPercentWhenNew = 100, kPercentAgain = 60;
  // Floor 1 pays 100 percent, floor 3 pays 110 and floor 21 pays 200.
  if (tower.is_weekly) return {&stage, 100 + (floor - 1) * 5};
  // Floor 45 gives level 20 + 45 / 20 = 22 by whole division, but a hero of level 21 is paid as
  // for 21.
  const int32_t level = std::min(kLevelOfFirst + floor / kFloorsForLevel, hero.stat->level);
  const StageRow* like = StageForLevel(level);
  // max_level is the floor reached, not the last one cleared: after clearing floor 7 it is 8, so
  // floor 8 pays in full and floor 7 only 60 percent. Without a stage for the level, the first
  // dungeon's first stage sets the pay.
  return {like ? like : FindStage(kFirstDungeonId, 1),
          floor < hero.tomb_dungeon->max_level ? kPercentAgain : kPercentWhenNew};
}

// Nothing can be picked up in a tower, so nobody carries anything.
ValueMap MakeFloor(World& world, HeroRecord& hero, const Tower& tower, const StageRow& stage, int32_t floor) {
  const auto* config = Table_Infinite_Dungeon_Config::GetItem(tower.config);
  // Populate is left out on purpose, as it would add the stage's own monsters, containers and
  // their loot.
  RunMaker run(world, hero, stage);
  // All floors share one stage row, so the level that the maker took from it is replaced by the
  // floor.
  run.record.stage_level = floor;
  const FloorPay pay = PayOfFloor(hero, tower, stage, floor);
  const auto add = [&](int32_t monster_id, const Stage_MonstersRow* row, const Stage_MonstersRow* paid, Rank rank) {
    // A missing row or an id of 0 leaves out this monster and not the whole floor.
    if (!row || !paid || !config || monster_id == 0) return;
    Bounty bounty = run.DrawBounty(*paid, rank);
    // Whole division rounds down: 55 exp at 60 percent is 33, and 7 is 4.
    bounty.exp = bounty.exp * pay.percent / 100;
    bounty.gold = bounty.gold * pay.percent / 100;
    // Strength comes from the tower's own row, unlike the pay: a lowest level of 20 with 2 more
    // per floor makes 28 on floor 5.
    run.AddMonster(monster_id, row->_level_min + (floor - 1) * config->_level_inc, bounty, {});
  };
  for (int32_t left = config ? config->_monster_count : 0; left > 0; --left)
    add(DrawDweller<Table_Infinite_Dungeon_Monster>(world, floor), Table_Stage_Monster_Normal::GetItem(stage._key),
        Table_Stage_Monster_Normal::GetItem(pay.like->_key), Rank::Normal);
  add(DrawDweller<Table_Infinite_Dungeon_EliteMonster>(world, floor), Table_Stage_Monster_Elite::GetItem(stage._key),
      Table_Stage_Monster_Elite::GetItem(pay.like->_key), Rank::Elite);
  return run.record.ToMap();
}

// A climb goes on with the next floor, or begins at the bottom of a group of ten that the hero has reached before.
Answer EnterFloor(const Call& call, const Tower& tower) {
  ClimbRecord& climb = *((*call.hero).*tower.climb);
  Climber& climber = call.world.Book<Climber>(*call.hero);
  const int32_t floor = call.Int("request_level");
  const StageRow* stage = FindStage(tower.dungeon_id, 1);
  // Going on needs both a floor cleared just before in this tower and a request for exactly the
  // next one.
  const bool goes_on = climber.tower == tower.dungeon_id && floor == climb.current_level;
  // With a best of 37 a climb may begin at 1, 11, 21 or 31, but not at 41. The weekly tower begins
  // at 1 only.
  const bool may_begin = floor == 1 || (!tower.is_weekly && floor % 10 == 1 && floor <= climb.max_level);
  // Tested before anything changes, so a refused request leaves a waiting climb intact.
  if (!stage || (!goes_on && !may_begin)) return CodedResult(0);
  if (!goes_on) {
    if (tower.is_weekly) {
      Best& best = climber.weekly.Change(call.world.clock.Week());
      // Only beginnings are counted and limited; further floors of the same climb are free.
      if (best.climbs >= kWeeklyClimbs) return CodedResult(kNoClimbLeft);
      ++best.climbs;
      // The record takes over this week's best, so that ScoreFloor measures the climb against it
      // and not against an older week.
      climb.max_level = best.floor;
      climb.max_total = best.total;
    }
    climb.OnChallengedAtFirst();
    // The floors skipped count as cleared without kills: beginning at 31 gives 30 * 100 = 3000
    // points.
    climb.current_total = (floor - 1) * kPointsForFloor;
    climber.has_new_record = false;
  }
  // Taken back on each entry and set again by ClearFloor alone. A floor that is left without a
  // clear thus ends the climb.
  climber.tower = 0;
  climb.current_level = floor;
  ValueMap answer = CodedResult(1, MakeFloor(call.world, *call.hero, tower, *stage, floor));
  // WeekOfClimb has to be asked after Change above, which settles the week that a new climb
  // belongs to.
  answer["tomb_dungeon"] = DescribeClimb(call.world, *call.hero, tower, WeekOfClimb(call.world, *call.hero, tower));
  return answer;
}

Answer CountClimbsLeft(const Call& call) {
  const Climber* climber = call.world.Peek<Climber>(*call.hero);
  // A hero who has never been in a tower has no Climber, and so all five climbs.
  const int32_t left = kWeeklyClimbs - (climber ? climber->weekly.Of(call.world.clock.Week()).climbs : 0);
  return Result(left > 0 ? left : kNoClimbLeft);
}

// Only the number of kills is reported: the weakest monsters count first.
Earnings EarningsOfFloor(const Run& run, int32_t kills) {
  Earnings earnings{{run.dungeon_id, run.stage_no}};
  // Two passes are needed because the map is ordered by uid and not by rank. With 12 normal
  // monsters and an elite, 5 reported kills pay five normal ones, and 13 add the elite. A larger
  // number is worth no more than that.
  for (const Rank rank : {Rank::Normal, Rank::Elite})
    for (const auto& [uid, bounty] : run.monsters)
      if (bounty.rank == rank && earnings.clear.Kills() < kills) earnings.AddKill(bounty);
  return earnings;
}

void SendWeeklyRewards(World& world, const HeroRecord& hero, int32_t old_floor, int32_t new_floor) {
  for (const auto* reward : Table_Infinite_Dungeon_WeeklyReward::_list)
    if (reward->_stage_level > old_floor && reward->_stage_level <= new_floor)
      SendLetter(world, hero.id, Letter::Catacomb, MakeItems(world, {{reward->_item_id, reward->_item_count}}));
}

// The best of the week that is over wear a medal.
void AwardMedal(World& world, HeroRecord& hero) {
  // Looks at the week before the present one, so it is right only once the new week has begun.
  // Heroes without a Climber get 0.
  hero.tombraid_weekly_rank =
      world.Peek<Climber>(hero) ? RankClimbers(world, kWeeklyTower, world.clock.Week() - 1).RankOf(hero) : 0;
}

// Enters the result of one floor, won or lost, into the climb and, for the weekly tower, into the
// best of its week.
void ScoreFloor(World& world, HeroRecord& hero, const Tower& tower, int32_t kills, bool is_cleared) {
  ClimbRecord& climb = *(hero.*tower.climb);
  Climber& climber = world.Book<Climber>(hero);
  climb.current_total += kills * kPointsForKill + (is_cleared ? kPointsForFloor : 0);
  // Raised before max_level is taken, so the best floor is the one that the hero may enter next.
  if (is_cleared) ++climb.current_level;
  // Compared before max_total is raised below, or no score could ever be higher. Once set, the
  // flag holds for the rest of the climb.
  climber.has_new_record |= climb.current_total > climb.max_total;
  climb.max_level = std::max(climb.max_level, climb.current_level);
  climb.max_total = std::max(climb.max_total, climb.current_total);
  if (!tower.is_weekly) return;
  const int32_t week = WeekOfClimb(world, hero, tower);
  Best& best = climber.weekly.Change(week);
  // Must run before `best` is overwritten, since its old floor marks which rewards have been sent.
  SendWeeklyRewards(world, hero, best.floor, climb.max_level);
  best = {climb.max_level, climb.max_total, best.climbs};
  // A climb that ends after its week changes a ranking for which medals were already given, so
  // this hero's rank is looked up again.
  if (week != world.clock.Week()) AwardMedal(world, hero);
}

const Run* CloseFloor(const Call& call, const Tower& tower) {
  // The dungeon has to be the tower that the command stands for; otherwise the run stays open.
  return call.Int("dungeon_id") == tower.dungeon_id ? CloseRun(call) : nullptr;
}

Answer ClearFloor(const Call& call, const Tower& tower) {
  HeroRecord& hero = *call.hero;
  const Run* run = CloseFloor(call, tower);
  if (!run) return Error("no such run");
  const Earnings earnings = EarningsOfFloor(*run, call.Int("monster_kill_count"));
  const DBGame_DungeonClear_Result result = Pay(call.world, hero, earnings);
  hero.SetClearStage(run->dungeon_id, run->stage_no, 0);
  NoteVictory(hero);
  NoteService(hero, EQuestType::Explorer);
  // Scored by the kills found in the run, not by the number reported, which may be larger.
  ScoreFloor(call.world, hero, tower, earnings.clear.Kills(), true);
  // Lets EnterFloor go on: ScoreFloor has already moved current_level to the next floor.
  call.world.Book<Climber>(hero).tower = tower.dungeon_id;
  return ValueMap{{"result", result.ToMap()},
                  {"stat", hero.stat->ToMap()},
                  {"tomb_dungeon", DescribeClimb(call.world, hero, tower, WeekOfClimb(call.world, hero, tower))}};
}

Answer EndClimb(const Call& call, const Tower& tower) {
  const Run* run = CloseFloor(call, tower);
  if (!run) return Error("no such run");
  // Kills on the lost floor still raise the score, but Pay is not called, so they bring neither
  // exp nor gold.
  ScoreFloor(call.world, *call.hero, tower, EarningsOfFloor(*run, call.Int("monster_kill_count")).clear.Kills(), false);
  ClimbRecord& climb = *((*call.hero).*tower.climb);
  // The room comes from the client and is held between 0 and 99.
  climb.current_level_room_index = std::clamp(call.Int("last_room_index"), 0, 99);
  climb.finish_level = climb.current_level;
  climb.finish_total = climb.current_total;
  // True if any floor of this climb beat the old best, not just the last one.
  climb.is_new_record = call.world.Book<Climber>(*call.hero).has_new_record;
  if (climb.is_new_record) climb.max_level_room_index = climb.current_level_room_index;
  return Result(DescribeClimb(call.world, *call.hero, tower, WeekOfClimb(call.world, *call.hero, tower)));
}

Command In(const Tower& tower, Answer (*command)(const Call&, const Tower&)) {
  // The tower is held by reference, so it must outlive the command; a local Tower would not do.
  // The function pointer is copied.
  return ForHero([&tower, command](const Call& call) { return command(call, tower); });
}

// Each handler is bound once to each tower. Medals are given as a new week begins, and both climbs
// are described whenever a hero is loaded.
AT_START {
  AddCommands({
      {"/stage/enter_infinite", In(kTower, EnterFloor)},
      {"/stage/clear_infinite", In(kTower, ClearFloor)},
      {"/stage/fail_infinite", In(kTower, EndClimb)},
      {"/stage/get_tombraider_list", In(kTower, ListClimbers)},
      {"/stage/get_climbs_left_weekly", ForHero(CountClimbsLeft)},
      {"/stage/enter_infinite_weekly", In(kWeeklyTower, EnterFloor)},
      {"/stage/clear_infinite_weekly", In(kWeeklyTower, ClearFloor)},
      {"/stage/fail_infinite_weekly", In(kWeeklyTower, EndClimb)},
      {"/stage/get_tombraider_list_weekly", In(kWeeklyTower, ListClimbers)},
  });
  Whenever().new_week.Add(AwardMedal);
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    map["tomb_dungeon"] = DescribeClimb(world, hero, kTower, world.clock.Week());
    // Uses the present week and not that of the climb, so after the change of week the best shown
    // starts afresh.
    map["tomb_dungeon_weekly"] = DescribeClimb(world, hero, kWeeklyTower, world.clock.Week());
  });
}

}  // namespace
}  // namespace server
