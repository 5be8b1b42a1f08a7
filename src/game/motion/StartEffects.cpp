/*
 * Loads the effects of a skill one after the other, first the one that stays, then the one that
 * goes along, and places each when it arrives. Since loading takes time, `_despawns` tells a
 * running CoShow that its effects are no longer wanted.
 */
#include "game/motion/StartEffects.h"

#include "app/assets/ResourceManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "core/effects/EffectSkill.h"
#include "engine/value/TextFormat.h"
#include "game/combat/Character.h"
#include "game/combat/Effects.h"

using namespace engine;

static void PlaceStartEffect(SceneObject& effect, Character& caster, bool goes_along) {
  if (goes_along) effect.SetParent(&caster.object());
  effect.SetPosition(caster.GetPosV2());
  if (auto* mirror = effect.GetComponent<EffectSkill>())
    caster.GetDirection() < 0 ? mirror->FlipX() : mirror->ResetFlip();
  PlayEffect(effect);
}

Job<> StartEffects::Show(Character& caster, const Table_Skill_Active::Values& skill, int32_t capacity) {
  Clear();
  // Keeps a mere reference to the row, which must outlive the loading.
  return Start(CoShow(&caster, std::cref(skill), capacity, false));
}

void StartEffects::PlayStartEffectAndSound(Character& caster, const Table_Skill_Active::Values& skill,
                                           int32_t capacity) {
  Clear();
  Start(CoShow(&caster, std::cref(skill), capacity, true));
}

void StartEffects::Despawn() {
  // Clear leaves this count alone, so effects still loading from an earlier cast do appear.
  ++_despawns;
  for (const Spawned<SceneObject>& effect : std::exchange(_effects, {}))
    if (effect) ResourceManager::Instance().DespawnGbj(effect.get());
}

Task<> StartEffects::CoShow(Spawned<Character> caster, SkillRow row, int32_t capacity, bool with_sounds) {
  const Table_Skill_Active::Values& skill = row;
  const uint32_t despawns = _despawns;
  for (int goes_along = 0; goes_along < 2; ++goes_along) {
    const prefab id = goes_along ? skill._eff_local : skill._eff_world;
    if (id == prefab{}) continue;
    const Ref<SceneObject> effect = co_await ResourceManager::Instance().SpawnAddressable(id, {}, capacity);
    // Compares with the count from the start: if it was 4 and a Despawn made it 5 during the wait,
    // the new effect goes straight back, and no sounds follow.
    if (!caster || despawns != _despawns) co_return ResourceManager::Instance().DespawnGbj(effect);
    if (!effect) {
      EditorDebug::LogError(Format("Table_Skill_Active _ani_eff not found(Table_Skill_Active key = {0})", skill._key));
      continue;
    }
    PlaceStartEffect(*effect, *caster, goes_along);
    _effects.emplace_back(effect);
  }
  // Comes after the loading, so the delays count from then. `_snd_delay` must be as long as
  // `_snd`.
  for (size_t i = 0; with_sounds && i < skill._snd.size(); ++i) {
    if (skill._snd[i] != sound{})
      GameSoundManager::Instance().PlaySFXWithTableNoTask(skill._snd[i], {.delay = skill._snd_delay[i]});
  }
}
