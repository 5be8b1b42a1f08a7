// Entering a stage, picking up what falls there, and being paid for it.
#include "core/AtStart.h"
#include "data/lookups/Prices.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "data/records/GuildSupplies.h"
#include "engine/value/Json.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/contests/Contests.h"
#include "server/guilds/Guild.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "server/stages/Earnings.h"
#include "server/stages/Entries.h"
#include "server/stages/Mine.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Refusals that travel in a CodedResult, where 1 means success.
constexpr int32_t kNotOpen = 0, kNoEntryLeft = -2, kNoSoulStones = -3, kNoMopUpTicket = -5;

// The towers and the boss rush have commands of their own.
bool IsEnteredPlainly(const HeroRecord& hero, const StageRow* stage) {
  // A stage that was not found ends here as a null dungeon, so callers may pass the result of a
  // lookup unchecked.
  const auto* dungeon = stage ? Table_Stage_Dungeon::GetItem(stage->_dungeon_id) : nullptr;
  return dungeon && dungeon->_type != EDungeonType::Endless && dungeon->_type != EDungeonType::BossRush &&
         IsOpenToEnter(hero, *stage);
}

// ---- Entering ----

int32_t PriceOfBoosts(const Call& call) {
  constexpr int32_t kBoosts = 5;
  int32_t price = 0;
  // The call names its boosts as boost0 to boost4, and just the value 1 buys one: with boost0 and
  // boost3 set, the price is twice kStageBoost.
  for (int32_t boost = 0; boost < kBoosts; ++boost)
    if (call.Int("boost" + std::to_string(boost)) == 1) price += Prices::kStageBoost;
  return price;
}

// Shared by both ways of entering. Whatever can be refused is refused before the old run is
// replaced, so a failed entry leaves that run as it was.
Answer Enter(const Call& call, const StageRow* stage) {
  HeroRecord& hero = *call.hero;
  if (!IsEnteredPlainly(hero, stage)) return CodedResult(kNotOpen);
  // The price is checked before the entry is paid and taken only after it, so neither shortage
  // costs the hero the other currency.
  if (call.account.record->Cash() < PriceOfBoosts(call)) return CodedResult(kNoSoulStones);
  if (!PayEntries(hero, *stage, 1)) return CodedResult(kNoEntryLeft);
  SpendSoulStones(call.account, PriceOfBoosts(call));

  RunMaker run(call.world, hero, *stage);
  // A raid skips Populate and holds the Colossus alone. Its bounty names just the rank, so exp and
  // gold stay 0, and it carries no items.
  if (stage->_dungeon_id != kRaidId) {
    run.Populate();
  } else if (const auto* colossus = Table_Stage_Monster_Boss::GetItem(stage->_key)) {
    run.AddMonster(colossus->_id[0], colossus->_level_min, {Rank::Boss}, {});
    // This is the same Run that the maker fills, and it has to be written after the maker's
    // constructor, which resets it.
    call.world.Book<Run>(hero).colossus_hp = ColossusHp(call.world);
  }
  ValueMap entry = run.record.ToMap();
  // Told after PayEntries, so the numbers already include this entry.
  TellEntriesLeft(hero, entry);
  return CodedResult(1, std::move(entry));
}

// The two commands differ only in how they name the stage: by dungeon and number, or by the key of
// its row.
Answer EnterStage(const Call& call) { return Enter(call, FindStage(call.Int("dungeon_id"), call.Int("stage_no"))); }
Answer EnterPartyStage(const Call& call) { return Enter(call, Table_Stage_Stage::GetItem(call.Int("stage_id"))); }

// ---- Loot ----

