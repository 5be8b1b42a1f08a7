/*
 * Moves a dungeon between its reply form and the objects a stage works with. The clear condition
 * becomes a record while the reply is read. Monsters, map objects, rewards and bosses stay in the
 * record as JSON texts, and are parsed when their method is called. GetTestData builds a dungeon
 * in this same form, with lists written as JSON, so the same methods read it.
 */
#include "records/Stage.h"

#include "data/records/RecordReader.h"
#include "engine/value/Json.h"

void DBGame_DungeonClear_Condition::ReadRest(const engine::ValueMap& dic) {
  scout = TextOf(dic, "scout").find("true") != std::string::npos;
}

void DBGame_DungeonClear_Condition::WriteRest(engine::ValueMap& dic) const { dic["scout"] = scout ? "true" : "false"; }

void DBGame_tb_player_dungeon::ReadRest(const engine::ValueMap& dic) {
  // Without the key, the present condition stays.
  if (!Holds(dic, "clear_condition")) return;
  // The parsed value lives until the end of this statement, long enough for the record to be made
  // from its map.
  clear_condition = std::make_shared<DBGame_DungeonClear_Condition>(ReadJsonOf(dic, "clear_condition").Map());
}

void DBGame_tb_player_dungeon::WriteRest(engine::ValueMap& dic) const {
  if (clear_condition) dic["clear_condition"] = engine::WriteJson(clear_condition->ToMap());
}

// RecordReader reads from a map by key, so the parsed list is put under a key of its own. The map
// must be filled before the reader is made, because the reader takes its first entry at once. A
// text that is no JSON list gives no records.
template <class Record>
static std::vector<std::shared_ptr<Record>> ReadJsonList(const std::string& text) {
  engine::ValueMap reply;
  reply["list"] = engine::ReadJson(text).value_or(engine::Value());
  std::vector<std::shared_ptr<Record>> records;
  RecordReader reader(reply);
  reader("list", records);
  return records;
}

// Parses the text anew at each call, so changes to the returned records do not reach the dungeon.
std::vector<std::shared_ptr<DBGame_tb_dungeon_monster>> DBGame_tb_player_dungeon::Monsters() const {
  return ReadJsonList<DBGame_tb_dungeon_monster>(monsters);
}
std::vector<std::shared_ptr<DBGame_tb_dungeon_mapobject>> DBGame_tb_player_dungeon::MapObjects() const {
  return ReadJsonList<DBGame_tb_dungeon_mapobject>(mapobjects);
}
std::vector<std::shared_ptr<DBGame_tb_dungeon_reward>> DBGame_tb_player_dungeon::Rewards() const {
  return ReadJsonList<DBGame_tb_dungeon_reward>(rewards);
}
std::vector<std::shared_ptr<DBGame_tb_dungeon_monster>> DBGame_tb_player_dungeon::Boss() const {
  return ReadJsonList<DBGame_tb_dungeon_monster>(boss);
}

std::shared_ptr<DBGame_tb_player_dungeon> DBGame_tb_player_dungeon::GetTestData() {
  using engine::ValueList, engine::ValueMap;
  const auto one_of = [](int32_t item_id) { return ValueList{ValueMap{{"id", item_id}, {"count", 1}}}; };

  ValueList monsters;
  for (int32_t i = 0; i < 23; ++i) {
    // The 23 monsters run through the ids 1001 to 1019 and then 1001 to 1004 again, with levels 1
    // and 2 in turn.
    monsters.push_back(ValueMap{{"id", 1001 + i % 19},
                                {"lv", 1 + i % 2},
                                {"is_normal", 1},
                                {"is_elite", 0},
                                {"is_boss", 0},
                                {"items", one_of(1201)}});
  }
  ValueList mapobjects;
  for (int32_t i = 0; i < 10; ++i) {
    static constexpr int32_t kItems[] = {1201, 1101, 1001, 0};
    // The 0 stands for no item: the objects at i = 3 and i = 7 get an empty list.
    const int32_t item_id = kItems[i % 4];
    mapobjects.push_back(ValueMap{{"id", 1001 + i}, {"items", item_id ? one_of(item_id) : ValueList()}});
  }

  auto dungeon = std::make_shared<DBGame_tb_player_dungeon>();
  dungeon->map_id = dungeon->player_id = dungeon->dungeon_id = dungeon->region_id = 1;
  dungeon->dungeon_level = dungeon->random_seed = 1;
  dungeon->cell_count = 70;
  dungeon->extra_level = 3;
  dungeon->monsters = engine::WriteJson(monsters);
  dungeon->mapobjects = engine::WriteJson(mapobjects);
  dungeon->rewards = engine::WriteJson(ValueList{ValueMap{{"id", 11}, {"grade", 1}}});
  // An empty list, so Boss() returns no records.
  dungeon->boss = engine::WriteJson(ValueList());
  dungeon->timelimit = 86400;
  dungeon->clear_condition = std::make_shared<DBGame_DungeonClear_Condition>();
  dungeon->clear_condition->explorer_rate = 100;
  return dungeon;
}
