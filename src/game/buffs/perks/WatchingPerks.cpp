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
class Buff_PerkByCoolDowns final : public Buff_Perk {
 public:
  // `hasAura`: its first local effect shows while it acts.
  Buff_PerkByCoolDowns(const BuffOrigin& origin, StatField field, bool hasAura)
      : Buff_Perk(origin), _field(field), _hasAura(hasAura) {}

 private:
  void Update() override {
    const SkillManager* skills = pCaster() ? pCaster()->_skillmanager.get() : nullptr;
    const int32_t waiting = skills ? skills->GetWaitingSkillCount() : 0;
    Share(_field, _value * static_cast<float>(waiting));
    const bool acted = std::exchange(_isShowBuffIcon, waiting > 0);
    if (!_hasAura || acted == _isShowBuffIcon) return;
    if (acted)
      HideEffect();
    else
      ShowEffect_Local(0);
  }

  const StatField _field;
  const bool _hasAura;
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

// Its hero dodges better by parameter 3, for each part of its hit points that it lacks; parameter 0 is that part.
class Buff_Perk_10_WOF_2_0 final : public Buff_Perk {
 public:
  using Buff_Perk::Buff_Perk;

 private:
  void Update() override {
    if (Param(0) != 0)
      Share(&HeroStatus::_dod_chance_rate, Param(3) * std::floor((1 - _status.pHpPercent()) / Param(0)));
  }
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
  Buff_Creator::Register<Buff_PerkByCoolDowns>(Perk_00_Fool_2_1, &HeroStatus::_move_speed_rate, false);
  Buff_Creator::Register<Buff_PerkByCoolDowns>(Perk_05_Hierophant_2_1, &HeroStatus::_reduce_dmg_rate, true);
  Buff_Creator::Register<Buff_PerkByLantern>(Perk_09_Hermit_1_0, Factors{0, 4, 4, 3, 2, 1, 0});
  Buff_Creator::Register<Buff_PerkByLantern>(Perk_09_Hermit_1_1, Factors{0, 0, 0, 1, 2, 3, 4});
  Buff_Creator::Register<Buff_Perk_09_Hermit_2_0>(Perk_09_Hermit_2_0);
  Buff_Creator::Register<Buff_Perk_10_WOF_2_0>(Perk_10_WOF_2_0);
  Buff_Creator::Register<Buff_PerkHealer>(Perk_12_Hanged_1_0, true);
  Buff_Creator::Register<Buff_PerkHealer>(Perk_12_Hanged_1_1, false);
  Buff_Creator::Register<Buff_Perk_13_Death_1_0>(Perk_13_Death_1_0);
  Buff_Creator::Register<Buff_Perk_20_Judgement_2_0>(Perk_20_Judgement_2_0);
}
