#pragma once
#include "game/combat/areas/ColliderEntity.h"

// A hero's cloud, which stays where it was cast. The local player's hurts each enemy in it once a second.
class ColliderEntity_PoisonCloud final : public ColliderEntity {
 public:
  void Init(const Character& caster, int32_t roomID, engine::Vec3 pos, float lifeTime, int32_t dmgPerSecond_Min,
            int32_t dmgPerSecond_Max, prefab effectKey);
  using ColliderEntity::Init;
  void Despawn() override;

 private:
  // One who stands in the cloud.
  struct Poison {
    engine::Spawned<Character> _target;
    float _remainTime = 1;  // seconds to the next damage
    int32_t _remainDmgCount = 0;

    void Tick(float seconds, int32_t damageMin, int32_t damageMax);
  };
  engine::Task<> CoUpdate(float lifeTime, bool poisons);
  void FitIntoRoom();
  void PoisonThoseInside(const Box& box, float remainTime);

  int32_t _casterTeam = 0;
  int32_t _dmgPerSecond_Min = 0, _dmgPerSecond_Max = 0;
  std::vector<Poison> _poisonInfos;  // in the order in which they came in
};

// A boss's cloud, which drifts across the room and poisons every player that it touches.
class ColliderEntity_PoisonCloud_2 final : public ColliderEntity {
 public:
  void Init(std::string uid, int32_t roomID, int32_t direction, float poisonPercent);
  using ColliderEntity::Init;
  void DoDamage();

 private:
  engine::Task<> CoUpdate();

  int32_t _direction = 1;
  float _poisonPercent = 0;
  float _remainTimeDamage = 0;
};
