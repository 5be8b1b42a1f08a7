#pragma once
#include "server/World.h"

namespace server {

// When a hero was last played, in seconds since 1970. Inhabitants always were a little while ago.
int32_t LastSeen(const World& world, const HeroRecord& hero);
// Notes that he is being played, or was until now.
void NoteSeen(World& world, const HeroRecord& hero);
// Makes friends of them, which answers what either has asked.
void Befriend(World& world, const HeroRecord& one, const HeroRecord& other);
std::set<int32_t> FriendsOf(const World& world, const HeroRecord& hero);
// Whether the hero's request to that one still waits for an answer.
bool HasAskedFriend(const World& world, const HeroRecord& hero, int32_t other_id);

}  // namespace server
