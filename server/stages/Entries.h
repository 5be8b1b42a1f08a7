#pragma once
#include "server/stages/Loot.h"

// How often stages may be entered, and what that costs.
namespace server {

// Takes so many of the day's entries, and tickets for those beyond. False, and nothing is taken, if they do not suffice.
bool PayEntries(HeroRecord& hero, const StageRow& stage, int32_t count);
// Adds to the reply to an entry what is left of both.
void TellEntriesLeft(const HeroRecord& hero, engine::ValueMap& entry);

}  // namespace server
