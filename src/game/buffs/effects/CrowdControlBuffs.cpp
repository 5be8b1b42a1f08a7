#include "game/buffs/effects/CrowdControlBuffs.h"

#include "core/AtStart.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/monsters/bosses/hazards/Monster_DarkKnightKing.h"

using namespace BuffActions;
using namespace ObserverSystem;

namespace {

// How a kind of crowd control arrives.
struct ControlRule {
  EBufType type;
  ECharacTextType word;
  std::vector<EBufType> replaces;
  bool mayBeWordless = false;
};

const ControlRule& RuleOfControl(EBufType type) {
  using enum EBufType;
  using Word = ECharacTextType;
  static const ControlRule kRules[] = {
      {Stun, Word::Stun, {Stun, Horror, Freeze, Slow, Polymorph, Fascination}},
      {Freeze, Word::Freeze, {Freeze, Stun, Horror, Slow, Polymorph, Fascination}},
      {Fascination, Word::None, {Fascination, Stun, Horror, Freeze, Slow, Polymorph}},
      {Horror, Word::Horror, {Horror, Stun, Freeze, Polymorph, Fascination}, true},
      {Electric, Word::Electric, {Electric}},
      {Polymorph, Word::None, {Polymorph, Stun, Horror, Freeze, Slow, Silence, Blind, Fascination}},
      {Slow, Word::Slow, {Slow}, true},
      {Silence, Word::Silence, {Silence}, true},
      {Blind, Word::Blind, {Blind}, true},
      {Restraint, Word::None, {}},
      {StringTrap, Word::None, {}},
  };
  return *std::ranges::find(kRules, type, &ControlRule::type);
}

}  // namespace

Buff_CrowdControl::Buff_CrowdControl(const BuffOrigin& origin) : Buff(origin) {
  _isShowBuffIcon = true;
  const bool isUnreduced = Param(6) == 1 && Type() != EBufType::StringTrap && !IsInVillage();
  const float seconds = isUnreduced ? Param(1) : Param(1) * (1 - _status._reduce_CC);
  if (seconds != 0 || Param(1) == 0) SetTime(seconds);  // reduced to nothing is not for ever

  const ControlRule& rule = RuleOfControl(Type());
  for (const EBufType replaced : rule.replaces) _owner.Remove_WithType(replaced);
  const bool isWordless = rule.word == ECharacTextType::None || (rule.mayBeWordless && Param(5) == 1);
  if (!isWordless) Owner().ShowText(rule.word);
}

void Buff_CrowdControl::OnAdd() {
  if (TakesControl(Type())) Owner().ControlCC();
}

Buff_Polymorph::Buff_Polymorph(const BuffOrigin& origin) : BuffOf(origin) { Owner().ChangePolymorph(true, true); }

void Buff_Polymorph::OnDestroy() {
  Buff::OnDestroy();
  Owner().ChangePolymorph(false, true);
}

namespace {

// Holds its owner fast; each hit may break it, with the chance of parameter 2.
class Buff_BreakableControl : public Buff_CrowdControl {
 public:
  explicit Buff_BreakableControl(const BuffOrigin& origin) : Buff_CrowdControl(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    if (msg.As<Msg::OnDamaged>()._target == &Owner() && Utils::IsSuccessInChance(Param(2))) End();
  }
};

// Also turns its owner towards the caster.
class Buff_Fascination final : public Buff_BreakableControl {
 public:
  explicit Buff_Fascination(const BuffOrigin& origin) : Buff_BreakableControl(origin) {
    if (pCaster() && pCaster() != &Owner()) Owner().SetDirection(-DirectionAway(*pCaster(), Owner()));
  }
};

// Sets a number that only this kind of buff writes: the extra damage of a shock, the miss chance of the blind.
class Buff_Affliction final : public Buff_CrowdControl {
 public:
  Buff_Affliction(const BuffOrigin& origin, float CharacterStatus::*field) : Buff_CrowdControl(origin), _field(field) {
    _status.*_field = Param(2);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    _status.*_field = 0;
  }

 private:
  float CharacterStatus::*const _field;
};

class Buff_Slow final : public Buff_CrowdControl {
 public:
  explicit Buff_Slow(const BuffOrigin& origin) : Buff_CrowdControl(origin) {
    Share(&CharacterStatus::_move_speed_rate, -Param(2));
  }
};

// Sets its owner in motion, and is gone at once.
class Buff_Push final : public Buff {
 public:
  Buff_Push(const BuffOrigin& origin, void (*push)(Character&, const BuffParameters&)) : Buff(origin) {
    push(Owner(), origin.parameters);
  }
  void OnAdd() override { End(); }
};

// 1 distance, 2 direction.
void PushBack(Character& owner, const BuffParameters& p) { owner.Knockback(p[1], p[2]); }

// 1 upward and 2 sideways force, 4 the part of its hit points that the fall takes, 5 direction.
void PushUp(Character& owner, const BuffParameters& p) { owner.Airborne({p[2], p[1]}, p[4], p[5]); }

// 1 seconds, 2 above 1 to gather speed, 3 direction, 4 and 5 where to.
void PullIn(Character& owner, const BuffParameters& p) {
  owner.Grab(p[1], p[2] > 1 ? engine::Ease::InCubic : engine::Ease::Linear, p[3], {p[4], p[5]});
}

// Fades its owner, whom nothing finds or hits meanwhile. Parameters: 0 seconds, 1 opacity.
class Buff_Disappear final : public Buff {
 public:
  explicit Buff_Disappear(const BuffOrigin& origin) : Buff(origin) {
    SetTime(Param(0));
    Owner().SetAlpha(Param(1));
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    Owner().SetAlpha(1);
  }
};

// Lets the dark knight king put out the light.
class Buff_Darkness final : public Buff {
 public:
  explicit Buff_Darkness(const BuffOrigin& origin) : Buff(origin, Entrance::Silent) {
    SetTime(0);
    auto* king = dynamic_cast<Monster_DarkKnightKing*>(&Owner());
    if (king && !king->IsDied_EnterPortal()) king->DoDarkness();
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  for (const EBufType type : {Horror, Silence, Restraint, StringTrap}) Buff_Creator::Register<Buff_CrowdControl>(type);
  Buff_Creator::Register<Buff_BreakableControl>(Stun);
  Buff_Creator::Register<Buff_BreakableControl>(Freeze);
  Buff_Creator::Register<Buff_Fascination>(Fascination);
  Buff_Creator::Register<Buff_Affliction>(Electric, &CharacterStatus::_electricDmgRate);
  Buff_Creator::Register<Buff_Affliction>(Blind, &CharacterStatus::_blindMissChance);
  Buff_Creator::Register<Buff_Polymorph>(Polymorph);
  Buff_Creator::Register<Buff_Slow>(Slow);
  Buff_Creator::Register<Buff_Push>(Knockback, &PushBack);
  Buff_Creator::Register<Buff_Push>(Airborne, &PushUp);
  Buff_Creator::Register<Buff_Push>(Grab, &PullIn);
  Buff_Creator::Register<Buff_Disappear>(Bf_Disappear);
  Buff_Creator::Register<Buff_Darkness>(Darkness);
}
