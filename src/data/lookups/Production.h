#pragma once
#include "data/lookups/ItemCount.h"
#include "tables/Item.h"
#include "tables/Production.h"

// Crafting, and red soulstones.

using Recipe = Table_Item_Production::Values;

// Production levels run from 1 to this.
int32_t HighestProductionLevel();
// The recipes of a production level that can be used at all.
std::vector<const Recipe*> RecipesOfLevel(int32_t level);
// What making it so many times uses up.
std::vector<ItemCount> MaterialsOf(const Recipe& recipe, int32_t times = 1);
// The types of all that is made with an item.
std::set<EItemType> TypesMadeWith(int32_t item_id);
// How often the materials suffice; `count_of` tells how many of an item the hero has.
int32_t MostProductions(const Recipe& recipe, const std::function<int64_t(int32_t item_id)>& count_of);

// What turning an item into red soulstones yields; 0 when it can't be.
int32_t RedSoulstonesOf(int32_t item_id);
// The red soulstones that unsealing costs.
int32_t UnsealCost(int32_t item_id);
// What one soul stone is traded for.
inline constexpr int32_t kRedSoulStonesForOne = 5;

// The dust of a piece's kind and rarity: what taking it apart yields, and reforming it takes.
int32_t DustOf(const Table_Item_Base::Values& piece);
int64_t EngraveGold(const Table_Item_Base::Values& piece);
