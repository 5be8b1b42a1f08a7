// Whether a hostile effect lands.
#include "core/UtilsChance.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/passives/PassiveBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/Character.h"
#include "game/combat/HeroStatus.h"

using Utils::IsSuccessInChance;

namespace {

// Always false: the answer of a check that fails.
bool Refuse(const CharacterBuffs& target, ECharacTextType word, bool showCharText) {
  if (showCharText) target.pOwner()->ShowText_Type1(word);
  return false;
}

// `GetUpAndGo` protects against every effect that has an immunity of its own. An effect without
// one gets past both, because `None` ends the check first.
bool IsImmune(const CharacterBuffs& target, EBufType effect) {
  const EBufType immunity = Buff_Creator::ImmunityAgainst(effect);
  return immunity != EBufType::None && (target.HasBuff(EBufType::GetUpAndGo) || target.HasBuff(immunity));
}

bool ResistsDot(const CharacterBuffs& target, EBufType effect) {
  const auto* limit = target.GetBuff<Buff_Perk_11_Justics_2_1>();
  // With a `_value` of 3 this refuses once two such effects are present, as 2 >= 3 - 1. With a
  // `_value` of 1 it refuses even the first, as 0 >= 0.
  if (limit && static_cast<float>(target.GetDotBuffCount()) >= limit->_value - 1) return true;
  const CharacterStatus& status = target.pOwner()->pStatus();
  // The two resistances are added up for a single roll: 0.2 and 0.1 give one roll at 0.3, not two
  // separate ones.
  if (IsSuccessInChance(status._debuff_resist + status._resistant_dot)) return true;
  // Only bleeding gets this further roll, and only after the general one has failed to resist it.
  const auto* passive = effect == EBufType::Blood ? target.GetBuff<Buff_Ps_Resist_Blood>() : nullptr;
  return passive && IsSuccessInChance(passive->_chance);
}

bool IsResistibleWeakness(EBufType type) {
  return KindOf(type) == EBufKind::Weakness || KindOf(type) == EBufKind::Slowness;
}

}  // namespace

// `IsImmune` reads `None` as "can't be immune", so a new effect needs a case here before any buff
// can block it.
EBufType Buff_Creator::ImmunityAgainst(EBufType effect) {
  switch (effect) {
    using enum EBufType;
    case Blood: return Bf_Immune_Blood;
    case Burn: return Bf_Immune_Burn;
    case Poison: return Bf_Immune_Poison;
    case Stun: return Bf_Immune_Stun;
    case Airborne: return Bf_Immune_Airborne;
    case Knockback: return Bf_Immune_Knockback;
    case Grab: return Bf_Immune_Grab;
    case Horror: return Bf_Immune_Horror;
    case Freeze: return Bf_Immune_Freeze;
    case Electric: return Bf_Immune_Electric;
    case Slow: return Bf_Immune_Slow;
    case StringTrap: return Bf_Immune_StringTrap;
    case Polymorph: return Bf_Immune_Polymorph;
    case Silence: return Bf_Immune_Silence;
    case Blind: return Bf_Immune_Blind;
    case Restraint: return Bf_Immune_Restraint;
    case Fascination: return Bf_Immune_Fascination;
    default: return None;
  }
}

// The first group that fits decides, so a type that would fit two is rolled only once. A chance
// that was not given reads as 0.
bool Buff_Creator::CheckCreatable(const CharacterBuffs& target, EBufType type, const BuffParameters& parameters,
                                  bool showCharText) {
  const float chance = parameters[0];
  if (Buff::IsDot(type)) return IsDotCheck(type, target, chance, showCharText);
  if (Buff::IsCC(type)) return IsCCCheck(type, target, chance, showCharText);
  if (IsResistibleWeakness(type)) return IsDebuffCheck(target, chance, showCharText);
  return true;
}

bool Buff_Creator::IsDotCheck(EBufType type, const CharacterBuffs& target, float chance, bool showCharText) {
  // A missed chance is silent. Text appears only when the effect would have landed and the target
  // then withstood it.
  if (!IsSuccessInChance(chance)) return false;
  if (IsImmune(target, type)) return Refuse(target, ECharacTextType::Immune, showCharText);
  if (ResistsDot(target, type)) return Refuse(target, ECharacTextType::Resist, showCharText);
  return true;
}

bool Buff_Creator::IsCCCheck(EBufType type, const CharacterBuffs& target, float chance, bool showCharText) {
  const Character& fighter = *target.pOwner();
  // Toughness takes its share off the chance itself: 0.5 with a toughness of 0.2 becomes 0.5 - 0.1
  // = 0.4. Hero status is read for players only.
  if (fighter.pEntityType() == EEntityType::Player) chance -= fighter.pHeroStatus()->_cc_resistant_tough * chance;
  if (!IsSuccessInChance(chance)) return false;
  if (IsImmune(target, type)) return Refuse(target, ECharacTextType::Immune, showCharText);
  const CharacterStatus& status = fighter.pStatus();
  // As with damage over time, both resistances go into one roll, made after the chance has
  // succeeded and immunity has been ruled out.
  if (IsSuccessInChance(status._debuff_resist + status._resistant_CC))
    return Refuse(target, ECharacTextType::Resist, showCharText);
  return true;
}

bool Buff_Creator::IsDebuffCheck(const CharacterBuffs& target, float chance, bool showCharText) {
  // Resistance is folded into the one roll: a chance of 0.5 against a resistance of 0.4 leaves 0.5
  // - 0.2 = 0.3. A plain miss can't be told from a resisted effect, so either shows "Resist".
  // Immunities are not asked.
  if (IsSuccessInChance(chance - target.pOwner()->pStatus()._debuff_resist * chance)) return true;
  return Refuse(target, ECharacTextType::Resist, showCharText);
}
