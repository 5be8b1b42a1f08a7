/*
 * Picks the place that gives way in a full list, by comparing pairs of an account's count and its
 * number.
 */
#include "server/rules/Places.h"

namespace server {

std::optional<size_t> FindWhoMakesWay(const std::vector<Place>& places, int32_t newcomer, int32_t lead) {
  std::map<int32_t, int32_t> counts;  // by account
  for (const Place& place : places) ++counts[place.account];
  std::optional<size_t> found;
  // A newcomer with 1 place and a lead of 2 gives (3, INT32_MIN), which any account with 3 places
  // exceeds. An equal pair is skipped later, so an account's oldest place stays chosen.
  std::pair most(counts[newcomer] + lead, INT32_MIN);  // of equals it is the newest account
  for (size_t i = 0; i < places.size(); ++i) {
    const std::pair taken(counts[places[i].account], places[i].account);
    if (!places[i].can_go || taken <= most) continue;
    most = taken;
    found = i;
  }
  return found;
}

}  // namespace server
