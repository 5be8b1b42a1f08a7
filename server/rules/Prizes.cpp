/*
 * Hands out prizes by way of the bags or the mail, and turns pairs from tables into items.
 */
#include "server/rules/Prizes.h"

#include "records/Player.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"

namespace server {

bool HandOut(World& world, HeroRecord& hero, const Item& item, Letter letter) {
  // This is also false when the bags are full, as Give then sends the item by letter.
  if (TakesSlot(item.id)) return Give(world, hero, item);
  SendLetter(world, hero.id, letter, {item});
  return false;
}

std::vector<Item> MakeItems(World& world, std::initializer_list<ItemCount> items) {
  std::vector<Item> made;
  for (const ItemCount& item : items)
    if (item.item_id != 0 && item.count > 0) made.push_back(MakeItem(world.random, item.item_id, item.count));
  return made;
}

}  // namespace server
