#pragma once
#include "game/combat/areas/ColliderEntity_Obstacle.h"

// A wall that a hero raises. It stops the other teams, and only they can break it.
class ColliderEntity_Obstacle_Wall final : public ColliderEntity_Obstacle_Damage {
 public:
  // Raises it after a short moment, until which it is in no room.
  void Init(int32_t obstacleUniqueKey, int32_t ownerTeam, int32_t roomID, engine::Vec3 pos, float lifeTime, int32_t hp,
            float direction, prefab resource, prefab destroyEffectKey);
  using ColliderEntity_Obstacle_Damage::Init;
};
