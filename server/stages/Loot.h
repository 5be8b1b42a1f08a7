#pragma once
#include "server/World.h"
#include "server/rules/Item.h"
#include "tables/Stage.h"

// What falls in stages, by the ratios and lists of their tables.
namespace server {

using StageRow = Table_Stage_Stage::Values;

// Whose loot it is. Containers never come up empty, and bosses have ratios of their own.
enum class LootOf { Monster, Boss, Container };

// Draws once, or as often as the ratios say. `monster_id` is who leaves its booty; 0 for nobody.
std::vector<Item> DrawLoot(World& world, const StageRow& stage, LootOf owner, int32_t monster_id = 0);
// What a map object holds; nothing for one that is no container.
std::vector<Item> DrawContents(World& world, const StageRow& stage, int32_t map_object);

// Draws a place in a list, as likely as its weight says; none when they weigh nothing.
std::optional<size_t> DrawIndex(World& world, std::span<const int32_t> weights);

}  // namespace server
