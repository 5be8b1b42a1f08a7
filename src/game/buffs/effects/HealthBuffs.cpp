// Damage over time, and heals.
#include "app/scenes/Scenes.h"
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/party/Together.h"

using namespace BuffActions;

namespace {

// Bleeding, burning or poison: deals its damage in steps of about a second, and the rest at its end. Several stand
// side by side. Parameters: 0 chance, 1 seconds, 2 the whole damage, as a part of the owner's maximum HP; for poison,
// 5 is 1 to show no word.
class Buff_DamageOverTime : public Buff {
 public:
  explicit Buff_DamageOverTime(const BuffOrigin& origin) : Buff(origin) {
    _isShowBuffIcon = true;
    SetTime(Param(1));
    _maxTime = pRemainTime();
    if (Type() != EBufType::Poison || Param(5) != 1) Owner().ShowText(Word());
  }

  bool Tick() override {
    if (Owner().IsDied_EnterPortal()) return true;
    if (!Together::DecidesFor(Owner())) return Buff::Tick();

    _checkTime_cur += FrameTime();
    if (_checkTime_cur > _checkTime_max) {
      _checkTime_cur = 0;
      const float progress = _maxTime > 0 ? 1 - pRemainTime() / _maxTime : 1;
      DealUpTo(PartOf(_targetDmg, std::clamp(progress, 0.0f, 1.0f)));
    }
    if (!Buff::Tick()) return false;
    DealUpTo(_targetDmg);
    return true;
  }

 private:
  ECharacTextType Word() const {
    if (Type() == EBufType::Blood) return ECharacTextType::Blood;
    return Type() == EBufType::Burn ? ECharacTextType::Burn : ECharacTextType::Poison;
  }

  int32_t WholeDamage() const {
    const float increase = pCaster() ? pCaster()->pStatus()._inc_dot_dmg_rate : 0;
    float rate = Param(2) * (increase + 1 - _status._reduce_dot_dmg_rate);
    if (_hero) rate *= 1 - _hero->_reduce_dot_dmg_rate_calm;
    const int32_t damage = PartOf(_status.pHpMax_Calculated(), rate);
    return damage == 0 ? 1 : damage;
  }

  void DealUpTo(int32_t due) {
    if (due <= _curDmg || Owner().IsDied_EnterPortal()) return;
    const int32_t damage = due - std::exchange(_curDmg, due);
    Owner().ShowText_Type1(DamageText(Owner()), std::to_string(damage));
    Owner().Damage(damage);
  }

  const int32_t _targetDmg = WholeDamage();
  int32_t _curDmg = 0;
  float _maxTime = 0;
  static constexpr float _checkTime_max = 1;  // seconds between two steps
  float _checkTime_cur = 0;                   // seconds since the last one
};
using Buff_Blood = BuffOf<EBufType::Blood, Buff_DamageOverTime>;
using Buff_Burn = BuffOf<EBufType::Burn, Buff_DamageOverTime>;
using Buff_Poison = BuffOf<EBufType::Poison, Buff_DamageOverTime>;

// A hero's healing spell. Parameters: 1 HP, 2 MP.
class Buff_Heal : public Buff {
 public:
  using Buff::Buff;

 protected:
  // A party always sees the number.
  void Heal(int32_t hp, int32_t mp, bool showsNumber) {
    if (Together::IsFighting()) {
      ShowLocalEffectsWithNet(Owner());
      Together::GiveHp(Owner(), hp);
      Owner().ShowText_Type1(ECharacTextType::Hp, std::to_string(hp), kHealTextSeconds);
      Together::GiveMp(Owner(), mp);
      return;
    }
    ShowEffectOnce();
    _hero->AddHp(hp);
    if (showsNumber) Owner().ShowText(ECharacTextType::Hp, std::to_string(hp), kHealTextSeconds);
    _hero->AddMp(mp);
  }
};

// Heals at once.
class Buff_Heal_Immediately final : public Buff_Heal {
 public:
  explicit Buff_Heal_Immediately(const BuffOrigin& origin) : Buff_Heal(origin) {
    SetTime(0);
    if (_hero && pCaster() && pCaster()->IsHero()) Heal(WholeParam(1), WholeParam(2), true);
  }
};

// Heals the local hero once a second, as often as parameter 3 says, and then hands out what rounding has left. On
// others it only lasts that long.
class Buff_Heal_PerSecond final : public Buff_Heal {
 public:
  explicit Buff_Heal_PerSecond(const BuffOrigin& origin) : Buff_Heal(origin) {
    if (!IsLocalHero(Owner())) SetTime(Param(3));
  }

