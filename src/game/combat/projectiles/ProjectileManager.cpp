/*
 * Launches projectiles from pooled entities, keeps them in a list, and finds or ends them by id or
 * entity key. Both ways to launch go through Take, which puts the projectile into the list before
 * its Init runs. Ids are text that holds a number; one counter hands out new ones and is raised by
 * those that callers bring along. Despawn(Entity*) takes a projectile out of the list again.
 */
#include "game/combat/projectiles/ProjectileManager.h"

#include "engine/core/Log.h"
#include "engine/value/Numbers.h"

REGISTER_COMPONENT(ProjectileManager);

void ProjectileManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::Projectile);
}

// ---- Launching ----

Projectile& ProjectileManager::Take() { return *_projectiles.emplace_back(&EntityManager::Spawn<Projectile>()); }

Projectile* ProjectileManager::Spawn(Character& caster, const Projectile::ActiveRow& activeInfo,
                                     const Projectile::ProjectileRow& hitInfo, bool isAttackShovelObstacle) {
  Projectile& projectile = Take();
  projectile.Init(caster, activeInfo, hitInfo, isAttackShovelObstacle);
  return &projectile;
}

Projectile* ProjectileManager::Spawn(const std::string& uid, Character& caster, const Projectile::ActiveRow& activeInfo,
                                     const Projectile::ProjectileRow& hitInfo, int32_t room_id, engine::Vec3 pos,
                                     int32_t direction, bool isByMe, bool isAttackShovelObstacle) {
  // An empty id skips both the number test and the test for duplicates, so several projectiles
  // without an id can fly at once.
  if (!uid.empty()) {
    const std::optional<int32_t> number = engine::ParseInt32(uid);
    if (!number) {
      engine::LogWarning("projectile", "an id that is no number was refused");
      return nullptr;
    }
    // Keeps new ids clear of given ones: with the counter at 4, id "9" raises it to 9, and
    // pNewProjectileID then gives 10.
    _newProjectileID = std::max(_newProjectileID, *number);
    if (GetProjectile(uid)) return nullptr;
  }
  Projectile& projectile = Take();
  projectile.Init(uid, caster, activeInfo, hitInfo, room_id, pos, direction, isByMe, isAttackShovelObstacle);
  return &projectile;
}

int32_t ProjectileManager::pNewProjectileID() {
  // Starts again from 1 after the largest int32, because one more step would overflow.
  if (_newProjectileID == std::numeric_limits<int32_t>::max()) _newProjectileID = 0;
  return ++_newProjectileID;
}

void ProjectileManager::Preload(int32_t capacity) {
  constexpr double kSecondsOut = 0.1;
  std::vector<engine::Spawned<Projectile>> taken;
  // Holds them all out together, so that the pool must provide as many different ones. They bypass
  // Take, so GetProjectile cannot find them.
  for (int32_t i = 0; i < capacity; ++i) taken.push_back(&EntityManager::Spawn<Projectile>());
  CallLater("Preload", kSecondsOut, [taken] {
    for (const auto& projectile : taken)
      if (projectile) projectile->Despawn();
  });
}

// ---- Finding and ending ----

Projectile* ProjectileManager::GetProjectile(const std::string& uid) const {
  // Without this, an empty id would match a projectile that was launched without one.
  if (uid.empty()) return nullptr;
  for (const engine::Ref<Projectile>& projectile : _projectiles)
    if (projectile && projectile->pUid() == uid) return projectile.get();
  return nullptr;
}

void ProjectileManager::Despawn(const std::string& projectileUID) {
  if (Projectile* projectile = GetProjectile(projectileUID)) projectile->Despawn();
}

void ProjectileManager::Despawn(int32_t uniqueKey) {
  if (Entity* projectile = FindEntity(uniqueKey)) projectile->Despawn();
}

void ProjectileManager::Despawns(const std::vector<int32_t>& uniqueKeys) {
  for (const int32_t key : uniqueKeys) Despawn(key);
}

void ProjectileManager::Despawn(Entity* entity) {
  if (!entity || entity->pEntityType() != EEntityType::Projectile) return;
  EntityManager::Despawn(entity);
  // Compares addresses only, and also drops references that have become empty.
  std::erase_if(_projectiles, [entity](const auto& projectile) { return !projectile || projectile.get() == entity; });
}
