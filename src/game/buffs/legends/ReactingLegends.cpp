// The legendary options that answer their owner's hits, wounds, casts and potions.
#include "core/AtStart.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/combat/skills/SkillManager.h"
#include "game/monsters/Monster.h"
#include "game/party/Together.h"

using namespace BuffActions;
using namespace ObserverSystem;
using Utils::IsSuccessInChance;

namespace {

// What sets an option off. Nothing does while its owner is dead.
enum class Trigger {
  FirstHit,       // the owner's skill lands the first of its hits
  DefaultHit,     // the owner's default attack lands any hit
  Wound,          // somebody else has hit the owner
  Cast,           // any hero begins a skill: the message does not say who
  DefaultAttack,  // any hero begins a default attack
};

EType EventOf(Trigger trigger) {
  if (trigger == Trigger::Wound) return EType::OnDamaged;
  return trigger == Trigger::FirstHit || trigger == Trigger::DefaultHit ? EType::OnSkillHit : EType::OnPlayerSkill;
}

// Finds whom the option acts on: the struck, the attacker, or after a cast the owner itself. None if the message does not
// set the trigger off.
Character* OtherParty(Trigger trigger, const Msg::Base& msg, Character& owner) {
  if (owner.IsDied_EnterPortal()) return nullptr;
  if (msg._type == EType::OnSkillHit) {
    const auto& hit = msg.As<Msg::OnSkillHit>();
    if (hit._caster != &owner || hit._target == &owner || hit._target->IsDied_EnterPortal()) return nullptr;
    const bool fits = trigger == Trigger::FirstHit ? hit._hitIndex == 0 : SkillInfo::IsDefaultSkill(hit._skillKey);
    return fits ? hit._target : nullptr;
  }
  if (msg._type == EType::OnDamaged) {
    const auto& hit = msg.As<Msg::OnDamaged>();
    return IsHitOn(hit, owner) ? hit._attacker : nullptr;
  }
  const SkillInfo* skill = msg.As<Msg::OnPlayerSkill>()._skillInfo;
  return trigger == Trigger::Cast || (skill && skill->IsDefaultSkill()) ? &owner : nullptr;
}

// An option that acts on one trigger.
template <class Base = Buff_Legend>
class Triggered : public Base {
 protected:
  template <class... More>
  Triggered(const BuffOrigin& origin, Trigger trigger, More... more) : Base(origin, more...), _trigger(trigger) {
    this->Listen(EventOf(trigger));
  }
  virtual void Act(Character& other) = 0;
  void React(const Msg::Base& msg) override {
    if (Character* other = OtherParty(_trigger, msg, this->Owner())) Act(*other);
  }

 private:
  const Trigger _trigger;
};

// ---- Ailments for the other party ----

// Hands an ailment on, which may be resisted. Its own parameters are the ailment's.
class Buff_LegendAilment : public Triggered<> {
 public:
  struct Rule {
    EBufType legend;
    Trigger trigger;
    EBufType ailment;
    bool hasValue = false;     // parameter 2 is handed on, too
    bool isUnreduced = false;  // outside the village the other's crowd-control reduction does not shorten it
  };
  Buff_LegendAilment(const BuffOrigin& origin, const Rule& rule) : Triggered(origin, rule.trigger), _rule(rule) {}

 private:
  void Act(Character& other) override {
    if (other.IsDied_EnterPortal()) return;
    BuffParameters handed{Strength(), Param(1)};
    if (_rule.hasValue) handed[2] = Param(2);
    if (_rule.ailment == EBufType::Knockback) handed[2] = DirectionAway(Owner(), other);
    if (_rule.isUnreduced) handed[6] = 1;
    if (Buff_Creator::CheckCreatable(other.pBuffs(), _rule.ailment, handed))
      Together::AddBuff(other, _rule.ailment, handed, Owner());
  }

