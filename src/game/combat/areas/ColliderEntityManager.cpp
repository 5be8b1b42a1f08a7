/*
 * Hands out areas by class or by number, and keeps a list of those in play to find them by id.
 * Both ways of spawning end in the template, which takes one from the pool and has Enlist prepare
 * and list it. The Init of its own class, with place and strength, is still up to the caller.
 */
#include "game/combat/areas/ColliderEntityManager.h"

#include "game/combat/areas/ColliderEntity_Cannonry.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"
#include "game/combat/areas/ColliderEntity_Obstacle_TheOtherSelf.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Wall.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Pulling.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/combat/areas/ColliderEntity_Trap.h"

REGISTER_COMPONENT(ColliderEntityManager);

void ColliderEntityManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::ColliderEntity);
}

// For callers that hold just a number. The reference is to the base class, so the caller must cast
// it to reach the Init of its kind. None and unknown numbers fall to the default.
ColliderEntity& ColliderEntityManager::Spawn(EType type, EEntityType casterType) {
  switch (type) {
    case EType::Obstacle: return Spawn<ColliderEntity_Obstacle>(casterType);
    case EType::Obstacle_Shovel: return Spawn<ColliderEntity_Obstacle_Shovel>(casterType);
    case EType::Obstacle_Damage: return Spawn<ColliderEntity_Obstacle_Damage>(casterType);
    case EType::Obstacle_Wall: return Spawn<ColliderEntity_Obstacle_Wall>(casterType);
    case EType::Obstacle_TheOtherSelf: return Spawn<ColliderEntity_Obstacle_TheOtherSelf>(casterType);
    case EType::Obstacle_Totem: return Spawn<ColliderEntity_Obstacle_Totem>(casterType);
    case EType::Sandstorm: return Spawn<ColliderEntity_Sandstorm>(casterType);
    case EType::HolySpiral: return Spawn<ColliderEntity_HolySpiral>(casterType);
    case EType::PoisonCloud: return Spawn<ColliderEntity_PoisonCloud>(casterType);
    case EType::TrapElectric: return Spawn<ColliderEntity_TrapElectric>(casterType);
    case EType::TrapBurn: return Spawn<ColliderEntity_TrapFire>(casterType);
    case EType::PoisonCloud_2: return Spawn<ColliderEntity_PoisonCloud_2>(casterType);
    case EType::Cannonry: return Spawn<ColliderEntity_Cannonry>(casterType);
    case EType::BlackHole: return Spawn<ColliderEntity_BlackHole>(casterType);
    default: return Spawn<ColliderEntity>(casterType);
  }
}

void ColliderEntityManager::Enlist(ColliderEntity& area, EEntityType casterType) {
  // Init empties the id, so a pooled area cannot be found by the id of its last use. Until a new
  // one is set, GetColliderEntity passes it over.
  area.Init(casterType);
  _colliderEntities.push_back(&area);
}

ColliderEntity* ColliderEntityManager::GetColliderEntity(const std::string& uniqueID) const {
  // Areas without an id hold an empty one, so the search would otherwise return the first of
  // those.
  if (uniqueID.empty()) return nullptr;
  // Goes in the order of spawning: of two with the same id the older one is found. References
  // whose area is gone are skipped.
  for (const engine::Ref<ColliderEntity>& area : _colliderEntities)
    if (area && area->pUID() == uniqueID) return area.get();
  return nullptr;
}

void ColliderEntityManager::Despawn(const std::string& clientID) {
  // An unknown id does nothing. The search is over before the area despawns, so the list may
  // change meanwhile.
  if (ColliderEntity* area = GetColliderEntity(clientID)) area->Despawn();
}

void ColliderEntityManager::Despawn(Entity* entity) {
  // Also sweeps out references whose area is gone.
  std::erase_if(_colliderEntities, [entity](const auto& area) { return !area || area.get() == entity; });
  EntityManager::Despawn(entity);
}
