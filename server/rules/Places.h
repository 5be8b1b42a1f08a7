#pragma once
#include "server/World.h"

// Lists that others fill: the letters in somebody's box, the requests that wait for an answer.
namespace server {

struct Place {
  int32_t account;     // of whoever takes it up
  bool can_go = true;  // false for what its owner must not lose
};

// Finds what makes way in a full list for one more of `newcomer`, an account: the oldest place that can go of whoever
// has most, if that is at least `lead` more than the newcomer has. So many heroes of one stranger push out nobody but
// each other, and who takes up a single place keeps it. None: the newcomer finds no room.
std::optional<size_t> FindWhoMakesWay(const std::vector<Place>& places, int32_t newcomer, int32_t lead = 2);

}  // namespace server
