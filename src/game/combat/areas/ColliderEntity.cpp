/*
 * Gives areas and obstacles their common life, looks and ways to act on a room. Init wipes what
 * the last use left, JoinRoom finds the room, and LoadResource hangs a visual under the object and
 * takes the boxes from it. The searches for characters rest on that room and come back empty
 * without one. Harm and buffs go out through Together, so that subclasses need not ask whether a
 * party is on.
 */
#include "game/combat/areas/ColliderEntity.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "engine/graphics/Renderer.h"
#include "engine/tween/Moves.h"
#include "enums/Resource.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Character.h"
#include "game/combat/Effects.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

using engine::Ref;
using engine::SceneObject;

// ---- Life ----

void ColliderEntity::Init(EEntityType casterType) {
  _casterType = casterType;
  _uid.clear();
  _room = nullptr;
  ClearBoxes();
  SetSortingLayerAndOrder(SpriteOrderLayer::ParticleInGame, SpriteOrderLayer::ParticleOrder());
}

void ColliderEntity::Despawn() {
  // A second call does nothing, so a timer and a strike may both end the same area.
  if (!_isSpawned) return;
  DespawnResource();
  Entity::Despawn();
}

void ColliderEntity::JoinRoom(int32_t roomID) {
  // The id is stored first, because FindRoom is given no argument to go by. It may find no room,
  // and then `_room` stays null.
  _roomID = roomID;
  _room = FindRoom();
  AddToMap();
}

void ColliderEntity::StandOnFloor(int32_t roomID, float x) {
  JoinRoom(roomID);
  // Without a room it stands at height 0.
  SetPos(x, _room ? _room->GetPos_Bottom() : 0);
}

// ---- Looks ----

void ColliderEntity::LoadResource(prefab resource) {
  // With None, a visual that was handed over before stays, and is still sorted and measured below.
  if (resource != prefab::None) _gbjResource = ResourceManager::Instance().SpawnNow(resource, &object());
  if (_gbjResource) Rekindle(*_gbjResource);
  ResetSetSortingLayerAndOrder();
  RefreshBoxes(1, 1);
}

void ColliderEntity::DespawnResource() {
  // Ends a running shake before the visual goes back, since its last step holds a plain pointer to
  // a part of it.
  _tween_shake.Complete();
  ResourceManager::Instance().DespawnGbj(std::exchange(_gbjResource, nullptr).get());
}

void ColliderEntity::StopParticles() {
  if (_gbjResource) StopEffect(*_gbjResource);
}

void ColliderEntity::ResetSetSortingLayerAndOrder() {
  if (_gbjResource) SortRenderers(*_gbjResource);
}

void ColliderEntity::EnableRenderer(bool enable) {
  // Touches just those renderers whose state differs.
  object().Visit<engine::Renderer>(true, [enable](engine::Renderer& renderer) {
    if (renderer.IsEnabled() != enable) renderer.SetEnabled(enable);
    return true;
  });
}

// Callers must expect null. The effect is spawned without a parent, unlike the visual of
// LoadResource, so it does not hang on an area that despawns right after.
SceneObject* ColliderEntity::ShowEffect(prefab effectKey, engine::Vec3 addPos) {
  if (effectKey == prefab::None || GameOption::Instance()._quality == GameOption::GraphicQuality::Fastest)
    return nullptr;
  SceneObject* effect = ResourceManager::Instance().SpawnNow(effectKey);
  if (!effect) return nullptr;
  effect->SetPosition(object().Position() + addPos);
  PlayEffect(*effect);
  return effect;
}

void ColliderEntity::Shake(SceneObject* part) {
  if (!part) return;
  const engine::Vec3 found_at = part->LocalPosition();
  _tween_shake.Complete();
  _tween_shake =
      ShakePosition(*part, {0.02f, 0, 0}, 0.3f).OnEnd([part, found_at] { part->SetLocalPosition(found_at); });
}

void ColliderEntity::PlaySound(sound key) {
  if (key != sound::None) GameSoundManager::Instance().PlaySFXWithTableNoTask(key);
}

// ---- Acting on the room ----

std::vector<Ref<Character>> ColliderEntity::CharactersInRoom() const {
  if (!_room) return {};
  return {_room->pCharacters().rbegin(), _room->pCharacters().rend()};
}

// Walks the list of the room itself, which is possible because the test changes nothing; the
// result is a copy that the caller may act on.
std::vector<Ref<Character>> ColliderEntity::PlayersTouching(const Box& box) const {
  std::vector<Ref<Character>> players;
  if (!_room) return players;
  for (auto at = _room->pCharacters().rbegin(); at != _room->pCharacters().rend(); ++at) {
    const EEntityType kind = (*at)->pEntityType();
    if ((kind == EEntityType::Player || kind == EEntityType::NetPlayer) && box.Overlaps((*at)->pBoxWorld_Body()))
      players.push_back(*at);
  }
  return players;
}

void ColliderEntity::Hurt(Character& target, int32_t damage, ECharacTextType text) {
  const float seconds = Together::IsOn() ? Character::kDamageTextSeconds : Character::kTextSeconds;
  // The jolt comes just when Together::Hurt returns true.
  if (Together::Hurt(target, damage, {.type = text, .seconds = seconds, .shakes_in_room = true})) target.Shake();
}

// The target is passed twice, as the one who gets the buff and as its caster.
void ColliderEntity::Afflict(Character& target, EBufType type, const BuffParameters& parameters) {
  if (target.IsDied_EnterPortal()) return;  // it would wait, frozen, for the revival
  Together::AddBuff(target, type, parameters, target);
}
