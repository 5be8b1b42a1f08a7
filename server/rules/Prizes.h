#pragma once
#include "data/lookups/ItemCount.h"
#include "server/rules/Post.h"

namespace server {

// Gives a prize after which the client only reloads its bags: what takes no slot there comes by mail, so that the client
// learns of it. True when it went into the bags.
bool HandOut(World& world, HeroRecord& hero, const Item& item, Letter letter);

// Makes the items of a table row's pairs of id and count, leaving out the empty ones.
std::vector<Item> MakeItems(World& world, std::initializer_list<ItemCount> items);

}  // namespace server
