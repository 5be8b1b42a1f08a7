#pragma once
#include "data/records/ClearCounters.h"
#include "server/stages/Run.h"

namespace server {

// What a hero has earned in a run, before any bonus.
struct Earnings {
  StageClear clear;
  int32_t exp = 0, gold = 0;

  void AddKill(const Bounty& bounty);
};

// What a hero finds in a stage, or gets for it: gold with his bonuses, anything else as it is.
Item WithBonus(const World& world, const HeroRecord& hero, const StageRow& stage, Item find);
// Credits experience and gold with the hero's bonuses, counts the kills for its achievements, and tells what it came to.
DBGame_DungeonClear_Result Pay(World& world, HeroRecord& hero, const Earnings& earnings);
// Notes a clear wherever clears count: the stage, quests, missions, achievements, the season pass.
void RecordClear(World& world, HeroRecord& hero, const StageClear& clear);

}  // namespace server
