#pragma once
#include "game/party/avatars/NetPlayer.h"

// The rival in a duel between two players.
class NetPlayer_FriendlyPVP final : public NetPlayer {
 public:
  int32_t _life = 2;  // how often it may still get up again
};