  const Rule _rule;
};

// Default attacks make bleed, and come faster by parameter 3.
class Buff_Legend_BloodAndDefaultAnimSpeed final : public Buff_LegendAilment {
 public:
  explicit Buff_Legend_BloodAndDefaultAnimSpeed(const BuffOrigin& origin)
      : Buff_LegendAilment(origin, {origin.type, Trigger::DefaultHit, EBufType::Blood, true}) {
    Share(&HeroStatus::_default_skill_speed, Param(3));
  }
};

// May slow an attacker's walk and skills, whatever it resists. Parameters: 0 chance, 1 by how much, 2 seconds.
class Buff_Legend_MoveSpeedAttSpeedWhenDamaged final : public Triggered<> {
 public:
  explicit Buff_Legend_MoveSpeedAttSpeedWhenDamaged(const BuffOrigin& origin) : Triggered(origin, Trigger::Wound) {}

 private:
  void Act(Character& attacker) override {
    if (attacker.IsDied_EnterPortal() || !IsSuccessInChance(Strength())) return;
    constexpr float kWordless = 1;
    const BuffParameters handed{Strength(), Param(2), Param(1), 0, 0, kWordless};
    Together::AddBuff(attacker, EBufType::Slow, handed, Owner());
    Together::AddBuff(attacker, EBufType::Df_ReduceAttSpeed, handed, Owner());
  }
};

// ---- Strikes ----

// A hit may explode. Parameters: 0 chance, 1 the damage, as a part of the owner's attack.
class Buff_Legend_Explosion final : public Triggered<> {
 public:
  explicit Buff_Legend_Explosion(const BuffOrigin& origin) : Triggered(origin, Trigger::FirstHit) {}

 private:
  void Act(Character& target) override {
    constexpr float kVolume = 0.65f, kReach = 0.2f;
    if (!IsSuccessInChance(Strength())) return;
    Together::ShowEffect(target, prefab::EffectBuff_Legend_Explosion);
    Together::PlaySound(sound::Buff_Legend_Explosion, kVolume);
    StrikeAround(target, kReach, Param(1), prefab::None);
  }
};

// A default attack kills a plain monster, once in the seconds of parameter 0. Each dungeon begins with that wait.
class Buff_Legend_InstantKill final : public Triggered<Buff_LegendWithCoolDown> {
 public:
  explicit Buff_Legend_InstantKill(const BuffOrigin& origin) : Triggered(origin, Trigger::DefaultHit, 0) {
    Listen(EType::OnDungeonStarted);
  }

 private:
  void React(const Msg::Base& msg) override {
    if (msg._type == EType::OnDungeonStarted)
      RestartCoolDown();
    else if (_remainTime <= 0)
      Triggered::React(msg);
  }
  void Act(Character& target) override {
    const auto* monster = dynamic_cast<Monster*>(&target);
    if (!monster || monster->pStatus().MonsterType() != EMonsterType::Normal) return;
    RestartCoolDown();
    target.ShowText_Type1(ECharacTextType::InstanceKill);
    target.Kill(true);
  }
};

// A potion hurts the monsters around who drinks it. Parameters: 0 the damage, as a part of the attack, 1 reach.
class Buff_Legend_DamageWhenAddHpAndMp final : public Buff_Legend {
 public:
  explicit Buff_Legend_DamageWhenAddHpAndMp(const BuffOrigin& origin) : Buff_Legend(origin) {
    Listen(EType::OnAddedHP_ByPotion);
    Listen(EType::OnAddedMP_ByPotion);
  }

 private:
  void React(const Msg::Base& msg) override {
    const Character* drinker = msg._type == EType::OnAddedHP_ByPotion ? msg.As<Msg::OnAddedHP_ByPotion>()._character
                                                                      : msg.As<Msg::OnAddedMP_ByPotion>()._character;
    if (drinker == &Owner() && !drinker->IsDied_EnterPortal())
      StrikeAround(Owner(), Param(1), Strength(), prefab::MonsterExplosion_Yellow);
  }
};

// ---- Help for the owner ----

// May make its owner invincible. Parameters: 0 chance, 1 seconds of rest, 2 seconds that it lasts.
class Buff_LegendInvincibility : public Triggered<Buff_LegendWithCoolDown> {
 protected:
  Buff_LegendInvincibility(const BuffOrigin& origin, Trigger trigger) : Triggered(origin, trigger, 1) {}
  void Protect() { Together::AddBuff(Owner(), EBufType::Bf_Invincibility, {Param(2)}, Owner()); }
};

// Rolls after a wound, and rests even if the roll fails.
class Buff_Legend_InvincibilityWhenDamaged final : public Buff_LegendInvincibility {
 public:
  explicit Buff_Legend_InvincibilityWhenDamaged(const BuffOrigin& origin)
      : Buff_LegendInvincibility(origin, Trigger::Wound) {}

