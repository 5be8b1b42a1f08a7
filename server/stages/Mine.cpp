/*
 * Runs the hero's mine: the chests dug up there and the levels of its stages. AddMineChest puts a
 * chest into the lowest free slot, UnlockChest starts its time, and ClaimChest opens it and moves
 * a waiting one into its place. UpgradeMine trades items for a higher level of one stage. The
 * table row for that level, found by MineUpgradeOf, holds both the price of the next step and the
 * ratio by which rewards grow.
 */
#include "server/stages/Mine.h"

#include "core/AtStart.h"
#include "data/lookups/Mine.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "records/Mine.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr int32_t kChestSlots = 4;  // what is dug up beyond these waits until one is free

struct Chest {
  int32_t id = 0, kind = 0;
  // Stays set once the time has run out, so a ready chest still has a time here, and only
  // SecondsLeft tells whether it is done.
  int32_t opens = 0;  // seconds since 1970; 0 while it is locked
  bool was_seen = false;
  KEEPS(id, kind, opens, was_seen)
};

struct Miner {
  // The order of the slots matters: those from kChestSlots on are the waiting ones, and GetChests
  // and ClaimChest both find where they begin by it.
  std::map<int32_t, Chest> chests;      // by slot
  std::map<int32_t, int32_t> upgrades;  // bought for each stage
  BOOK("mine", chests, upgrades)
};

// The book holds the number of upgrades bought, not the level: none means level 1, two mean level
// 3. A hero without a book is at level 1 throughout.
int32_t MineLevelOf(const World& world, const HeroRecord& hero, int32_t stage_no) {
  const Miner* miner = world.Peek<Miner>(hero);
  return 1 + (miner && miner->upgrades.contains(stage_no) ? miner->upgrades.at(stage_no) : 0);
}

// ---- Chests ----

// Until it opens; for a locked one, how long that will take.
int32_t SecondsLeft(const Clock& clock, const Chest& chest) {
  // Three minutes for each pick of the lock: 20 picks make an hour.
  const int32_t whole = PicksOfLock(chest.kind) * 3 * kMinute;
  return chest.opens == 0 ? whole : clock.SecondsUntil(chest.opens, whole);
}

DBGame_tb_player_mine_chest DescribeChest(const Call& call, int32_t slot, const Chest& chest) {
  DBGame_tb_player_mine_chest record;
  record.id = chest.id;
  record.player_id = call.hero->id;
  record.slot_no = slot;
  record.chest_id = chest.kind;
  record.remains = SecondsLeft(call.world.clock, chest);
  record.unlocked = chest.opens != 0;
  record.take_effect = chest.was_seen;
  return record;
}

Answer GetChests(const Call& call) {
  ValueList chests;
  for (auto& [slot, chest] : call.world.Book<Miner>(*call.hero).chests) {
    // Slots come in ascending order, so the first waiting chest ends the list.
    if (slot >= kChestSlots) break;
    chests.push_back(DescribeChest(call, slot, chest).ToMap());
    // Set after the chest is described, so that the first listing still reports it as unseen and
    // later ones do not.
    chest.was_seen = true;
  }
  return Result(std::move(chests));
}

Answer UnlockChest(const Call& call) {
  constexpr int32_t kAnotherIsOpening = -1, kUnlockedAlready = -2;
  auto& chests = call.world.Book<Miner>(*call.hero).chests;
  const auto found = chests.find(call.Int("slot_no"));
  if (found == chests.end()) return Result(0);
  Chest& chest = found->second;
  if (chest.opens != 0) return Result(kUnlockedAlready);
  // Only one chest can be opening at a time. One whose time is up does not count, even if it has
  // not been claimed yet.
  for (const auto& [slot, other] : chests)
    if (other.opens != 0 && SecondsLeft(call.world.clock, other) > 0) return Result(kAnotherIsOpening);
  // SecondsLeft gives the whole time here because opens is still 0; it has to be read before the
  // new time is stored.
  chest.opens = call.world.clock.Now() + SecondsLeft(call.world.clock, chest);
  return ValueMap{{"result", 1}, {"chest", DescribeChest(call, found->first, chest).ToMap()}};
}

