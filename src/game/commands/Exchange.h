#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_player;
struct DBGame_tb_raid_store;

namespace WebClientController {

// The exchange of the raid or of the league. Whatever its server's code, the goods in a reply replace the hero's list.
struct Exchange {
  Records<DBGame_tb_raid_store> DBGame_tb_player::*goods;

  void Load(const char* path, Callback<bool> callback) const;
  void Buy(const char* path, int32_t id, Callback<bool> callback) const;
  // Takes the price from the account if the refresh was not free.
  void Refresh(const char* path, Callback<bool> callback) const;
};

}  // namespace WebClientController
