#pragma once
#include "game/combat/Character.h"
#include "tables/Skill.h"

namespace engine {
class ParticleSystem;
}

// What a skill shoots or throws. It flies level until its range, a wall, an obstacle or a target ends it; the hit
// manager strikes what its box "Att" touches.
class Projectile final : public Entity {
 public:
  using ActiveRow = Table_Skill_Active::Values;
  using ProjectileRow = Table_Skill_HitProjectile::Values;

  // Launches it from the caster's bone "shot", the way the caster faces.
  void Init(Character& caster, const ActiveRow& activeInfo, const ProjectileRow& hitInfo, bool isAttackShovelObstacle);
  // Launches it from anywhere. One that is not `isByPlayer` belongs to another client, and stays until that ends it.
  void Init(std::string uid, Character& caster, const ActiveRow& activeInfo, const ProjectileRow& hitInfo,
            int32_t room_id, engine::Vec3 pos, int32_t direction, bool isByPlayer, bool isAttackShovelObstacle);
  using Entity::Init;
  void Despawn() override;
  void DespawnResource();

  const std::string& pUid() const { return _uid; }
  // None once the caster's spawn has ended.
  Character* pCaster() const { return _caster.get(); }
  const ActiveRow* pActiveInfo() const { return _activeInfo; }
  const ProjectileRow* pHitProjectileInfo() const { return _hitProjectileInfo; }
  int32_t pDirection() const { return _direction; }

  void SetMapRoom(int32_t roomID) override;
  // Boxes are mirrored while it flies to the left.
  Box GetBox(BoxName key) const override;
  Box GetBoxWorld(BoxName key) const override { return GetBox(key).Shifted(GetPosV2()); }
  Box pBox_Explosion() const { return GetBox("Explosion"); }
  Box pBoxWorld_Explosion() const { return GetBoxWorld("Explosion"); }

  bool TestCollisionObstacle(const MapRoom* room) const;
  static bool TestCollisionMap(float x, int32_t direction, const MapRoom* room, const Box& body);

 private:
  engine::Task<> CoUpdate();
  void PrepareResource();
  float Advance() const;
  // Flies one frame further; false when that ends the flight.
  bool Step(const MapRoom* room, const Box& body);
  void StretchAttackBox(float advance);
  void WithdrawHit();
  engine::Task<> CoShrink();
  void Vanish();

  std::string _uid;  // its number in messages of the room
  engine::Spawned<engine::SceneObject> _gbjResource;
  engine::Ref<engine::ParticleSystem> _particle;
  engine::Vec3 _particleScale;
  engine::Spawned<Character> _caster;
  int32_t _casterTeam = 0;
  const ActiveRow* _activeInfo = nullptr;
  const ProjectileRow* _hitProjectileInfo = nullptr;
  int32_t _direction = 1;
  bool _isByPlayer = false;
  float _range = 0;
  float _targetX = 0;
};
