/*
 * Turns a blow into what is seen and heard. ReplayBlow puts the words for critical, block and
 * withstand first and then goes through ShowBlow, so both ways share one order: number, effect,
 * jolt, sounds, message. ShowBlow takes its effect from ShowHitEffect, which may give none.
 */
#include "game/combat/hits/Blow.h"

#include "core/Messages.h"
#include "core/effects/UnscaledTimeParticle_InStiffen.h"
#include "data/lookups/Buffs.h"
#include "game/combat/Character.h"
#include "game/combat/hits/HitManager.h"
#include "game/party/Together.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static void ShowAbsorbed(Character& caster, int32_t hp) {
  caster.ShowText(ECharacTextType::Hp, std::to_string(hp));
  if (const auto* row = FindBuff(EBufType::AbsorbHp)) Together::PlayHere(row->_sound, 0.5f);
}

void ShowBlow(Character* caster, Character& target, const Blow& blow) {
  target.ShowText(blow.text, std::to_string(blow.damage), blow.text_seconds, blow.text_direction);
  engine::SceneObject* effect = ShowHitEffect(target, blow.effect, blow.bone);
  // Only the height is replaced; x and z stay where the bone put them.
  if (effect && blow.effect_y) effect->SetPosition({effect->Position().x, *blow.effect_y, effect->Position().z});
  target.Shake();
  if (caster && blow.absorbed > 0) ShowAbsorbed(*caster, blow.absorbed);
  // Nothing here mutes the other two, so a blow with a skill sound must come with voice and thud
  // left empty.
  Together::PlayHere(blow.of_skill);
  Together::PlayHere(blow.voice, blow.voice_volume);
  Together::PlayHere(blow.thud, blow.thud_volume);
  Handler::Broadcast(Msg::OnDamaged(caster, &target, blow.damage));
}

void ReplayBlow(Character* caster, Character& target, const Blow& blow) {
  if (caster && blow.critical == ECriType::Critical) caster->ShowText(ECharacTextType::Cri);
  if (caster && blow.critical == ECriType::LukCritical) caster->ShowText(ECharacTextType::LukCri);
  if (blow.is_blocked) target.ShowText(ECharacTextType::Block);
  if (blow.is_withstood) target.ShowText(ECharacTextType::Withstand);
  ShowBlow(caster, target, blow);
  if (target.pEntityType() == EEntityType::Player) Handler::Broadcast(Msg::OnPlayerDamaged());
}

engine::SceneObject* ShowHitEffect(Character& target, prefab effect, ECharBoneType bone) {
  constexpr float kDrawnFor = 0.5f;  // the height of a hero
  engine::SceneObject* shown = target.ShowEffectNow(effect, bone, false);
  if (!shown) return nullptr;
  // Height 0.5 gives scale 1, height 0.2 gives 0.4 and is raised to 0.5, and height 1 gives 2 and
  // is cut to 1.6.
  const float scale = std::clamp(target.pBox_Def().Height() / kDrawnFor, 0.5f, 1.6f);
  shown->SetLocalScale({scale, scale, 1});
  // An effect that already has the component must not get a second one.
  if (!shown->GetComponent<UnscaledTimeParticle_InStiffen>()) shown->AddComponent<UnscaledTimeParticle_InStiffen>();
  return shown;
}

ECriType ToldCritical(int32_t kind) {
  if (kind == 1) return ECriType::Critical;
  return kind == 2 ? ECriType::LukCritical : ECriType::Normal;
}

// Draws from effect_random, so that a cry takes no number from the generator that rolls damage.
GameSound DrawCry(bool is_critical) {
  const bool first = engine::Engine::Current().effect_random.Below(2) == 0;
  if (is_critical) return first ? GameSound::voice_deffendACri : GameSound::voice_deffendBCri;
  return first ? GameSound::voice_deffendA : GameSound::voice_deffendB;
}
