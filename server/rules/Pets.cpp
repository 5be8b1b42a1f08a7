/*
 * Lengthens a pet's stay from its present end, or from now if that has passed.
 */
#include "server/rules/Pets.h"

void server::KeepPet(World& world, const HeroRecord& hero, int32_t pet_id, int32_t hours) {
  int32_t& until = world.Book<Pets>(hero).until[pet_id];
  until = std::max(until, world.clock.Now()) + hours * kHour;
}
