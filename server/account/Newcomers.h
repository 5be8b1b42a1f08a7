#pragma once
#include "server/World.h"

namespace server {

// Registers new accounts in a world: so many an hour from one address, and never more than some with which nobody has
// played yet, nor been there in the last days. So nobody can fill the world with them.
class Newcomers {
 public:
  // 0 an hour: as many as come.
  explicit Newcomers(int32_t most_an_hour) : _most_an_hour(most_an_hour) {}

  // For a user who has none. None when there is no room for another. The oldest with which nobody has played make way.
  Account* Register(World& world, const std::string& user, const std::string& address);

 private:
  bool HasRoomFor(const std::string& address);
  void ListUnplayed(const World& world);
  void ForgetUnplayed(World& world);

  const int32_t _most_an_hour;
  int32_t _hour = 0;                     // since 1970
  std::map<std::string, int32_t> _came;  // in that hour, by address
  std::deque<int32_t> _unplayed;         // accounts that had nothing to lose when they were last looked at
  bool _is_listed = false;               // what the world held already
};

}  // namespace server
