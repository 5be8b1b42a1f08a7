/*
 * Bars the way by kind or team, and in the second class also takes strikes until its hit points or
 * its time run out. OnSpawn clears the rules of the last use, Init places the obstacle, and the
 * setters then narrow who may pass or destroy it. A strike goes through ApplyOrSendDamage, which
 * applies it here or tells the room; the Damage with an effect key is what lowers the hit points.
 * Despawn shows the end, whether it came by strike or by time.
 */
#include "game/combat/areas/ColliderEntity_Obstacle.h"

#include "app/camera/SpriteOrderLayer.h"
#include "app/scenes/Scenes.h"
#include "enums/Resource.h"
#include "game/combat/Text_Effect.h"
#include "game/party/Together.h"

using engine::Vec3;

namespace {
constexpr Vec3 kWhereStrikesShow{0, 0.15f, 0}, kWhereTextsRise{0, 0.3f, 0};
}

// ---- Barring the way ----

void ColliderEntity_Obstacle::OnSpawn() {
  ColliderEntity::OnSpawn();
  _impassableEntityTypes.clear();
  // Unset, not empty: an empty list would bar every team.
  _PassableTeams.reset();
}

void ColliderEntity_Obstacle::Init(int32_t roomID, Vec3 pos, prefab resource) {
  // The counter is shared by all obstacles, so a later one gets a higher order than those before
  // it.
  SetSortingLayerAndOrder(SpriteOrderLayer::Obstacle, ++_last_sorting_order);
  if (roomID != kNoRoom) JoinRoom(roomID);
  object().SetPosition(pos);
  if (resource == prefab::None) return;
  LoadResource(resource);
  EnableRenderer(true);
}

void ColliderEntity_Obstacle::SetImpassableEntityTypes(std::vector<EEntityType> types) {
  if (!types.empty()) _impassableEntityTypes = std::move(types);
}

// A list of teams overrules the kinds: with {1}, team 1 passes even if its kind is barred, and
// team 2 does not even if its kind is free.
bool ColliderEntity_Obstacle::CanPass(EEntityType entityType, int32_t team) const {
  return _PassableTeams ? std::ranges::count(*_PassableTeams, team) > 0 : CanPass(entityType);
}

// A kind of None passes, and so does everyone while no kinds have been set.
bool ColliderEntity_Obstacle::CanPass(EEntityType entityType) const {
  return entityType == EEntityType::None || std::ranges::count(_impassableEntityTypes, entityType) == 0;
}

// ---- Being destroyed ----

void ColliderEntity_Obstacle_Damage::OnSpawn() {
  ColliderEntity_Obstacle::OnSpawn();
  _destructibleEntityTypes.clear();
  _undestroyableTeams.clear();
  // Without this, a despawn before Init would show and sound the end of the last use.
  _destroyEffectKey = prefab::None;
  _sfxDamage = _sfxDestroy = sound::None;
}

void ColliderEntity_Obstacle_Damage::Init(int32_t obstacleUniqueKey, int32_t roomID, Vec3 pos, float lifeTime,
                                          int32_t hp, float direction, prefab resource, prefab destroyEffectKey,
                                          sound sfxDamage, sound sfxDestroy) {
  // Comes first, because `_shakeObj` below takes the visual that it loads.
  ColliderEntity_Obstacle::Init(roomID, pos, resource);
  _obstacleUniqueKey = obstacleUniqueKey;
  _maxHP = _hp = hp;
  _destroyEffectKey = destroyEffectKey;
  _sfxDamage = sfxDamage;
  _sfxDestroy = sfxDestroy;
  _direction = direction;
  _showDamageText = true;
  _isAggro = false;
  _shakeObj = pGbjResource();
  if (lifeTime == kForever) return;
  // The end of its time sounds like a strike, and Despawn adds the effect and the sound of
  // destruction.
  CallLater("LifeTime", lifeTime, [this] {
    PlaySound(_sfxDamage);
    Despawn();
  });
}

void ColliderEntity_Obstacle_Damage::Despawn() {
  if (!_isSpawned) return;
  // Shown while the obstacle still stands in its place. The check above keeps a second call from
  // repeating it.
  ShowEffect(_destroyEffectKey);
  PlaySound(_sfxDestroy);
  ColliderEntity_Obstacle::Despawn();
}

void ColliderEntity_Obstacle_Damage::SetDestructibleEntityTypes(std::vector<EEntityType> types) {
  if (!types.empty()) _destructibleEntityTypes = std::move(types);
}

// The team is asked first: with {2} undestroyable and no kinds set, team 1 can destroy it as any
// kind, team 2 as none.
bool ColliderEntity_Obstacle_Damage::CanDestroy(EEntityType entityType, int32_t team) const {
  return std::ranges::count(_undestroyableTeams, team) == 0 &&
         (_destructibleEntityTypes.empty() || std::ranges::count(_destructibleEntityTypes, entityType) > 0);
}

// This class does not dodge, so the accuracy plays no part and the answer is true.
bool ColliderEntity_Obstacle_Damage::Damage(int32_t damage, float /*accuracy*/) {
  ApplyOrSendDamage(damage, prefab::MonsterExplosion_Yellow, false);
  return true;
}

void ColliderEntity_Obstacle_Damage::ApplyOrSendDamage(int32_t damage, prefab effectKey, bool isShakeInRoom) {
  // In a party fight just the message goes out, and the hit points here stay as they are.
  if (!Together::IsFighting()) return Damage(damage, effectKey, false);
  Together::Tell(&RoomSender::Add_RP_Damage_ColliderEntity, _obstacleUniqueKey, _roomID, damage, isShakeInRoom,
                 effectKey);
}

void ColliderEntity_Obstacle_Damage::Damage(int32_t damage, prefab effectKey, bool /*isShake*/) {
  ShowEffect(effectKey, kWhereStrikesShow);
  Shake(_shakeObj.get());
  PlaySound(_sfxDamage);
  if (_showDamageText) ShowDamageText(damage);
  // Comes last, since Despawn gives back the visual that the shake and the number need. From 30,
  // two strikes of 20 leave 10, then -10, which ends it.
  _hp -= damage;
  if (_hp < 1) Despawn();
}

void ColliderEntity_Obstacle_Damage::ShowDamageText(int32_t damage) {
  Text_Effect* text = Text_Effect::Spawn(prefab::Effect_InGameMonsterDamage);
  if (!text) return;
  text->text(std::to_string(damage));
  text->Pop(1.2f, 1, 0.4125f, engine::Ease::InBack);
  // Pinning measures the words at the scale of the Pop, so both must be set by now.
  text->SetTarget(this, kWhereTextsRise);
}

void ColliderEntity_Obstacle_Damage::ShowDodgeText() {
  Text_Effect* text = Text_Effect::Spawn(prefab::Effect_InGame_Dodge);
  if (!text) return;
  // Not the generator that rolls damage, so showing a text does not use up one of its numbers. The
  // scatter keeps several dodges from rising at one spot.
  engine::Random& random = engine().effect_random;
  text->_offset = {static_cast<float>(random.Range(-30, 30)), static_cast<float>(random.Range(10, 30))};
  text->Pop(2, 1, 0.25f, engine::Ease::InBack);
  text->SetTarget(this, kWhereTextsRise);
}
