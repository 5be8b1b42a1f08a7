/*
 * Empties the shop's item lists together, and carries a roulette's waiting time between the whole
 * number in a reply and the float in the record.
 */
#include "records/Shop.h"

#include "data/records/RecordReader.h"
#include "engine/value/Numbers.h"

void StoreItems::Clear() {
  for (auto* list : {&mapobject_items, &consumable_items, &foods, &basic_skillbook, &normal_skillbook}) list->clear();
}

void DBGame_tb_player_roulette::ReadRest(const engine::ValueMap& dic) {
  if (const engine::Value* seconds = dic.Find("remain_nexttime")) {
    remain_nexttime = static_cast<float>(AsInt32(*seconds));
  }
}

void DBGame_tb_player_roulette::WriteRest(engine::ValueMap& dic) const {
  // A fraction is not kept, since the reply holds whole numbers.
  dic["remain_nexttime"] = engine::ToInt32(remain_nexttime);
}
