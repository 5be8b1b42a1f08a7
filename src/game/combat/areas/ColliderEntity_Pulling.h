#pragma once
#include "game/combat/areas/ColliderEntity.h"

class Buff;

// An area that pulls the enemies of its caster to its middle for a while, and then bursts. It gives each a buff, which
// does the moving; whoever gets out is not caught again.
class ColliderEntity_Pulling : public ColliderEntity {
 public:
  void Despawn() override;
  // Strikes those under it, at its burst.
  virtual void DoDamage() {}

 protected:
  struct Pull {
    EBufType buff{};
    float seconds = 0;
    float range = 0;
    float force = 0;             // units a second
    float slow = 0;              // the share of their own speed that the pulled lose
    bool withoutCaster = false;  // as the room is told
    prefab effect{}, explosion{};
    sound explosion_sound{};
  };
  // Opens it. One that does not `pull` is another client's, and is only seen.
  void Open(const Character& caster, int32_t roomID, engine::Vec3 pos, const Pull& pull, bool pulls);

  int32_t _team = 0;

 private:
  struct Caught {
    engine::Spawned<Character> character;
    std::shared_ptr<Buff> buff;  // none once it is free again
  };
  engine::Task<> CoUpdate(bool pulls);
  void PullCharacters();
  void Catch(Character& character);
  static void Release(Caught& caught);
  void ReleaseAll();

  Pull _pull;
  std::string _casterClientID;
  int32_t _casterRoomID = 0;
  std::vector<Caught> _buffs;
};

// A boss's black hole, which does no damage.
class ColliderEntity_BlackHole final : public ColliderEntity_Pulling {
 public:
  void Init(const Character& caster, int32_t roomID, engine::Vec3 pos);
  using ColliderEntity::Init;
};

// A hero's spiral. Only the local player's pulls, and strikes at its burst.
class ColliderEntity_HolySpiral final : public ColliderEntity_Pulling {
 public:
  void Init(const Character& caster, int32_t roomID, engine::Vec3 pos, float lifeTime, float range, int32_t damage,
            float force, prefab effectKey, prefab effectExplosionKey, sound sfxExplosionKey);
  using ColliderEntity::Init;
  void DoDamage() override;

 private:
  int32_t _damage = 0;
};
