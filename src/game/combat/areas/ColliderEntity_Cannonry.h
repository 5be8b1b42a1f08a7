#pragma once
#include "game/combat/areas/ColliderEntity.h"

// A cannon blast, which comes down once on the enemies of its caster.
class ColliderEntity_Cannonry final : public ColliderEntity {
 public:
  // Its damage is `attRate` of the caster's attack. It slows nobody.
  void Init(const Character& caster, int32_t roomID, float delay, float x, float attRate, float slowTime,
            float slowRate);
  using ColliderEntity::Init;
  void DoDamage();

 private:
  engine::Task<> CoUpdate(float delay);

  int32_t _team = 0;
  int32_t _attMin = 0, _attMax = 0;
};
