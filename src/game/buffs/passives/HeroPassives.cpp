// What the passive skills in a hero's quick slots do.
#include "core/AtStart.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/passives/PassiveBuffs.h"
#include "game/combat/skills/SkillInfo.h"

using namespace BuffActions;
using namespace ObserverSystem;

namespace {

// Raises a primary stat by how many monsters are within the range of parameter 0. Its first local effect greets it, the
// second is an aura while it acts.
class Buff_RoomWatcher final : public LastingBuff {
 public:
  // The bonus that so many monsters give; none while it does not act.
  using Rule = std::optional<float> (*)(const BuffParameters&, int32_t monsters);

  Buff_RoomWatcher(const BuffOrigin& origin, StatField rate, Rule rule)
      : LastingBuff(origin), _rate(rate), _rule(rule) {
    Update();
    ShowEffectOnce_Local(0);
  }

 private:
  void Update() override {
    const std::optional<int32_t> monsters = CountMonstersNear(Owner(), Param(0));
    if (!monsters) return;
    const std::optional<float> bonus = _rule(Parameters(), *monsters);
    if (bonus && !_isActing) ShowEffect_Local(1);
    if (!bonus && _isActing) ReleaseEffects();
    _isActing = bonus.has_value();
    Share(_rate, bonus.value_or(0));
    _isShowBuffIcon = bonus > 0;
  }

  const StatField _rate;
  const Rule _rule;
  bool _isActing = false;
};

// Parameter 1 for each monster, up to parameter 2.
std::optional<float> BrutalBonus(const BuffParameters& p, int32_t monsters) {
  if (monsters == 0) return std::nullopt;
  return std::min(p[1] * static_cast<float>(monsters), p[2]);
}

// Parameter 1 while there is none.
std::optional<float> ComposureBonus(const BuffParameters& p, int32_t monsters) {
  if (monsters > 0) return std::nullopt;
  return p[1];
}

// Each wound adds parameter 0 to the critical chance, until a critical hit lands.
class Buff_Ps_Fury final : public Buff_Passive {
 public:
  explicit Buff_Ps_Fury(const BuffOrigin& origin) : Buff_Passive(origin) {
    _isSkin = true;
    if (!_hero) return;
    Listen(EType::OnPlayerSkillCri);
    Listen(EType::OnPlayerDamaged);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    if (_hero) _hero->_cri_chance_fury = 0;
  }

 private:
  void React(const Msg::Base& msg) override {
    _hero->_cri_chance_fury = msg._type == EType::OnPlayerDamaged ? _hero->_cri_chance_fury + Param(0) : 0;
  }
};

// A cast may make skills free for a while. Parameters: 0 chance, 1 seconds.
class Buff_Ps_Momentum final : public LastingBuff {
 public:
  explicit Buff_Ps_Momentum(const BuffOrigin& origin) : LastingBuff(origin) {
    if (_hero) Listen(EType::OnPlayerSkill);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    if (_hero) _hero->_mana_zero = false;
  }

 private:
  void React(const Msg::Base& msg) override {
    const SkillInfo* skill = msg.As<Msg::OnPlayerSkill>()._skillInfo;
    if (!skill || skill->IsDefaultSkill() || !Utils::IsSuccessInChance(Param(0))) return;
    if (!std::exchange(_hero->_mana_zero, true)) ShowEffect();
    _curTime = 0;
    _isShowBuffIcon = true;
  }

  void Update() override {
    if (!_hero || !_hero->_mana_zero) return;
    _curTime += FrameTime();
    if (_curTime <= Param(1)) return;
    _hero->_mana_zero = false;
    _isShowBuffIcon = false;
    HideEffect();
  }

  float _curTime = 0;
};

// Each critical hit gives a chance to dodge, which runs out by itself. Parameters: 0 seconds, 1 chance, 2 how many at
// once.
class Buff_Ps_Reflex final : public LastingBuff {
 public:
  explicit Buff_Ps_Reflex(const BuffOrigin& origin) : LastingBuff(origin) {
    if (_hero) Listen(EType::OnPlayerSkillCri);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    if (_hero) _hero->_reflexInfos.clear();
  }

