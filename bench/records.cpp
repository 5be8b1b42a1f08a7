#include "bench/Figure.h"
#include "data/records/NewRecords.h"
#include "engine/core/Engine.h"
#include "enums/Combat.h"
#include "records/Item.h"
#include "records/Player.h"

namespace {

// A hero with full bags, as a reply brings it.
engine::ValueMap Reply() {
  const auto hero = MakeNewHero(1, "Aria", EClass::Knight);
  const auto weapon = hero->inventory.begin()->second;
  for (const auto& [id, slot] : hero->inventory) {
    slot->item_id = weapon->item_id;
    slot->item_options = weapon->item_options;
  }
  return hero->ToMap();
}

// The least that finding out what a map says takes: each key by its hash, and each value.
int64_t Walk(const engine::Value& value);
int64_t Walk(const engine::ValueMap& map) {
  int64_t sum = 0;
  for (const auto& [key, value] : map) sum += static_cast<int64_t>(std::hash<std::string>()(key)) ^ Walk(value);
  return sum;
}
int64_t Walk(const engine::Value& value) {
  if (const int64_t* number = value.Int()) return *number;
  if (const std::string* text = value.Text()) return static_cast<int64_t>(text->size());
  if (const engine::ValueMap* map = value.Map()) return Walk(*map);
  int64_t sum = 0;
  if (const engine::ValueList* list = value.List()) {
    for (const engine::Value& element : *list) sum += Walk(element);
  }
  return sum;
}

}  // namespace

FIGURE("a full player record from its map, against walking the map once", 4) {
  engine::Engine engine;
  const engine::ValueMap reply = Reply();
  return bench::Ratio([&] { bench::Keep(DBGame_tb_player(&reply)); }, [&] { bench::Keep(Walk(reply)); });
}
