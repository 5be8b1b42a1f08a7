#pragma once
#include "server/World.h"
#include "tables/Mine.h"

// What a clear of the mine has to do with its chests and upgrades.
namespace server {

// What the hero's upgrades have made of a stage of the mine; none for a stage that has no upgrades.
const Table_MineUpgrade::Values* MineUpgradeOf(const World& world, const HeroRecord& hero, int32_t stage_no);

bool IsMineChest(int32_t item_id);
// Puts a locked chest into a free slot: the one named, or with luck a better one. Without a free slot it waits for one.
void AddMineChest(World& world, HeroRecord& hero, int32_t chest_id);

}  // namespace server