 private:
  void Act(Character&) override {
    if (_remainTime > 0) return;
    RestartCoolDown();
    if (IsSuccessInChance(Strength())) Protect();
  }
};

// Rolls at each cast, and rests only after a success.
class Buff_Legend_InvincibilityPerTime final : public Buff_LegendInvincibility {
 public:
  explicit Buff_Legend_InvincibilityPerTime(const BuffOrigin& origin)
      : Buff_LegendInvincibility(origin, Trigger::Cast) {}

 private:
  void Act(Character&) override {
    if (_remainTime > 0 || !IsSuccessInChance(Strength())) return;
    RestartCoolDown();
    Protect();
  }
};

// Each cast adds resistance to crowd control. Parameters: 0 how much, 1 seconds.
class Buff_Legend_ResistantDebuffWhenSkill final : public Triggered<> {
 public:
  explicit Buff_Legend_ResistantDebuffWhenSkill(const BuffOrigin& origin) : Triggered(origin, Trigger::Cast) {}

 private:
  void Act(Character&) override {
    Together::AddBuff(Owner(), EBufType::Bf_ResistantCC, {Param(1), Strength()}, Owner());
  }
};

// Takes a part of their full length off the cool-downs of the owner's skills.
class Buff_LegendHaste final : public Triggered<> {
 public:
  Buff_LegendHaste(const BuffOrigin& origin, Trigger trigger) : Triggered(origin, trigger) {}

 private:
  void Act(Character&) override {
    if (Owner()._skillmanager) Owner()._skillmanager->ReduceCoolTimeWithoutDefault(Strength());
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  using enum Trigger;
  const Buff_LegendAilment::Rule ailments[] = {
      {Legend_Burn, FirstHit, Burn, true},
      {Legend_Stun, FirstHit, Stun},
      {Legend_Freeze, FirstHit, Freeze},
      {Legend_Knockback, FirstHit, Knockback},
      {Legend_Electric, FirstHit, Electric, true},
      {Legend_Restraint, FirstHit, Restraint},
      {Legend_Polymorph, FirstHit, Polymorph, true},
      {Legend_Horror, FirstHit, Horror},
      {Legend_Blind, FirstHit, Blind, true},
      {Legend_BurnWhenDamaged, Wound, Blood, true},  // despite its name
      {Legend_PoisonWhenDamaged, Wound, Poison, true},
      {Legend_BlindWhenDamaged, Wound, Blind, true},
      {Legend_FreezeWhenDamaged, Wound, Freeze, false, true},
      {Legend_FascinationWhenDamaged, Wound, Fascination, false, true},
      {Legend_KnockbackWhenDamage, Wound, Knockback},
  };
  for (const auto& rule : ailments) Buff_Creator::Register<Buff_LegendAilment>(rule.legend, rule);
  Buff_Creator::Register<Buff_Legend_BloodAndDefaultAnimSpeed>(Legend_BloodAndDefaultAnimSpeed);
  Buff_Creator::Register<Buff_Legend_MoveSpeedAttSpeedWhenDamaged>(Legend_MoveSpeedAttSpeedWhenDamaged);

  Buff_Creator::Register<Buff_Legend_Explosion>(Legend_Explosion);
  Buff_Creator::Register<Buff_Legend_InstantKill>(Legend_InstantKill);
  Buff_Creator::Register<Buff_Legend_DamageWhenAddHpAndMp>(Legend_DamageWhenAddHpAndMp);

  Buff_Creator::Register<Buff_Legend_InvincibilityWhenDamaged>(Legend_InvincibilityWhenDamaged);
  Buff_Creator::Register<Buff_Legend_InvincibilityPerTime>(Legend_InvincibilityPerTime);
  Buff_Creator::Register<Buff_Legend_ResistantDebuffWhenSkill>(Legend_ResistantDebuffWhenSkill);
  Buff_Creator::Register<Buff_LegendHaste>(Legend_SkillCoolTimeWhenDamaged, Wound);
  Buff_Creator::Register<Buff_LegendHaste>(Legend_SkillCoolTimeWhenEnemyKill, DefaultAttack);  // it needs no kill
}
