#pragma once
#include "tables/Item.h"

struct DBGame_tb_player;

// What suits a hero, by class and level.
namespace server {

// Whoever something is made for. Nobody in particular: it stays as it is.
struct Measure {
  int32_t hero_class = 0, level = 0;
};
Measure MeasureOf(const DBGame_tb_player& hero);

// The best that is no legend, of what he can wear in a place; none when there is nothing.
const Table_Item_Base::Values* BestEquipment(EItemType type, Measure hero);
// Whether it is a whetstone, rivet or polish for what he wears.
bool IsForSmithOf(int32_t item_id, Measure hero);
// That of the same kind for what he wears, in place of another grade's; everything else stays what it is.
int32_t ForSmithOf(int32_t item_id, Measure hero);
// What he needs in place of an item that he has outgrown or that is for another class: a piece of the same kind that he
// can wear, the whetstones for it. Everything else stays what it is.
int32_t MadeToMeasure(int32_t item_id, Measure hero);

}  // namespace server
