#pragma once
#include "game/combat/EntityManager.h"
#include "game/combat/projectiles/Projectile.h"

// The pool of projectiles, and those in flight by their ids.
class ProjectileManager final : public EntityManager<ProjectileManager> {
 public:
  void OnCreated() override;

  // Launches one from the caster, under a new id.
  Projectile* Spawn(Character& caster, const Projectile::ActiveRow& activeInfo,
                    const Projectile::ProjectileRow& hitInfo, bool isAttackShovelObstacle);
  // Launches one under a given id, a whole number or empty. None for any other text, and for an id that is in flight.
  Projectile* Spawn(const std::string& uid, Character& caster, const Projectile::ActiveRow& activeInfo,
                    const Projectile::ProjectileRow& hitInfo, int32_t room_id, engine::Vec3 pos, int32_t direction,
                    bool isByMe, bool isAttackShovelObstacle);
  // Fills the pool with so many.
  void Preload(int32_t capacity);

  void Despawn(const std::string& projectileUID);
  void Despawn(int32_t uniqueKey);
  void Despawns(const std::vector<int32_t>& uniqueKeys);
  void Despawn(Entity* entity) override;

  Projectile* GetProjectile(const std::string& uid) const;
  const std::vector<engine::Ref<Projectile>>& pProjectiles() const { return _projectiles; }
  // Gives the next id, from 1.
  int32_t pNewProjectileID();
  void pNewProjectileID(int32_t last) { _newProjectileID = last; }

 private:
  Projectile& Take();

  std::vector<engine::Ref<Projectile>> _projectiles;  // in the order of their launches
  int32_t _newProjectileID = 0;
};
