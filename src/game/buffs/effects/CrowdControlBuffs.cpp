#include "game/buffs/effects/CrowdControlBuffs.h"

#include "app/scenes/Scenes.h"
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

// These only have to be there: the states of heroes and monsters ask for them.
using Buff_Horror = BuffOf<EBufType::Horror, Buff_CrowdControl>;
using Buff_Silence = BuffOf<EBufType::Silence, Buff_CrowdControl>;
using Buff_Restraint = BuffOf<EBufType::Restraint, Buff_CrowdControl>;
using Buff_StringTrap = BuffOf<EBufType::StringTrap, Buff_CrowdControl>;

// Holds its owner fast, until its time is over or a hit breaks it.
class Buff_BreakableControl : public Buff_CrowdControl {
 public:
  explicit Buff_BreakableControl(const BuffOrigin& origin) : Buff_CrowdControl(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    if (msg.As<Msg::OnDamaged>()._target == &Owner() && Utils::IsSuccessInChance(_releasePercent)) End();
  }

  const float _releasePercent = Param(2);  // the chance of each hit
};
using Buff_Stun = BuffOf<EBufType::Stun, Buff_BreakableControl>;
using Buff_Freeze = BuffOf<EBufType::Freeze, Buff_BreakableControl>;

// Also turns its owner towards the caster.
class Buff_Fascination final : public BuffOf<EBufType::Fascination, Buff_BreakableControl> {
 public:
  explicit Buff_Fascination(const BuffOrigin& origin) : BuffOf(origin) {
    if (pCaster() && pCaster() != &Owner()) Owner().SetDirection(-DirectionAway(*pCaster(), Owner()));
  }
};

// Sets a number of the status, which nothing else writes, to parameter 2.
template <EBufType type, float CharacterStatus::*field>
class Buff_Affliction final : public BuffOf<type, Buff_CrowdControl> {
 public:
  explicit Buff_Affliction(const BuffOrigin& origin) : BuffOf<type, Buff_CrowdControl>(origin) {
    this->_status.*field = origin.parameters[2];
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    this->_status.*field = 0;
  }
};
using Buff_Electric = Buff_Affliction<EBufType::Electric, &CharacterStatus::_electricDmgRate>;
using Buff_Blind = Buff_Affliction<EBufType::Blind, &CharacterStatus::_blindMissChance>;

// Takes parameter 2 off the rate of its owner's speed.
class Buff_Slow final : public BuffOf<EBufType::Slow, Buff_CrowdControl> {
 public:
  explicit Buff_Slow(const BuffOrigin& origin) : BuffOf(origin) {
    Share(&CharacterStatus::_move_speed_rate, -Param(2));
  }
};

// Pushes its owner back. Parameters: 1 distance, 2 direction.
class Buff_Knockback final : public BuffOf<EBufType::Knockback, InstantBuff> {
 public:
  explicit Buff_Knockback(const BuffOrigin& origin) : BuffOf(origin) { Owner().Knockback(Param(1), Param(2)); }
};

// Throws its owner into the air. Parameters: 1 upward and 2 sideways force, 4 the part of its hit points that the fall
// takes, 5 direction.
class Buff_Airborne final : public BuffOf<EBufType::Airborne, InstantBuff> {
 public:
  explicit Buff_Airborne(const BuffOrigin& origin) : BuffOf(origin) {
    Owner().Airborne({Param(2), Param(1)}, Param(4), Param(5));
  }
};

// Drags its owner to a place. Parameters: 1 seconds, 2 above 1 to gather speed, 3 direction, 4 and 5 the place.
class Buff_Grab final : public BuffOf<EBufType::Grab, InstantBuff> {
 public:
  explicit Buff_Grab(const BuffOrigin& origin) : BuffOf(origin) {
    Owner().Grab(Param(1), Param(2) > 1 ? engine::Ease::InCubic : engine::Ease::Linear, Param(3), {Param(4), Param(5)});
  }
};

// Fades its owner, whom nothing finds or hits meanwhile. Parameters: 0 seconds, 1 opacity.
class Buff_Disappear final : public BuffOf<EBufType::Bf_Disappear> {
 public:
  explicit Buff_Disappear(const BuffOrigin& origin) : BuffOf(origin) {
    SetTime(Param(0));
    Owner().SetAlpha(Param(1));
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    Owner().SetAlpha(1);
  }
};

// Lets the dark knight king put out the light.
class Buff_Darkness final : public BuffOf<EBufType::Darkness> {
 public:
  explicit Buff_Darkness(const BuffOrigin& origin) : BuffOf(origin, Entrance::Silent) {
    SetTime(0);
    auto* king = dynamic_cast<Monster_DarkKnightKing*>(&Owner());
    if (king && !king->IsDied_EnterPortal()) king->DoDarkness();
  }
};

}  // namespace

AT_START {
  Buff_Creator::RegisterEach<Buff_Stun, Buff_Freeze, Buff_Fascination, Buff_Horror, Buff_Electric, Buff_Polymorph,
                             Buff_Slow, Buff_Silence, Buff_Blind, Buff_Restraint, Buff_StringTrap, Buff_Knockback,
                             Buff_Airborne, Buff_Grab, Buff_Disappear, Buff_Darkness>();
}