// Takes so many of what lies in the run, or with 0 all of it. None if that is not there.
std::optional<Item> TakeLoot(const Call& call, int32_t count) {
  Run& run = call.world.Book<Run>(*call.hero);
  // The present round is searched first and the one before it second. An uid found in neither ends
  // at the check below. Whether the run is still open does not matter here, so loot can be fetched
  // after a clear.
  auto& loot = run.loot.contains(call.Text("p3")) ? run.loot : run.earlier_loot;
  const auto found = loot.find(call.Text("p3"));
  // A count of 0 is reserved for gold, which is taken whole; anything else needs a count no larger
  // than what lies there. This keeps gold out of the item command and items out of the gold
  // command.
  if (found == loot.end() || count > found->second.count || (found->second.id == kGold) != (count == 0))
    return std::nullopt;
  Item taken = found->second;
  if (count > 0) taken.count = count;
  // Room is checked before the loot shrinks, so an item that does not fit stays where it lies.
  if (!HasRoom(*call.hero, taken)) return std::nullopt;
  // Part of a stack may be taken: 2 of 5 leave 3, and taking those 3 removes the entry. `taken` is
  // a copy and outlives the erased one.
  if ((found->second.count -= taken.count) == 0) loot.erase(found);
  return taken;
}

Answer PickUpItem(const Call& call) {
  // Counts below 1 are turned away here, because TakeLoot would read 0 as a wish for gold.
  const auto item = call.Int("p4") > 0 ? TakeLoot(call, call.Int("p4")) : std::nullopt;
  if (!item) return Result(-1);
  Collect(*call.hero, item->id, item->count);
  return Result(ToList(PutIntoBags(*call.hero, *item)));
}

Answer PickUpGold(const Call& call) {
  const auto gold = TakeLoot(call, 0);
  if (!gold) return Result(-1);
  AddGold(call.world, *call.hero, gold->count);
  // The gold is already the hero's; this sum is kept so that LeaveStage can report it.
  call.world.Book<Run>(*call.hero).gold_found += gold->count;
  return Result(1);
}

// ---- Ending ----

// Each monster that was drawn counts once, however often it is named.
Earnings EarningsOfKills(const Run& run, const ValueList* uids) {
  std::set<std::string> killed;
  // A missing list counts as an empty one. Since the loop below goes through the run's own
  // monsters, repeated uids add nothing and unknown ones are ignored.
  for (const engine::Value& uid : uids ? *uids : ValueList()) killed.insert(uid.ToText());
  Earnings earnings{{run.dungeon_id, run.stage_no}};
  for (const auto& [uid, bounty] : run.monsters)
    if (killed.contains(uid)) earnings.AddKill(bounty);
  return earnings;
}

// The stage's own rewards, as the hero is due them before its clear is recorded.
std::vector<Item> DrawRewards(World& world, const HeroRecord& hero, const StageRow& stage) {
  std::vector<Item> items;
  // The second argument tells whether this is the first clear. A stage without a row of conditions
  // has no rewards.
  if (const auto* goal = Table_Stage_Clear_Condition::GetItem(stage._key))
    for (const StageReward& reward : StageRewards(*goal, !hero.IsStageCleared(stage._dungeon_id, stage._stage_no)))
      items.push_back(
          WithBonus(world, hero, stage, MakeItem(world.random, reward.item_id, reward.count, reward.options)));
  return items;
}

