#pragma once
#include "game/combat/EntityManager.h"
#include "game/combat/areas/ColliderEntity.h"

// The pool of areas and obstacles, and those in play by their ids.
class ColliderEntityManager final : public EntityManager<ColliderEntityManager> {
 public:
  enum class EType : int32_t {
    None,
    Obstacle,
    Obstacle_Shovel,
    Obstacle_Damage,
    Obstacle_Wall,
    Obstacle_TheOtherSelf,
    Obstacle_Totem,
    Sandstorm,
    HolySpiral,
    PoisonCloud,
    TrapElectric,
    TrapBurn,
    PoisonCloud_2,
    Cannonry,
    BlackHole
  };

  void OnCreated() override;

  // Hands out one of that class:  Spawn<ColliderEntity_Sandstorm>(EEntityType::Monster).Init(...)
  template <std::derived_from<ColliderEntity> C>
  C& Spawn(EEntityType casterType) {
    C& area = EntityManager::Spawn<C>();
    Enlist(area, casterType);
    return area;
  }
  // The same by the number of its kind; an unknown one gives a plain ColliderEntity.
  ColliderEntity& Spawn(EType type, EEntityType casterType);

  void Despawn(const std::string& clientID);
  void Despawn(Entity* entity) override;
  // None for the empty id.
  ColliderEntity* GetColliderEntity(const std::string& uniqueID) const;
  const std::vector<engine::Ref<ColliderEntity>>& pColliderEntities() const { return _colliderEntities; }

 private:
  void Enlist(ColliderEntity& area, EEntityType casterType);

  std::vector<engine::Ref<ColliderEntity>> _colliderEntities;  // in the order of their spawns
};
