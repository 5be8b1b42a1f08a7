#pragma once
#include "game/combat/EntityManager.h"

class Character;
class Hero;
class Pet;

// The pets of a scene. The mode that makes it calls its ticks.
class PetManager final : public EntityManager<PetManager> {
 public:
  // None for a key below 1, or one that is no pet.
  Pet* Spawn(Hero* owner, int32_t tableKey, bool isInstancePet = false);
  void Despawn(Entity* entity) override;
  // The owner's first pet, or none.
  Pet* Get(const Character* owner) const;
  Pet* pPlayersPet() const { return _playersPet.get(); }
  const std::vector<engine::Ref<Pet>>& pPets() const { return _pets; }

  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();

  void OnCreated() override;

 private:
  void TickAll(void (Pet::*tick)());

  std::vector<engine::Ref<Pet>> _pets;  // the oldest first
  engine::Ref<Pet> _playersPet;
};
