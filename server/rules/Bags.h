#pragma once
#include "data/lookups/ItemCount.h"
#include "server/World.h"
#include "server/rules/Item.h"

// A hero's bags. Stacks are filled and emptied in the very order in which the client does it with its mirror, so the
// two agree slot by slot without the rows being sent.
namespace server {

struct Call;
using BagRow = DBGame_tb_player_inventory;

// The row of that id if something lies in it; else none.
BagRow* FindFilled(const HeroRecord& hero, int32_t row_id);
BagRow* FirstEmptyRow(const HeroRecord& hero);
int32_t CountEmptyRows(const HeroRecord& hero);

// How many of an item one row holds; 0 for an unknown item.
int32_t StackSize(int32_t item_id);
int64_t CountInBags(const HeroRecord& hero, int32_t item_id);
bool HasInBags(const HeroRecord& hero, std::span<const ItemCount> items);
// Whether all of them fit together. What takes no slot, such as gold, always does.
bool HasRoom(const HeroRecord& hero, std::span<const Item> items);
inline bool HasRoom(const HeroRecord& hero, const Item& item) { return HasRoom(hero, {&item, 1}); }

// Puts in all of it, or nothing. Gives the rows that received some: none when it does not fit.
std::vector<BagRow*> PutIntoBags(HeroRecord& hero, const Item& item);
// Takes out all of it, or nothing and gives false.
bool TakeFromBags(HeroRecord& hero, int32_t item_id, int64_t count);
// Exchanges what lies in two rows, if they hold what a request for a change of position says they do.
bool SwapAsTold(const Call& call, BagRow* from, BagRow* to);

}  // namespace server
