#pragma once
#include "game/combat/areas/ColliderEntity.h"

// What a boss drops on the floor. Its one blast strikes players of any team, and may leave an ailment.
class ColliderEntity_Trap : public ColliderEntity {
 public:
  void DoDamage(Character& target);

 protected:
  void Lay(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax, prefab resource);
  void Blast(const Box& box, EBufType ailment, const BuffParameters& parameters);

 private:
  int32_t _damageMin = 0, _damageMax = 0;
};

// Lies in wait, and explodes half a second after a player has touched it.
class ColliderEntity_TrapElectric final : public ColliderEntity_Trap {
 public:
  void Init(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax);
  using ColliderEntity::Init;
  // Sets it off; only the first call counts.
  void Explode();

 private:
  engine::Task<> CoCheckCollision();
  engine::Task<> CoExplode();

  bool _isExploded = false;
};

// Bursts into flame a moment after it was dropped.
class ColliderEntity_TrapFire final : public ColliderEntity_Trap {
 public:
  void Init(std::string uid, int32_t roomID, float x, int32_t damageMin, int32_t damageMax);
  using ColliderEntity::Init;

 private:
  engine::Task<> CoExplode();
};
