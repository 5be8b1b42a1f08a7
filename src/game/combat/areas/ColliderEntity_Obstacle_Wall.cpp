/*
 * Sets up a wall that lets its own team through and cannot be broken by it.
 */
#include "game/combat/areas/ColliderEntity_Obstacle_Wall.h"

#include "enums/Resource.h"

void ColliderEntity_Obstacle_Wall::Init(int32_t obstacleUniqueKey, int32_t ownerTeam, int32_t roomID, engine::Vec3 pos,
                                        float lifeTime, int32_t hp, float direction, prefab resource,
                                        prefab destroyEffectKey) {
  constexpr double kSecondsToRise = 0.3;
  // The arguments are captured by copy, since Init has long returned when this runs. Until then no
  // part of the setup has been done.
  CallLater("Rise", kSecondsToRise, [=, this] {
    Init(obstacleUniqueKey, roomID, pos, lifeTime, hp, direction, resource, destroyEffectKey, sound::Buff_Wall_Damage,
         sound::Buff_Wall_Destroy);
    SetPassableTeams({ownerTeam});
    SetUndestroyableTeams({ownerTeam});
    SetImpassableEntityTypes({EEntityType::ColliderEntity});
  });
}
