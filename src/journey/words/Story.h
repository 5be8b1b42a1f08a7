#pragma once
#include "journey/Journey.h"

class UIPanel_NpcMenu;

// What words about a player's evening share.
namespace journey {

// Taps it if it can be reached right now.
bool TapIfThere(Journey& journey, const std::string& name, bool to_press = true);
// Takes one step past a lesson, a line, a reward, a card or a find. False if nothing of the kind waits.
bool TapWhatWaits(Journey& journey);
// The talk that is open; none if the hero talks to nobody.
UIPanel_NpcMenu* OpenTalk();
bool IsOnTheStreet();

}  // namespace journey
