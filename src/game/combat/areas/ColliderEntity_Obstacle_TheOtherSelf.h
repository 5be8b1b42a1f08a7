#pragma once
#include "game/combat/areas/ColliderEntity_Obstacle.h"

class Hero;
namespace engine {
class SkeletonRenderer;
}

// A hero's double: it looks like the hero, stands still, draws monsters to itself, and breaks at the first hit that it
// does not dodge.
class ColliderEntity_Obstacle_TheOtherSelf final : public ColliderEntity_Obstacle_Damage {
 public:
  // Without a hero it despawns at once.
  void Init(Hero* hero, int32_t obstacleUniqueKey, float lifeTime, float dodChance, prefab createEffectKey,
            prefab destroyEffectKey, sound sfxDamage);
  using ColliderEntity_Obstacle_Damage::Init;
  void Despawn() override;

  bool Damage(int32_t damage, float accuracy) override;
  using ColliderEntity_Obstacle_Damage::Damage;
  // Gives it a body of its own, standing idle; none if the template has no skeleton.
  engine::SkeletonRenderer* LoadAnim(prefab body, bool flipX);

 private:
  float _dodChance = 0;
};