// In a field the next round begins without the bags being reloaded, so there items come by mail.
void GiveRewards(World& world, HeroRecord& hero, const StageRow& stage, DBGame_DungeonClear_Result& result) {
  std::vector<Item> by_mail;
  for (const Item& item : DrawRewards(world, hero, stage)) {
    result.rewards.push_back(std::make_shared<DBGame_tb_dungeon_reward>());
    result.rewards.back()->id = item.id;
    result.rewards.back()->count = item.count;
    result.rewards.back()->options = item.options;
    // Added to what Pay has already put into the result, so the client sees one sum.
    if (item.id == kGold) result.gold += item.count;
    if (item.id == kSoulStone) result.soul += item.count;

    // A reward takes one of three ways: mine chests go to a chest slot, gold, soul stones and slot
    // items straight to the hero, the rest by mail. A slot item won in a field is mailed too.
    if (stage._dungeon_id == kMineId && IsMineChest(item.id))
      AddMineChest(world, hero, item.id);
    else if (item.id == kGold || item.id == kSoulStone || (TakesSlot(item.id) && !IsFieldId(stage._dungeon_id)))
      Give(world, hero, item);
    else
      by_mail.push_back(item);
  }
  if (IsDungeonId(stage._dungeon_id) && GuildIdOf(world, hero) != 0) {
    // Guild marks depend on whether the stage has a boss: 5 with one, 2 without. They go out in a
    // letter of their own.
    result.guild_point = Table_Stage_Monster_Boss::GetItem(stage._key) ? 5 : 2;
    SendMore(world, hero, Letter::DailyQuest, {kGuildMark, result.guild_point});
  }
  if (!by_mail.empty()) SendLetter(world, hero.id, Letter::DailyQuest, by_mail);
}

Answer ClearStage(const Call& call) {
  HeroRecord& hero = *call.hero;
  const StageRow* stage = FindStage(call.Int("dungeon_id"), call.Int("stage_no"));
  // The run is closed only after the other tests pass; a raid or a stage of the wrong kind leaves
  // it open. Once closed, it cannot be paid twice.
  const Run* run = IsEnteredPlainly(hero, stage) && stage->_dungeon_id != kRaidId ? CloseRun(call) : nullptr;
  if (!run) return Error("no such run");
  const Earnings earnings = EarningsOfKills(*run, call.data.FindList("monsters"));
  const auto* goal = Table_Stage_Clear_Condition::GetItem(stage->_key);
  // Stages that are won by exploring, or that have no conditions, may be cleared without a kill.
  const bool needs_kills = goal && goal->_clear_condition != EDungeonClearCondition::ExploringRate;
  if (needs_kills && earnings.clear.Kills() == 0) return Error("nobody was defeated");

  DBGame_DungeonClear_Result result = Pay(call.world, hero, earnings);
  result.id = run->id;
  result.spending_seconds = call.world.clock.Now() - run->began;
  // Must stay ahead of RecordClear: DrawRewards asks whether the stage was cleared before, and
  // this clear must not count as such.
  GiveRewards(call.world, hero, *stage, result);
  RecordClear(call.world, hero, earnings.clear);
  NoteVictory(hero);
  return ValueMap{{"result", result.ToMap()}, {"stat", hero.stat->ToMap()}};
}

// What was picked up stays the hero's; nothing else is paid.
Answer LeaveStage(const Call& call, bool has_died) {
  const Run* run = CloseRun(call);
  if (!run) return Error("no such run");
  if (has_died) ++call.world.Book<Lifetime>(*call.hero).done.stat_dead;
  DBGame_DungeonClear_Result result;
  result.id = run->id;
  // Only a report for the client, as PickUpGold has credited this gold already.
  result.gold = run->gold_found;
  result.spending_seconds = call.world.clock.Now() - run->began;
  return Result(result.ToMap());
}

Answer DieInStage(const Call& call) { return LeaveStage(call, true); }
Answer GiveUpStage(const Call& call) { return LeaveStage(call, false); }

// ---- Sweeping ----

struct Sweepings {
  // Sums up all runs of one sweep, so that the answer can tell them together.
  int32_t exp = 0;
  ValueList items;
};

