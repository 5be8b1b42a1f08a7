#pragma once
#include "game/party/RoomMember.h"

// Puts the client into a party of two that is playing, with that hero as its game master.
inline void BecomeGameMaster(int32_t hero_id) {
  NetPlayerClient& party = NetPlayerClient::Instance();
  party._joined_room = true;
  party._channelType = EChannelType::Party;
  party._game_state = ENetGameState::NETGAMESTATE_PLAYING;
  party._partyGameMasterId = hero_id;
  party._members.assign(2, std::make_shared<NetPlayerClient::Member>());
}
