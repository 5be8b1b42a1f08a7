#pragma once
#include "game/party/NetPlayerClient.h"

// In a party one client, the game master's, decides for all monsters and tells the others.
namespace PartyPlay {

inline bool IsOn() { return NetPlayerClient::pIsNetPlaying(); }
inline bool IsGameMaster() { return IsOn() && NetPlayerClient::Instance().VerifyPartyGameMarster(); }
// True for the game master, and for who plays alone.
inline bool DecidesHere() { return !IsOn() || IsGameMaster(); }
inline NetPlayerClient& Room() { return NetPlayerClient::Instance(); }

}  // namespace PartyPlay
