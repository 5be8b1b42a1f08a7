#pragma once
#include "records/Item.h"
#include "server/Kept.h"

namespace server {

// What the heroes of an account have left at the inn.
struct Warehouse {
  std::vector<DBGame_tb_player_inn_warehouse> stacks;
  BOOK("warehouse", stacks)
};

}  // namespace server
