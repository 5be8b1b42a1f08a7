#pragma once
#include "game/combat/areas/ColliderEntity_Obstacle.h"

class Obstacle;
namespace engine {
class SpriteRenderer;
}

// The body of a heap that bars the way until the player has dug it away.
class ColliderEntity_Obstacle_Shovel final : public ColliderEntity_Obstacle_Damage {
 public:
  // Takes over the map object's visual, which may be none. The map object then puts it into its room.
  void Init(Obstacle* owner, int32_t hp, engine::SceneObject* gbj, sound sfxDamage);
  using ColliderEntity_Obstacle_Damage::Init;
  // Lets the visual fade where it stood.
  void Despawn() override;

  bool Damage(int32_t damage, float accuracy) override;
  using ColliderEntity_Obstacle_Damage::Damage;
  // Digs all of it away.
  void UseShovel() { Dig(_maxHP); }
  // Digs half of it away.
  void UseShovelSkill() { Dig(_maxHP - _maxHP / 2); }

  Obstacle* pOwner() const { return _owner.get(); }

 private:
  void Dig(int32_t damage);
  void FadeOutResource();

  engine::Spawned<Obstacle> _owner;
  engine::Ref<engine::SpriteRenderer> _sprite;
};