  bool Tick() override {
    if (!IsLocalHero(Owner())) return Buff::Tick();
    _remainTime -= FrameTime();
    if (_remainTime >= 0) return false;
    _remainTime += 1;

    const bool isLast = _remainCount <= 0;
    const int32_t hp = isLast ? _hp.Rest() : _hp.Next(), mp = isLast ? _mp.Rest() : _mp.Next();
    Add_HpAndMp(hp, mp);
    --_remainCount;
    return isLast;
  }

 private:
  // An amount that is handed out in whole numbers.
  struct Portions {
    int32_t _value_all;
    float _value_per_second;
    float _addedValue = 0;

    Portions(int32_t all, int32_t count)
        : _value_all(all), _value_per_second(static_cast<float>(all) / static_cast<float>(std::max(count, 1))) {}

    int32_t Next() {
      const int32_t before = FloorToInt(_addedValue);
      _addedValue += _value_per_second;
      return FloorToInt(_addedValue) - before;
    }
    int32_t Rest() const { return _value_all - FloorToInt(_addedValue); }
  };

  void Add_HpAndMp(int32_t hp, int32_t mp) {
    if (hp != 0 || mp != 0) Heal(hp, mp, false);
  }

  float HealFactor() const {
    const HeroStatus* healer = pCaster() ? pCaster()->pHeroStatus() : nullptr;
    return healer ? 1 + healer->_heal_rate + healer->_heal_single_rate : 1;
  }

  int32_t _remainCount = WholeParam(3);
  Portions _hp{FloorToInt(Param(1) * HealFactor()), _remainCount};
  Portions _mp{WholeParam(2), _remainCount};
  float _remainTime = 1;  // seconds to the next step
};

// Heals by the part of the caster's maximum HP that parameter 1 names.
class Buff_Hp_Percent final : public Buff {
 public:
  explicit Buff_Hp_Percent(const BuffOrigin& origin) : Buff(origin) {
    SetTime(0);
    const Character& healer = pCaster() ? *pCaster() : Owner();
    const int32_t hp = PartOf(healer.pStatus().pHpMax_Calculated(), Param(1));
    _status.AddHp(hp);
    Owner().ShowText(ECharacTextType::Hp, std::to_string(hp), kHealTextSeconds);
  }
};

// Gives the local hero the part of its maximum MP that parameter 1 names.
class Buff_Mp_Percent final : public Buff {
 public:
  explicit Buff_Mp_Percent(const BuffOrigin& origin) : Buff(origin) {
    SetTime(0);
    if (!IsLocalHero(Owner())) return;
    const int32_t mp = PartOf(_hero->pMpMax_Calculated(), Param(1));
    Owner().ShowText_Type1(ECharacTextType::Mp, std::to_string(mp), kHealTextSeconds);
    Together::GiveMp(Owner(), mp);
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  Buff_Creator::RegisterEach<Buff_Blood, Buff_Burn, Buff_Poison>();
  Buff_Creator::Register<Buff_Heal_Immediately>(Heal_Immediately);
  Buff_Creator::Register<Buff_Heal_PerSecond>(Heal_PerSecond);
  Buff_Creator::Register<Buff_Hp_Percent>(Bf_HP_Percent);
  Buff_Creator::Register<Buff_Mp_Percent>(Bf_MP_Percent);
}
