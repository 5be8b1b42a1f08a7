/*
 * Packs one large made-up reply, then compares two readers that build a whole tree from the same
 * bytes. The packing happens once, before the measuring.
 */
#include <nlohmann/json.hpp>

#include "bench/Figure.h"
#include "engine/value/MessagePack.h"

namespace {

// 1 MB of what a server sends: heroes with many short fields, their items and options.
engine::Bytes PackedReply() {
  engine::ValueList players;
  for (int id = 0; id < 420; ++id) {
    engine::ValueMap player;
    // The numbers range from 0 to 69 * 419 * 31 = 896,241, so they are packed in forms of
    // different lengths, and the first player has only zeros here.
    for (int key = 0; key < 70; ++key) player["field_name_" + std::to_string(key)] = key * id * 31;
    player["name"] = "Player " + std::to_string(id);
    player["introduction"] = "A text that is longer than what a short string holds in place";
    engine::ValueList items;
    for (int item = 0; item < 12; ++item)
      items.push_back(engine::ValueMap{{"id", item}, {"item_count", 3}, {"ratio", 0.25}, {"sealed", false}});
    player["inventory"] = std::move(items);
    players.push_back(std::move(player));
  }
  return engine::WriteMessagePack(engine::ValueMap{{"data", std::move(players)}});
}

}  // namespace

FIGURE("a ValueMap from 1 MB of MessagePack, against the JSON library's own tree", 0.7) {
  const engine::Bytes bytes = PackedReply();
  return bench::Ratio([&] { bench::Keep(engine::ReadMessagePack(bytes)); },
                      [&] { bench::Keep(nlohmann::json::from_msgpack(bytes)); });
}
