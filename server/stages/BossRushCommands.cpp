// The boss rush, and its tickets, which come back with time.
#include "core/AtStart.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/stages/Run.h"

using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kTicketTime = 2 * kHour;

struct BossRush {
  int32_t next_ticket = 0;  // seconds since 1970; 0 while the hero has all that it can hold
  BOOK("boss rush", next_ticket)
};

// Adds the tickets that time has brought.
DBGame_tb_player_tickets& TicketsOf(World& world, HeroRecord& hero) {
  DBGame_tb_player_tickets& tickets = *hero.tickets;
  int32_t& next = world.Book<BossRush>(hero).next_ticket;
  if (next == 0 || world.clock.SecondsUntil(next) > kTicketTime) next = world.clock.Now() + kTicketTime;
  for (; next <= world.clock.Now() && tickets.bossrush_remains < tickets.bossrush_capacity; next += kTicketTime)
    ++tickets.bossrush_remains;
  if (tickets.bossrush_remains >= tickets.bossrush_capacity) next = 0;
  tickets.remainsec = next == 0 ? -1 : world.clock.SecondsUntil(next);  // below 0 the client does not count
  return tickets;
}

Answer GetTickets(const Call& call) { return Result(TicketsOf(call.world, *call.hero).ToMap()); }

// The stages of the dungeons' bosses, up to the hero's level; at least the first.
std::vector<const StageRow*> BossStagesUpTo(int32_t level) {
  std::vector<const StageRow*> stages;
  for (const StageRow* stage : Table_Stage_Stage::_list)
    if (IsDungeonId(stage->_dungeon_id) && Table_Stage_Monster_Boss::GetItem(stage->_key) &&
        (stages.empty() || stage->_cover_level <= level))
      stages.push_back(stage);
  return stages;
}

// Any boss that the hero may have met, with the loot of the last of them. The client makes it as strong as the hero.
Answer EnterBossRush(const Call& call) {
  constexpr int32_t kNoTicket = -1, kChests[] = {401 /* Chest */, 401, 402 /* Golden Chest */};
  World& world = call.world;
  HeroRecord& hero = *call.hero;
  const StageRow* parade = FindStage(kBossRushId, 1);
  const auto* dungeon = Table_Stage_Dungeon::GetItem(kBossRushId);
  const auto stages = BossStagesUpTo(hero.stat->level);
  if (!parade || !dungeon || !IsOpenToEnter(hero, *dungeon) || stages.empty()) return CodedResult(0);
  if (TicketsOf(world, hero).bossrush_remains < 1) return CodedResult(kNoTicket);
  --hero.tickets->bossrush_remains;
  TicketsOf(world, hero);

  RunMaker run(world, hero, *parade);
  const int32_t boss = Table_Stage_Monster_Boss::GetItem(DrawOne(stages, world.random)->_key)->_id[0];
  run.AddMonster(boss, hero.stat->level, {Rank::Boss}, DrawLoot(world, *stages.back(), LootOf::Boss, boss));
  for (const int32_t chest : kChests) run.AddObject(chest, DrawContents(world, *stages.back(), chest));
  return CodedResult(1, run.record.ToMap());
}

// Every end is reported like this, and all that the rush gives has been picked up by then.
Answer EndBossRush(const Call& call) {
  return call.Int("dungeon_id") == kBossRushId && CloseRun(call) ? Result(1) : Error("no such run");
}

AT_START {
  AddCommands({
      {"/player/get_tickets", ForHero(GetTickets)},
      {"/stage/bossrush/enter", ForHero(EnterBossRush)},
      {"/stage/bossrush/clear", ForHero(EndBossRush)},
  });
  Whenever().loading.Add(
      [](World& world, HeroRecord& hero, ValueMap& map) { map["tickets"] = TicketsOf(world, hero).ToMap(); });
}

}  // namespace
}  // namespace server
