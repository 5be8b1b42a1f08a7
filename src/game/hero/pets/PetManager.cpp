/*
 * Keeps a list of the pets that were spawned successfully, with a shortcut to the local player's,
 * and passes the mode's ticks on to them. Spawn and Despawn keep list and shortcut in step.
 */
#include "game/hero/pets/PetManager.h"

#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"

REGISTER_COMPONENT(PetManager);

void PetManager::OnCreated() {
  pEntityType(EEntityType::Pet);
  EntityManager::OnCreated();
}

Pet* PetManager::Spawn(Hero* owner, int32_t tableKey, bool isInstancePet) {
  if (!owner || tableKey < 1) return nullptr;
  Pet& pet = EntityManager::Spawn<Pet>();
  pet.Init(owner, tableKey, isInstancePet);
  // An unknown key makes the pet despawn inside Init, so it must not be listed. A body that fails
  // to load shows only later.
  if (!pet.pIsSpawned()) return nullptr;
  _pets.emplace_back(&pet);
  if (owner == Player::Instance()) _playersPet = &pet;
  return &pet;
}

void PetManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  if (_playersPet.get() == entity) _playersPet = nullptr;
  std::erase_if(_pets, [entity](const engine::Ref<Pet>& pet) { return !pet || pet.get() == entity; });
}

Pet* PetManager::Get(const Character* owner) const {
  for (const engine::Ref<Pet>& pet : _pets)
    if (pet && pet->pOwner() == owner) return pet.get();
  return nullptr;
}

void PetManager::Tick() { TickAll(&Pet::Tick); }
void PetManager::Tick_Slow() { TickAll(&Pet::Tick_Slow); }
void PetManager::Tick_VerySlow() { TickAll(&Pet::Tick_VerySlow); }

void PetManager::TickAll(void (Pet::*tick)()) {
  // An index, with the size read each time, stays valid if a tick changes the list, where an
  // iterator might not. A pet whose owner is gone is skipped, since the states use the owner
  // untested.
  for (size_t i = 0; i < _pets.size(); ++i)
    if (Pet* pet = _pets[i].get(); pet && pet->pOwner()) (pet->*tick)();
}