 private:
  void React(const Msg::Base&) override {
    auto& stacks = _hero->_reflexInfos;
    if (std::ssize(stacks) >= WholeParam(2)) return;
    if (stacks.empty()) ShowEffect();
    stacks.push_back({Param(0), Param(1)});
    _isShowBuffIcon = true;
  }

  void Update() override {
    if (!_hero) return;
    auto& stacks = _hero->_reflexInfos;
    for (auto& stack : stacks) stack._leftTime -= FrameTime();
    std::erase_if(stacks, [](const auto& stack) { return stack._leftTime < 0; });
    if (stacks.empty() && _isShowBuffIcon) HideEffect();
    _isShowBuffIcon = !stacks.empty();
  }
};

// Sets a resistance of the hero to parameter 0; of several, the last one counts.
class Buff_Resilience final : public LastingBuff {
 public:
  Buff_Resilience(const BuffOrigin& origin, float HeroStatus::*field, bool showsIcon)
      : LastingBuff(origin), _field(field) {
    _isShowBuffIcon = showsIcon;
    if (_hero) _hero->*_field = Param(0);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    if (_hero) _hero->*_field = 0;
  }

 private:
  float HeroStatus::*const _field;
};

// Weakens every monster that is hurt; the monster's own tick ends that. Parameters: 0 seconds, 1 the part of its attack
// that it loses.
class Buff_Ps_Determination final : public Buff_Passive {
 public:
  explicit Buff_Ps_Determination(const BuffOrigin& origin) : Buff_Passive(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    const Character* target = msg.As<Msg::OnDamaged>()._target;
    if (!target || !target->IsMonster()) return;
    CharacterStatus& status = target->pStatus();
    const bool wasWeakened = std::exchange(status._determination, true);
    const auto weaken = [&](int32_t& attack, int32_t& cut) {
      if (wasWeakened) attack += cut;
      cut = PartOf(attack, Param(1));
      attack -= cut;
    };
    weaken(status._att_min_phy, status._determination_phy_min);
    weaken(status._att_max_phy, status._determination_phy_max);
    weaken(status._att_min_mag, status._determination_mag_min);
    weaken(status._att_max_mag, status._determination_mag_max);
    status._determination_time = Param(0);
  }
};

// Runs down the hero's damage reduction of that name, while it is on.
class Buff_Ps_Transcendence final : public LastingBuff {
 public:
  using LastingBuff::LastingBuff;

 private:
  void Update() override {
    if (_hero && RunsOut(_hero->_transcendence_reduceDmgRate, _hero->_transcendence_reduceDmgRate_time)) HideEffect();
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  for (const EBufType type : {Ps_LockPick, Ps_Shoveling, Ps_Clairvoyance, Ps_Lantern})
    Buff_Creator::Register<Buff_Passive>(type);
  Buff_Creator::RegisterEach<Buff_Ps_Cruel, Buff_Ps_Chase>();
  Buff_Creator::Register<Buff_RoomWatcher>(Ps_Brutal, &HeroStatus::_str_rate, &BrutalBonus);
  Buff_Creator::Register<Buff_RoomWatcher>(Ps_Composure, &HeroStatus::_int_rate, &ComposureBonus);
  Buff_Creator::Register<Buff_Ps_Fury>(Ps_Fury);
  Buff_Creator::Register<Buff_Ps_Momentum>(Ps_Momentum);
  Buff_Creator::Register<Buff_Ps_Reflex>(Ps_Reflex);
  Buff_Creator::Register<Buff_Resilience>(Ps_Tough, &HeroStatus::_cc_resistant_tough, false);
  Buff_Creator::Register<Buff_Resilience>(Ps_Calm, &HeroStatus::_reduce_dot_dmg_rate_calm, true);
  Buff_Creator::Register<Buff_Ps_Determination>(Ps_Determination);
  Buff_Creator::Register<Buff_Ps_Transcendence>(Ps_Transcendence);
}
