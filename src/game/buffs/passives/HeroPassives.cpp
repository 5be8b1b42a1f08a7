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

// These only have to be there. The heaps ask for the second and the lantern for the last; nothing asks for the others.
using Buff_Ps_LockPick = BuffOf<EBufType::Ps_LockPick, Buff_Passive>;
using Buff_Ps_Shoveling = BuffOf<EBufType::Ps_Shoveling, Buff_Passive>;
using Buff_Ps_Clairvoyance = BuffOf<EBufType::Ps_Clairvoyance, Buff_Passive>;
using Buff_Ps_Lantern = BuffOf<EBufType::Ps_Lantern, Buff_Passive>;

// Raises a primary stat, depending on the monsters near its owner. Its first local effect shows when it begins, and the
// second is an aura while it acts.
class Buff_RoomWatcher : public LastingBuff {
 protected:
  using LastingBuff::LastingBuff;

  void Begin() {
    Update();
    ShowEffectOnce_Local(0);
  }
  virtual void Apply(int32_t monsterCount) = 0;
  void Raise(StatField rate, bool acts, float bonus) {
    if (acts && !_isActing) ShowEffect_Local(1);
    if (!acts && _isActing) ReleaseEffects();
    _isActing = acts;
    Share(rate, acts ? bonus : 0);
    _isShowBuffIcon = acts && bonus > 0;
  }

 private:
  void Update() final {
    if (const std::optional<int32_t> monsterCount = CountMonstersNear(Owner(), _range)) Apply(*monsterCount);
  }

  const float _range = Param(0);
  bool _isActing = false;
};

// Each monster near its hero makes it stronger.
class Buff_Ps_Brutal final : public BuffOf<EBufType::Ps_Brutal, Buff_RoomWatcher> {
 public:
  explicit Buff_Ps_Brutal(const BuffOrigin& origin) : BuffOf(origin) { Begin(); }

 private:
  void Apply(int32_t monsterCount) override {
    Raise(&HeroStatus::_str_rate, monsterCount > 0,
          std::min(_str_rate_per_mon * static_cast<float>(monsterCount), _str_rate_max));
  }

  const float _str_rate_per_mon = Param(1), _str_rate_max = Param(2);
};

// Its hero is cleverer while no monster is near.
class Buff_Ps_Composure final : public BuffOf<EBufType::Ps_Composure, Buff_RoomWatcher> {
 public:
  explicit Buff_Ps_Composure(const BuffOrigin& origin) : BuffOf(origin) { Begin(); }

 private:
  void Apply(int32_t monsterCount) override { Raise(&HeroStatus::_int_rate, monsterCount == 0, _int_rate_target); }

  const float _int_rate_target = Param(1);
};

// Each wound adds to the critical chance, until a critical hit lands.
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
    _hero->_cri_chance_fury = msg._type == EType::OnPlayerDamaged ? _hero->_cri_chance_fury + _addCriChance : 0;
  }

  const float _addCriChance = Param(0);
};

// A cast may make skills free for a while.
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
    if (!skill || skill->IsDefaultSkill() || !Utils::IsSuccessInChance(_chance)) return;
    if (!std::exchange(_hero->_mana_zero, true)) ShowEffect();
    _curTime = 0;
    _isShowBuffIcon = true;
  }

  void Update() override {
    if (!_hero || !_hero->_mana_zero) return;
    _curTime += FrameTime();
    if (_curTime <= _maxTime) return;
    _hero->_mana_zero = false;
    _isShowBuffIcon = false;
    HideEffect();
  }

  const float _chance = Param(0);
  const float _maxTime = Param(1);  // seconds
  float _curTime = 0;
};

// Each critical hit gives a chance to dodge, which runs out by itself.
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
    if (std::ssize(stacks) >= _overrabCount) return;
    if (stacks.empty()) ShowEffect();
    stacks.push_back({_time, _dodChance});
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

  const float _time = Param(0);  // seconds that each chance lasts
  const float _dodChance = Param(1);
  const int32_t _overrabCount = WholeParam(2);  // how many there may be at once
};

// Sets a resistance of the hero to parameter 0; of several, the last one counts.
class Buff_Resilience : public LastingBuff {
 public:
  Buff_Resilience(const BuffOrigin& origin, float HeroStatus::*field) : LastingBuff(origin), _field(field) {
    if (_hero) _hero->*_field = Param(0);
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    if (_hero) _hero->*_field = 0;
  }

 private:
  float HeroStatus::*const _field;
};

// Crowd control takes hold of its hero less often.
struct Buff_Ps_Tough final : BuffOf<EBufType::Ps_Tough, Buff_Resilience> {
  explicit Buff_Ps_Tough(const BuffOrigin& origin) : BuffOf(origin, &HeroStatus::_cc_resistant_tough) {}
};

// Damage over time hurts its hero less.
struct Buff_Ps_Calm final : BuffOf<EBufType::Ps_Calm, Buff_Resilience> {
  explicit Buff_Ps_Calm(const BuffOrigin& origin) : BuffOf(origin, &HeroStatus::_reduce_dot_dmg_rate_calm) {
    _isShowBuffIcon = true;
  }
};

// Weakens every monster that is hurt; the monster's own tick ends that.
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
      cut = PartOf(attack, _reduceAttRate);
      attack -= cut;
    };
    weaken(status._att_min_phy, status._determination_phy_min);
    weaken(status._att_max_phy, status._determination_phy_max);
    weaken(status._att_min_mag, status._determination_mag_min);
    weaken(status._att_max_mag, status._determination_mag_max);
    status._determination_time = _time;
  }

  const float _time = Param(0);           // seconds
  const float _reduceAttRate = Param(1);  // the part of its attack that the monster loses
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
  Buff_Creator::RegisterEach<Buff_Ps_LockPick, Buff_Ps_Shoveling, Buff_Ps_Clairvoyance, Buff_Ps_Lantern, Buff_Ps_Cruel,
                             Buff_Ps_Chase, Buff_Ps_Brutal, Buff_Ps_Composure, Buff_Ps_Tough, Buff_Ps_Calm>();
  Buff_Creator::Register<Buff_Ps_Fury>(Ps_Fury);
  Buff_Creator::Register<Buff_Ps_Momentum>(Ps_Momentum);
  Buff_Creator::Register<Buff_Ps_Reflex>(Ps_Reflex);
  Buff_Creator::Register<Buff_Ps_Determination>(Ps_Determination);
  Buff_Creator::Register<Buff_Ps_Transcendence>(Ps_Transcendence);
}
