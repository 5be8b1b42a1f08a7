// What is seen and heard of a buff.
#include "app/assets/ResourceManager.h"
#include "app/sound/GameSoundManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "game/buffs/Buff.h"
#include "game/combat/Character.h"
#include "game/party/Together.h"

using namespace engine;

// The `false` says that world effects don't follow the owner, while local ones do. `at` throws for
// a slot that the row doesn't have.
Buff::EffectSlot Buff::WorldEffect(size_t slot) const {
  return {_tableInfo->_eff_world.at(slot), _tableInfo->_eff_world_pos.at(slot), false};
}

Buff::EffectSlot Buff::LocalEffect(size_t slot) const {
  return {_tableInfo->_eff_local.at(slot), _tableInfo->_eff_local_pos.at(slot), true};
}

std::array<Buff::EffectSlot, 4> Buff::AllEffects() const {
  return {WorldEffect(0), WorldEffect(1), LocalEffect(0), LocalEffect(1)};
}

// ---- Effects that are kept ----

void Buff::ShowAndKeep(const EffectSlot& slot) {
  if (slot.effect == prefab::None || _hasEnded) return;
  // Runs before each addition, so that a buff which shows its effects again and again doesn't pile
  // up dead entries.
  std::erase_if(_effects, [](const auto& kept) { return !kept || !kept->IsActive(); });  // those have burnt out
  if (SceneObject* effect = Owner().ShowEffectNow(slot.effect, slot.bone, slot.follows)) _effects.push_back(effect);
}

void Buff::ShowEffect() {
  for (const EffectSlot& slot : AllEffects()) ShowAndKeep(slot);
}

void Buff::ShowEffect_World(size_t slot) { ShowAndKeep(WorldEffect(slot)); }
void Buff::ShowEffect_Local(size_t slot) { ShowAndKeep(LocalEffect(slot)); }

// Leaves the entries in `_effects`, so that `ReleaseEffects` can still despawn them later. An
// effect with a particle system is stopped rather than switched off as a whole.
void Buff::HideEffect() {
  for (const Spawned<SceneObject>& effect : _effects) {
    if (!effect) continue;
    if (auto* emitter = effect->GetComponent<ParticleSystem>())
      emitter->Stop();
    else
      effect->SetActive(false);
  }
}

void Buff::ReleaseEffects() {
  HideEffect();
  // The exchange empties `_effects` before the first despawn, so the loop walks a list of its own
  // and a second call finds nothing to despawn twice.
  for (const Spawned<SceneObject>& effect : std::exchange(_effects, {}))
    if (effect) ResourceManager::Instance().DespawnGbj(effect.get());
}

// Hands over the other buff's kept effects. Its list is left empty, so releasing it afterwards
// doesn't take away what this buff now shows.
void Buff::BringEffects(Buff& other) {
  std::ranges::copy(std::exchange(other._effects, {}), std::back_inserter(_effects));
}

// ---- Effects that are left to themselves ----

void Buff::ShowOnce(const EffectSlot& slot) {
  if (slot.effect != prefab::None) Owner().ShowEffectWithoutReturn(slot.effect, slot.bone, slot.follows);
}

void Buff::ShowEffectOnce() {
  for (const EffectSlot& slot : AllEffects()) ShowOnce(slot);
}

void Buff::ShowEffectOnce_World(size_t slot) { ShowOnce(WorldEffect(slot)); }
void Buff::ShowEffectOnce_Local(size_t slot) { ShowOnce(LocalEffect(slot)); }

void Buff::ShowEffectOnceWithNet() {
  // Nothing is filtered here, unlike in `ShowOnce`: slots that hold `prefab::None` are passed on
  // as well.
  for (const auto& [effect, bone, follows] : AllEffects()) Together::ShowEffect(Owner(), effect, bone, follows);
}

void Buff::ShowLocalEffectsWithNet(Character& hero) const {
  for (const auto& [effect, bone, follows] : {LocalEffect(0), LocalEffect(1)})
    Together::ShowEffect(hero, effect, bone, follows);
}

// ---- Sounds ----

void Buff::PlaySfx() {
  // A looped sound that still plays is ended first, or two would run at once and only the newer
  // could be stopped. Sounds that aren't looped are not kept in `_sound`, so `StopSound` doesn't
  // reach them.
  StopSound();
  if (_tableInfo->_sound == sound::None) return;
  if (_tableInfo->_sound_loop)
    Start(CoKeepSound({}, this));
  else
    GameSoundManager::Instance().PlaySFXWithTableNoTask(_tableInfo->_sound);
}

// Outlives the buff, so that a sound which begins too late is cut short.
Task<> Buff::CoKeepSound(Unowned, Ref<Buff> buff) {
  const auto playing = GameSoundManager::Instance().PlaySFXWithTable(buff->_tableInfo->_sound, {});
  const Ref<AudioSource> source = co_await playing;
  // The buff may have gone or ended during the wait, so both are asked again here. Only a running
  // buff takes the source, and from then on `StopSound` is what ends it.
  if (buff && !buff->_hasEnded)
    buff->_sound = source;
  else if (source)
    SceneObject::DestroyComponent(*source);
}

void Buff::StopSound() {
  // The field is cleared as the source is taken out, so calling this twice destroys it once.
  if (const Ref<AudioSource> source = std::exchange(_sound, nullptr)) SceneObject::DestroyComponent(*source);
}

void Buff::PlaySfx_Activate() {
  if (_tableInfo->_sound_activate != sound::None)
    GameSoundManager::Instance().PlaySFXWithTableNoTask(_tableInfo->_sound_activate);
}
