/*
 * Carries the nested objects of the mine records between maps and memory: each travels as JSON
 * under one key and is rebuilt here from the parsed map.
 */
#include "records/Mine.h"

#include "data/records/RecordReader.h"
#include "engine/value/Json.h"

void DBGame_tb_player_mine_chest::Clone(const DBGame_tb_player_mine_chest& rhs) { *this = rhs; }

void DBGame_tb_player_mine_stage::ReadRest(const engine::ValueMap& dic) {
  if (Holds(dic, "stage")) stage = std::make_shared<MineStage>(ReadJsonOf(dic, "stage").Map());
}

void DBGame_tb_player_mine_stage::WriteRest(engine::ValueMap& dic) const {
  // A null stage leaves the key out, and ReadRest in turn leaves the pointer alone when the key is
  // missing.
  if (stage) dic["stage"] = engine::WriteJson(stage->ToMap());
}

void DBGame_tb_player_mine_stage_action::ReadRest(const engine::ValueMap& dic) {
  if (!Holds(dic, "player_action")) return;
  player_action = std::make_shared<MineObject>(ReadJsonOf(dic, "player_action").Map());
}

void DBGame_tb_player_mine_stage_action::WriteRest(engine::ValueMap& dic) const {
  if (player_action) dic["player_action"] = engine::WriteJson(player_action->ToMap());
}
