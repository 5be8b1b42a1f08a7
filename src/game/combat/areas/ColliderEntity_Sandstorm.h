#pragma once
#include "game/combat/areas/ColliderEntity.h"
#include "tables/Skill.h"

// A boss's sandstorm, which rests and drifts by turns. It blinds, slows and wears down the local player who stays in it.
class ColliderEntity_Sandstorm final : public ColliderEntity {
 public:
  // `lifeTime` counts real seconds. Without the skill's rows it despawns.
  void Init(std::string uid, int32_t skillKey, int32_t roomID, float x, float lifeTime);
  using ColliderEntity::Init;
  void OnSpawn() override;
  // Drifts to `targetX`, and rests there.
  void Move(int32_t direction, float speed, float targetX);
  // Dies down, and is gone a second later.
  void Despawn() override;

 private:
  engine::Task<> CoIdle();
  engine::Task<> CoMove();
  engine::Task<> CoCollision();
  engine::Task<> CoCheckDespawn(float lifeTime);
  void ChooseDrift();
  void WearDown(Character& player);
  void EnableSound(bool enable);

  const Table_Skill_HitRange::Values* _hitInfo = nullptr;
  int32_t _direction = 1;
  float _speed = 0;
  float _targetX = 0;
  bool _isFading = false;
};
