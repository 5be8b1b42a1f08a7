// The perks whose bonus follows what they see each frame.
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/skills/SkillManager.h"
#include "game/map/Lantern.h"

using namespace BuffActions;

namespace {

// Adds its value once for each skill in the quick slots that is cooling down.
class Buff_PerkByCoolDowns : public Buff_Perk {
 protected:
  Buff_PerkByCoolDowns(const BuffOrigin& origin, StatField field) : Buff_Perk(origin), _field(field) {}

  void Update() override {
    const SkillManager* skills = pCaster() ? pCaster()->_skillmanager.get() : nullptr;
    _waitingSkillCount = skills ? skills->GetWaitingSkillCount() : 0;
    Share(_field, _value * static_cast<float>(_waitingSkillCount));
    _isShowBuffIcon = IsActing();
  }
  bool IsActing() const { return _waitingSkillCount > 0; }

 private:
  const StatField _field;
  int32_t _waitingSkillCount = 0;
};

// Its hero walks faster for each.
struct Buff_Perk_00_Fool_2_1 final : Buff_PerkByCoolDowns {
  explicit Buff_Perk_00_Fool_2_1(const BuffOrigin& origin)
      : Buff_PerkByCoolDowns(origin, &HeroStatus::_move_speed_rate) {}
};

// Its hero takes less damage for each, and wears an aura meanwhile.
class Buff_Perk_05_Hierophant_2_1 final : public Buff_PerkByCoolDowns {
 public:
  explicit Buff_Perk_05_Hierophant_2_1(const BuffOrigin& origin)
      : Buff_PerkByCoolDowns(origin, &HeroStatus::_reduce_dmg_rate) {}

 private:
  void Update() override {
    const bool acted = IsActing();
    Buff_PerkByCoolDowns::Update();
    if (IsActing() && !acted) ShowEffect_Local(0);
    if (!IsActing() && acted) HideEffect();
  }
};

// Speeds its hero up by the lantern's light, or by its lack.
class Buff_PerkByLantern final : public Buff_Perk {
 public:
  using Factors = std::array<float, 7>;  // of its value, by Lantern::EDarknessLevel
  Buff_PerkByLantern(const BuffOrigin& origin, Factors factors) : Buff_Perk(origin), _factors(factors) {}

 private:
  void Update() override {
    Share(&HeroStatus::_move_speed_rate, _value * _factors.at(static_cast<size_t>(DarknessLevel())));
  }

  const Factors _factors;
};

// The lantern burns less oil while a monster is within the range of parameter 3.
class Buff_Perk_09_Hermit_2_0 final : public Buff_Perk {
 public:
  using Buff_Perk::Buff_Perk;
  void OnDestroy() override {
    Buff::OnDestroy();
    SaveOilOf(nullptr);
  }

 private:
  void Update() override {
    if (const auto monsters = CountMonstersNear(Owner(), Param(3)))
      SaveOilOf(*monsters > 0 ? Lantern::Instance() : nullptr);
  }
  void SaveOilOf(Lantern* lantern) {
    if (_lantern == lantern) return;
    if (_lantern) _lantern->_consumeRate += _value;
    _lantern = lantern;
    if (_lantern) _lantern->_consumeRate -= _value;
  }

  engine::Ref<Lantern> _lantern;  // whose rate is lowered now
};

// Its hero dodges better for each part of its hit points that it lacks.
class Buff_Perk_10_WOF_2_0 final : public Buff_Perk {
 public:
  explicit Buff_Perk_10_WOF_2_0(const BuffOrigin& origin) : Buff_Perk(origin) { _value = Param(3); }

 private:
  void Update() override {
    if (_hpPercent != 0)
      Share(&HeroStatus::_dod_chance_rate, _value * std::floor((1 - _status.pHpPercent()) / _hpPercent));
  }

  const float _hpPercent = Param(0);  // one such part
};

// Its hero heals better while a monster is within the range of parameter 3, or while none is.
class Buff_PerkHealer final : public Buff_Perk {
 public:
  Buff_PerkHealer(const BuffOrigin& origin, bool wantsMonsters) : Buff_Perk(origin), _wantsMonsters(wantsMonsters) {
    _isShowBuffIcon = true;
  }

 private:
  void Update() override {
    if (const auto monsters = CountMonstersNear(Owner(), Param(3)))
      Share(&HeroStatus::_heal_rate, (*monsters > 0) == _wantsMonsters ? _value : 0);
  }

  const bool _wantsMonsters;
};

// Its hero withstands magic better for each monster within the range of parameter 3, up to parameter 1.
class Buff_Perk_13_Death_1_0 final : public Buff_Perk {
 public:
  explicit Buff_Perk_13_Death_1_0(const BuffOrigin& origin) : Buff_Perk(origin) { Update(); }

 private:
  void Update() override {
    if (const auto monsters = CountMonstersNear(Owner(), Param(3)))
      Share(&HeroStatus::_withstand_chance, std::min(_value * static_cast<float>(*monsters), Param(1)));
  }
};

// Runs down the hero's damage reduction of that name, while it is on.
class Buff_Perk_20_Judgement_2_0 final : public Buff_Perk {
 public:
  using Buff_Perk::Buff_Perk;

 private:
  void Update() override {
    if (_hero && RunsOut(_hero->_judgement_2_0_reduceDmgRate, _hero->_judgement_2_0_reduceDmgRate_time)) HideEffect();
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  using Factors = Buff_PerkByLantern::Factors;
  Buff_Creator::Register<Buff_Perk_00_Fool_2_1>(Perk_00_Fool_2_1);
  Buff_Creator::Register<Buff_Perk_05_Hierophant_2_1>(Perk_05_Hierophant_2_1);
  Buff_Creator::Register<Buff_PerkByLantern>(Perk_09_Hermit_1_0, Factors{0, 4, 4, 3, 2, 1, 0});
  Buff_Creator::Register<Buff_PerkByLantern>(Perk_09_Hermit_1_1, Factors{0, 0, 0, 1, 2, 3, 4});
  Buff_Creator::Register<Buff_Perk_09_Hermit_2_0>(Perk_09_Hermit_2_0);
  Buff_Creator::Register<Buff_Perk_10_WOF_2_0>(Perk_10_WOF_2_0);
  Buff_Creator::Register<Buff_PerkHealer>(Perk_12_Hanged_1_0, true);
  Buff_Creator::Register<Buff_PerkHealer>(Perk_12_Hanged_1_1, false);
  Buff_Creator::Register<Buff_Perk_13_Death_1_0>(Perk_13_Death_1_0);
  Buff_Creator::Register<Buff_Perk_20_Judgement_2_0>(Perk_20_Judgement_2_0);
}