// A chest that is not ready is forced open with picks.
Answer ClaimChest(const Call& call) {
  constexpr int32_t kNoChest = -1, kNoPicks = -2;
  World& world = call.world;
  HeroRecord& hero = *call.hero;
  auto& chests = world.Book<Miner>(hero).chests;
  const auto found = chests.find(call.Int("slot_no"));
  if (found == chests.end()) return Result(kNoChest);
  // A copy, because the entry is erased below while its kind is still needed for the contents.
  const Chest chest = found->second;
  const int32_t picks = PicksToOpen(DescribeChest(call, found->first, chest));
  // Picks are taken before anything else changes, so a hero who has too few keeps the chest as it
  // was.
  if (picks > 0 && !TakeFromBags(hero, kStarPick, picks)) return Result(kNoPicks);
  chests.erase(found);
  // The waiting chest with the lowest slot moves into the freed one, with its id and state. If
  // slots 0 to 5 are full and 2 is claimed, the chest from 4 goes to 2, and 4 is free for the next
  // that is dug up.
  if (const auto waiting = chests.lower_bound(kChestSlots); waiting != chests.end()) {
    chests[call.Int("slot_no")] = waiting->second;
    chests.erase(waiting);
  }

  ValueList items;
  for (const Item& item : OpenBox(world.random, chest.kind)) {
    ValueMap row = item.ToMap();
    // The game is told for each item whether Give took it: 1 where it did not.
    row["mailitem"] = Give(world, hero, item) ? 0 : 1;
    items.push_back(std::move(row));
  }
  ++hero.guide_mission->mission_open_mine_chest;
  ++world.Book<Lifetime>(hero).done.stat_mine_box_open;
  return ValueMap{{"result", 1}, {"items", std::move(items)}};
}

// ---- Upgrades ----

Answer GetMineUpgrades(const Call& call) {
  ValueList stages;
  for (const auto* stage : StagesOfDungeon(kMineId))
    stages.push_back(ValueMap{{"id", stage->_key},
                              {"player_id", call.hero->id},
                              {"dungeon_id", kMineId},
                              {"stage_no", stage->_stage_no},
                              {"dungeon_level", MineLevelOf(call.world, *call.hero, stage->_stage_no)}});
  return Result(std::move(stages));
}

Answer UpgradeMine(const Call& call) {
  constexpr int32_t kAtHighest = -1, kLacksItems = -3;
  const int32_t stage_no = call.Int("stage_no");
  // The row is that of the present level, with the price of leaving it. Another dungeon, or a
  // level without a row, is answered like the highest level.
  const auto* step = call.Int("dungeon_id") == kMineId ? MineUpgradeOf(call.world, *call.hero, stage_no) : nullptr;
  if (!step || step->_level >= HighestMineLevel(kMineId, stage_no)) return Result(kAtHighest);
  if (!TakeFromBags(*call.hero, step->_need_item_id, step->_need_item_count)) return Result(kLacksItems);
  // The first upgrade of a stage creates its entry at 0 and raises it to 1, which makes level 2.
  // The items have been paid by now.
  ++call.world.Book<Miner>(*call.hero).upgrades[stage_no];
  return ValueMap{{"result", 1},
                  {"dungeon_level", step->_level + 1},
                  {"need_item_id", step->_need_item_id},
                  {"need_item_count", step->_need_item_count}};
}

AT_START {
  AddCommands({
      {"/mine/get_chests", ForHero(GetChests)},
      {"/mine/unlock_chests", ForHero(UnlockChest)},
      {"/mine/claim_chests", ForHero(ClaimChest)},
      {"/mine/get_upgrade_state", ForHero(GetMineUpgrades)},
      {"/mine/upgrade_stage", ForHero(UpgradeMine)},
  });
  Whenever().seasoning.Add([](World& world, HeroRecord& hero) {
    // These are the least that he gets, as AddMineChest may draw a higher one instead.
    for (const int32_t chest : {120 /* Miner's Chest */, 122}) AddMineChest(world, hero, chest);
    Give(world, hero, MakeItem(world.random, kStarPick, 30));
  });
}

}  // namespace

const Table_MineUpgrade::Values* MineUpgradeOf(const World& world, const HeroRecord& hero, int32_t stage_no) {
  return FindMineUpgrade(kMineId, stage_no, MineLevelOf(world, hero, stage_no));
}

bool IsMineChest(int32_t item_id) { return Table_MineChest::GetItem(item_id) != nullptr; }

// The id given is a lower bound: if 120 is asked for and 122 drawn, the chest is a 122, while a
// lower draw leaves it at 120. With slots 0, 1 and 3 taken it goes to 2; with the first four taken
// it waits in a later one. It starts locked and unseen.
void AddMineChest(World& world, HeroRecord& hero, int32_t chest_id) {
  const auto* luck =
      DrawByWeight(Table_MineChest_DropRatio::_list, &Table_MineChest_DropRatio::Values::_weight, world.random);
  auto& chests = world.Book<Miner>(hero).chests;
  int32_t slot = 0;
  while (chests.contains(slot)) ++slot;
  chests[slot] = {world.NextId(), std::max(chest_id, luck ? luck->_key : 0)};
}

}  // namespace server
