#pragma once
#include "journey/Journey.h"

class Slot;
class UIPanel_NpcMenu;

// What words about a player's evening share.
namespace journey {

// Taps it if it can be reached right now.
bool TapIfThere(Journey& journey, const std::string& name, bool to_press = true);
// Takes one step past a lesson, a line, a reward, a card or a find. False if nothing of the kind waits.
bool TapWhatWaits(Journey& journey);
// In a field a tap anywhere leads the fallen home. False if nobody has fallen there.
bool TapAwayDefeat(Journey& journey);
// The talk that is open; none if the hero talks to nobody.
UIPanel_NpcMenu* OpenTalk();
bool IsOnTheStreet();
// False if there is no finger that shows where to tap.
bool TapAtFinger(Journey& journey);

// The gold that the next level of a skill costs, by the book in a slot. None if there is none, or the hero can't read it yet.
std::optional<int32_t> PriceOfReading(const Slot& slot);

// Something that a player sets out to do.
struct Errand {
  std::string what;
  std::function<bool()> is_done;  // looked at all the time, also in a stage
  std::function<void()> go_on;    // one step in the village or on the map, when nothing else waits for a tap
  int32_t quest_id = 0;           // what talks are about meanwhile
};
// Looks at the screen a few times a second, until the errand is done and the hero is back on the street. In stages
// automatic battle plays.
void RunErrand(Journey& journey, const Errand& errand);
Errand ToTakeQuest(Journey& journey, int32_t key);
Errand ToFinishQuest(Journey& journey, int32_t key);

}  // namespace journey
