#pragma once
#include "game/hero/Hero.h"

// The avatar of another member of a room.
class NetPlayer : public Hero {
 public:
  // The keys of the skills on its buttons; 0 for an empty one.
  const std::vector<int32_t>& pSkills() const { return _skills; }

 protected:
  std::vector<int32_t> _skills;
};
