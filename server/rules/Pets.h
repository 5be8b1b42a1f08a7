#pragma once
#include "server/World.h"

namespace server {

// Until when each of a hero's pets stays.
struct Pets {
  std::map<int32_t, int32_t> until;  // by pet
  BOOK("pets", until)
};

// Lets a pet stay for so many hours more.
void KeepPet(World& world, const HeroRecord& hero, int32_t pet_id, int32_t hours);

}  // namespace server