// A run in which everything is killed and picked up. Tickets and soul stones among the rewards come by mail.
void SweepOnce(World& world, HeroRecord& hero, const StageRow& stage, Sweepings& all) {
  // Only the hero's Run is wanted here; the record for the client goes away with the temporary
  // maker.
  RunMaker(world, hero, stage).Populate();
  // Taking the run out leaves an empty, closed one behind, so its loot cannot also be picked up or
  // its clear reported. A run that was open before the sweep is gone as well.
  const Run run = std::exchange(world.Book<Run>(hero), {});
  Earnings earnings{{stage._dungeon_id, stage._stage_no}};
  for (const auto& [uid, bounty] : run.monsters) earnings.AddKill(bounty);
  std::vector<Item> items = DrawRewards(world, hero, stage);
  for (const auto& [uid, item] : run.loot) items.push_back(item);

  const DBGame_DungeonClear_Result result = Pay(world, hero, earnings);
  all.exp += result.exp;
  // The gold for the kills is listed like an item. Pay has dealt with it, so it is not among the
  // items handed out below.
  all.items.push_back(ValueMap{{"id", kGold}, {"count", result.gold}});
  for (const Item& item : items) {
    if (item.id == kGold)
      AddGold(world, hero, item.count);
    else
      GiveByBagsOrMail(world, hero, item, Letter::DailyQuest);
    all.items.push_back(ValueMap{
        {"id", item.id}, {"count", item.count}, {"vested", item.vested ? 1 : 0}, {"options", Pack(item.options)}});
  }
  RecordClear(world, hero, earnings.clear);
}

Answer SweepStage(const Call& call) {
  constexpr int32_t kMostAtOnce = 10;
  HeroRecord& hero = *call.hero;
  const StageRow* stage = FindStage(call.Int("dungeon_id"), call.Int("stage_no"));
  const int32_t count = call.Int("mop_up_ticket");
  // A reference into the hero's record: the subtraction further down is what uses the tickets up.
  int32_t& tickets = hero.stages_mopping_ticket->stage_mopping_ticket;
  if (!stage || !IsDungeonId(stage->_dungeon_id) || !hero.IsStageCleared(stage->_dungeon_id, stage->_stage_no))
    return CodedResult(kNotOpen);
  // With 3 tickets, min(3, 10) refuses a count of 4; with 25 tickets, the most is 10.
  if (count < 1 || count > std::min(tickets, kMostAtOnce)) return CodedResult(kNoMopUpTicket);
  // All entries are paid in one go before a ticket is taken, so a shortage of entries costs no
  // tickets.
  if (!PayEntries(hero, *stage, count)) return CodedResult(kNoEntryLeft);
  tickets -= count;

  Sweepings all;
  for (int32_t left = count; left > 0; --left) SweepOnce(call.world, hero, *stage, all);
  // Experience and items are sent as text, the items as JSON within it, while the other parts are
  // plain maps and lists.
  ValueMap sweep{{"dungeon_id", stage->_dungeon_id},
                 {"stage_no", stage->_stage_no},
                 {"exp", std::to_string(all.exp)},
                 {"items", engine::WriteJson(all.items)},
                 {"stat", hero.stat->ToMap()},
                 {"inventory", ToList(hero.inventory)},
                 {"stages_mopping_ticket", hero.stages_mopping_ticket->ToMap()}};
  TellEntriesLeft(hero, sweep);
  return CodedResult(1, std::move(sweep));
}

// Party commands share the handlers of the lone hero except for entering. The boss rush borrows
// only dying and giving up, since ClearStage refuses its stages.
AT_START {
  AddCommands({
      {"/stage/enter_v2", ForHero(EnterStage)},
      {"/stage/pickup", ForHero(PickUpItem)},
      {"/stage/pickup_gold", ForHero(PickUpGold)},
      {"/stage/clear_v4", ForHero(ClearStage)},
      {"/stage/die", ForHero(DieInStage)},
      {"/stage/giveup", ForHero(GiveUpStage)},
      {"/stage/mop_up", ForHero(SweepStage)},
      {"/party/stage/enter", ForHero(EnterPartyStage)},
      {"/party/stage/clear", ForHero(ClearStage)},
      {"/party/stage/die", ForHero(DieInStage)},
      {"/party/stage/giveup", ForHero(GiveUpStage)},
      {"/stage/bossrush/die", ForHero(DieInStage)},
      {"/stage/bossrush/giveup", ForHero(GiveUpStage)},
  });
}

}  // namespace
}  // namespace server
