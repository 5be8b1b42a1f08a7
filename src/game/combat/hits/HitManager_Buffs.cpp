// The buffs that a strike hands to its target, and those that come back.
#include "core/UtilsChance.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/hits/HitManager.h"
#include "game/party/Together.h"

namespace {

// Adds to the parameters of a push, a throw or a pull which way it goes.
void Aim(BuffParameters& parameters, EBufType type, const Character& caster, const Character& target) {
  // Each type keeps its direction at another place in the parameters. A pull goes toward the
  // caster, so it takes the opposite sign.
  const float away = BuffActions::DirectionAway(caster, target);
  if (type == EBufType::Knockback) {
    parameters[2] = away;
  } else if (type == EBufType::Airborne) {
    // Places 2 and 3 hold two bounds, and the drawn value replaces the first; equal bounds need no
    // draw.
    if (parameters[2] != parameters[3]) parameters[2] = caster.engine().random.Range(parameters[2], parameters[3]);
    parameters[5] = away;
  } else if (type == EBufType::Grab) {
    const engine::Vec2 place = HitManager::GetGrabPosition(caster, target, -away);
    parameters[3] = -away;
    parameters[4] = place.x;
    parameters[5] = place.y;
  }
}

bool CanBeThrownBack(EBufType type) {
  using enum EBufType;
  constexpr EBufType kTypes[] = {Stun,      Horror,  Freeze, Electric,  Slow,
                                 Polymorph, Silence, Blind,  Restraint, Fascination};
  return std::ranges::count(kTypes, type) > 0;
}

bool ThrowsBack(const CharacterBuffs& buffs) {
  const auto succeeds = [](const auto* buff) { return buff && Utils::IsSuccessInChance(buff->_chance); };
  // Each has its own draw, the second only if the first fails: chances of 0.2 and 0.3 make 0.44
  // together.
  return succeeds(buffs.GetBuff<Buff_Perk_16_Tower_2_1>()) || succeeds(buffs.GetBuff<Buff_Legend_ReflexCC>());
}

}  // namespace

void HitManager::AddHitBuffs(Character& caster, Character& target, std::span<const HitBuff> buffs) {
  // Both calls get their own copy of the parameters, so the aim of the first does not reach the
  // second. A buff that the target resisted is not thrown back.
  for (const auto& [type, parameters] : buffs)
    if (type != EBufType::None && AddHitBuff(caster, target, type, parameters))
      AddHitBuff_ReflexCC(caster, target, type, parameters);
}

bool HitManager::AddHitBuff(Character& caster, Character& target, EBufType type, BuffParameters parameters) {
  if (!Buff_Creator::CheckCreatable(target.pBuffs(), type, parameters, true)) return false;
  Aim(parameters, type, caster, target);
  Together::AddBuff(target, type, parameters, caster);
  return true;
}

void HitManager::AddHitBuff_ReflexCC(Character& caster, Character& target, EBufType type, BuffParameters parameters) {
  if (target.IsDied_EnterPortal() || !CanBeThrownBack(type) || !ThrowsBack(target.pBuffs())) return;
  parameters[0] = 2;   // the chance: certain
  parameters[1] *= 3;  // the duration
  parameters[6] = 1;   // it was thrown back
  target.ShowText_Type1(ECharacTextType::Repay);
  // Goes through AddHitBuff and not AddHitBuffs, so a returned buff cannot bounce again. The
  // caster may still resist it, and the target is not freed of its own.
  AddHitBuff(target, caster, type, parameters);
}

engine::Vec2 HitManager::GetGrabPosition(const Character& caster, const Character& target, float direction) {
  constexpr float kOverlap = 0.05f;
  const Box puller = caster.pBoxWorld_Body(), pulled = target.pBox_Body();
  // The puller's box is in the world, the pulled one relative to its owner. With a puller from 4
  // to 5 and a pulled box from -0.5 to 0.5, a negative direction gives 5 - 0.05 + 0.5 = 5.45,
  // where the target begins at 4.95 and overlaps by 0.05.
  const float x = direction < 0 ? puller.max_x - kOverlap - pulled.min_x : puller.min_x + kOverlap - pulled.max_x;
  return {x, target.GetPosV2().y};
}
