/*
 * Copies quest and reward into a new record, whose other fields keep their defaults.
 */
#include "records/Quest.h"

std::shared_ptr<DBGame_tb_player_quest> DBGame_tb_player_quest::Backup() const {
  auto copy = std::make_shared<DBGame_tb_player_quest>();
  copy->quest = quest;
  copy->reward = reward;
  return copy;
}
