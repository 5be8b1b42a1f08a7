// The legendary options that raise their owner's numbers, or act by the clock.
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/skills/SkillManager.h"
#include "game/party/Together.h"

using namespace BuffActions;

namespace {

// Adds its strength to one number.
class Buff_LegendFixed final : public Buff_Legend {
 public:
  Buff_LegendFixed(const BuffOrigin& origin, StatField field) : Buff_Legend(origin) { Share(field, Strength()); }
};

// Raises all primary stats by a part of the points that the player has given them.
class Buff_Legend_StatRate final : public Buff_Legend {
 public:
  explicit Buff_Legend_StatRate(const BuffOrigin& origin) : Buff_Legend(origin) { Reapply(); }
  void Reapply() override {
    for (const PrimaryStat& stat : kAllPrimaryStats) Share(stat.bonus, stat.PartOfOwn(_hero, Strength()));
    Buff::Reapply();
  }
};

// Raises two rates by up to four steps as things get worse. It works only where there is a lantern.
class Buff_LegendInNeed final : public Buff_Legend {
 public:
  using Steps = int32_t (*)(const CharacterStatus&);
  Buff_LegendInNeed(const BuffOrigin& origin, Steps steps, StatField one, StatField other)
      : Buff_Legend(origin), _steps(steps), _rates{one, other} {}

 private:
  void Update() override {
    const float bonus = Lantern::Instance() ? Strength() * static_cast<float>(_steps(_status)) : 0;
    for (const StatField& rate : _rates) Share(rate, bonus);
  }

  const Steps _steps;
  const std::array<StatField, 2> _rates;
};

int32_t StepsOfWounds(const CharacterStatus& status) {
  const float hp = status.pHpPercent();
  return (hp <= 0.8f) + (hp <= 0.6f) + (hp <= 0.4f) + (hp <= 0.2f);
}

int32_t StepsOfDarkness(const CharacterStatus&) {
  return std::max(0, static_cast<int32_t>(DarknessLevel()) - static_cast<int32_t>(Lantern::EDarknessLevel::Level_1));
}

// Restores its owner while no monster is near. Parameters: 0 which part of the maximum HP and MP, 1 range, 2 every so
// many seconds.
class Buff_Legend_RegenHpAndMp final : public Buff_LegendWithCoolDown {
 public:
  explicit Buff_Legend_RegenHpAndMp(const BuffOrigin& origin) : Buff_LegendWithCoolDown(origin, 2) {}

 private:
  void Update() override {
    const std::optional<int32_t> monsters = CountMonstersNear(Owner(), Param(1));
    if (!monsters) return;
    if (*monsters > 0) return RestartCoolDown();
    Buff_LegendWithCoolDown::Update();
    if (_remainTime >= 0) return;
    RestartCoolDown();

    if (_status.pHpPercent() < 1) {
      Together::GiveHp(Owner(), Portion(_status.pHpMax_Calculated()));
      ShowEffectOnce_Local(0);
    }
    if (_hero && _hero->pMpPercent() < 1) {
      Together::GiveMp(Owner(), Portion(_hero->pMpMax_Calculated()));
      ShowEffectOnce_Local(1);
    }
  }
  int32_t Portion(int32_t maximum) const { return std::max(PartOf(maximum, Strength()), 1); }
};

// Takes a part of their full length off the cool-downs of the owner's skills. Parameters: 0 which part, 1 every so many
// seconds.
class Buff_Legend_SkillCoolTimePerTime final : public Buff_LegendWithCoolDown {
 public:
  explicit Buff_Legend_SkillCoolTimePerTime(const BuffOrigin& origin) : Buff_LegendWithCoolDown(origin, 1) {}

 private:
  void Update() override {
    Buff_LegendWithCoolDown::Update();
    if (_remainTime >= 0) return;
    RestartCoolDown();
    if (Owner()._skillmanager) Owner()._skillmanager->ReduceCoolTimeWithoutDefault(Strength());
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  using S = HeroStatus;
  Buff_Creator::Register<Buff_LegendFixed>(Legend_MoveSpeed, &S::_move_speed_rate);
  Buff_Creator::Register<Buff_LegendFixed>(Legend_ReduceDmageRate, &S::_reduce_dmg_rate);
  Buff_Creator::Register<Buff_LegendFixed>(Legend_ResistantCC, &S::_resistant_CC);
  Buff_Creator::Register<Buff_LegendFixed>(Legend_InteractionSpeed, &S::_actiontime_all_reduce_ratio);
  Buff_Creator::Register<Buff_Legend_StatRate>(Legend_StatRate);

  Buff_Creator::Register<Buff_LegendInNeed>(Legend_DefWhenLowHP, &StepsOfWounds, &S::_def_rate_phy, &S::_def_rate_mag);
  Buff_Creator::Register<Buff_LegendInNeed>(Legend_DodgeWhenLowHP, &StepsOfWounds, &S::_dod_chance_rate,
                                            &S::_cri_dod_chance_rate);
  Buff_Creator::Register<Buff_LegendInNeed>(Legend_AccuracyWhenLowLantern, &StepsOfDarkness, &S::_accuracy_rate,
                                            &S::_cri_chance_rate);

  Buff_Creator::Register<Buff_Legend_RegenHpAndMp>(Legend_RegenHpAndMp);
  Buff_Creator::Register<Buff_Legend_SkillCoolTimePerTime>(Legend_SkillCoolTimePerTime);
}
