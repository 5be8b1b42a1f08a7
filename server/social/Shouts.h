#pragma once
#include "server/Kept.h"

namespace server {

inline constexpr int32_t kMegaphone = 1337;

// The megaphones that a hero has used up. Each pays for one shout to the world.
struct Shouts {
  int32_t paid = 0;
  BOOK("shouts", paid)
};

}  // namespace server
