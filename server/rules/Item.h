#pragma once
#include "data/lookups/ItemCount.h"
#include "data/lookups/Items.h"
#include "records/Item.h"
#include "server/Kept.h"
#include "server/rules/Measure.h"

namespace engine {
class Random;
}
struct ItemRandomOption;

namespace server {

class World;
using namespace ItemId;

// So many of one thing, wherever they are on their way to.
struct Item {
  int32_t id = 0;
  int32_t count = 1;
  std::shared_ptr<DBGame_tb_item_option> options;  // only equipment has any
  bool vested = false;                             // bound to its owner

  // "item_id", "item_count", "vested", and "item_options" if it has any.
  engine::ValueMap ToMap() const;
  bool CanChangeHands() const { return ::CanChangeHands(vested, options.get()); }

  KEEPS(id, count, options, vested)
};

// What lies in a row of the bags, of the equipment, of a case or of the warehouse; and the reverse.
template <class Row>
Item ItemIn(const Row& row) {
  return {row.item_id, row.item_count, row.item_options, row.vested};
}
template <class Row>
void PutInto(Row& row, const Item& item) {
  row.item_id = item.id;
  row.item_count = item.count;
  row.item_options = item.options;
  row.vested = item.vested;
}

bool IsEquipment(int32_t item_id);

// Makes an item by the tables: equipment gets its base values, its condition and its options drawn, and a legend is
// sealed. `fixed_options` is a JSON object, as some tables have them; what it says holds over what was drawn.
Item MakeItem(engine::Random& random, int32_t item_id, int32_t count = 1, std::string_view fixed_options = {});
// Makes the items of a table row's pairs of id and count, leaving out the empty ones.
std::vector<Item> MakeItems(World& world, std::initializer_list<ItemCount> items);
// Makes equipment as forged: no options, no seal. For what must be the same for everybody.
Item MakePlainItem(int32_t item_id, int32_t count = 1);

// Draws one option for a piece of equipment; none when its kind has no options.
std::shared_ptr<ItemRandomOption> DrawOption(engine::Random& random, int32_t item_id);
// Draws a value that an option can have on that piece.
int32_t DrawOptionValue(engine::Random& random, int32_t option_id, int32_t item_id);

// Draws what a gift box or a chest holds; nothing for an item that is no box. It is made to the measure of whoever opens
// it, and of a box with a compartment for each class he gets only his own.
std::vector<Item> OpenBox(engine::Random& random, int32_t box_item_id, Measure opener = {});

}  // namespace server
