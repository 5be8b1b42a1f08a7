/*
 * Gives a map object's visual a body with hit points that blocks everybody and takes damage from
 * players alone. Blows and both shovel calls meet in Dig, which hands the damage to the base
 * class. On despawn the visual is let go first, then the base class ends the body.
 */
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"

#include "app/assets/ResourceManager.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/tween/Moves.h"
#include "enums/Resource.h"
#include "game/map/objects/Obstacle.h"

void ColliderEntity_Obstacle_Shovel::Init(Obstacle* owner, int32_t hp, engine::SceneObject* gbj, sound sfxDamage) {
  Init(0, kNoRoom, {}, kForever, hp, 1, prefab::None, prefab::None, sfxDamage, sound::None);
  SetImpassableEntityTypes({EEntityType::Player, EEntityType::NetPlayer, EEntityType::Monster, EEntityType::Projectile,
                            EEntityType::ColliderEntity});
  SetDestructibleEntityTypes({EEntityType::Player});
  _showDamageText = false;
  _owner = owner;
  _sprite = gbj ? gbj->GetComponentInChildren<engine::SpriteRenderer>(true) : nullptr;
  if (_sprite) {
    _sprite->color = {};
    _shakeObj = &_sprite->object();
  }
  if (!gbj) return;
  _gbjResource = gbj;
  gbj->SetParent(&object());
  gbj->SetLocalPosition({});
  RefreshBoxes(1, 1);
}

bool ColliderEntity_Obstacle_Shovel::Damage(int32_t damage, float /*accuracy*/) {
  Dig(damage);
  return true;
}

// The skill's share is rounded up: of 5 hit points it passes 5 - 2 = 3, so two uses always add up
// to the whole.
void ColliderEntity_Obstacle_Shovel::Dig(int32_t damage) { ApplyOrSendDamage(damage, prefab::EffectSkill_102, true); }

void ColliderEntity_Obstacle_Shovel::Despawn() {
  if (_gbjResource && _sprite) FadeOutResource();
  ColliderEntity_Obstacle_Damage::Despawn();
}

// The visual goes back to its pool at once, but is not free there until it has faded.
void ColliderEntity_Obstacle_Shovel::FadeOutResource() {
  engine::SceneObject& visual = *_gbjResource;
  DespawnResource();
  visual.SetActive(true);
  visual.SetPosition(object().Position());
  _sprite->color = {};
  // The lambda holds the visual and not this entity, whose own despawn goes on while the fade
  // still runs.
  FadeTo(*_sprite, 0, 1).OnEnd([&visual] { visual.SetActive(false); });
}
