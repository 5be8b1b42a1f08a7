// The perks that raise their hero's numbers at all times.
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/perks/PerkBuffs.h"

using namespace BuffActions;
using namespace ObserverSystem;

namespace {

using StatFields = std::vector<StatField>;

// Adds its value to some numbers.
class Buff_PerkFixed final : public Buff_Perk {
 public:
  // The shares are set right away, so the perk counts from its creation. Calling a virtual method
  // here is sound because the class is final: the call reaches the override below, and `_fields`
  // is already filled.
  Buff_PerkFixed(const BuffOrigin& origin, StatFields fields) : Buff_Perk(origin), _fields(std::move(fields)) {
    Reapply();
  }
  // Sets each share to the present `_value`. As `Share` replaces, running this again doesn't add
  // the value twice. The shares are set before the base class takes its turn.
  void Reapply() override {
    for (const StatField& field : _fields) Share(field, _value);
    Buff::Reapply();
  }

 private:
  const StatFields _fields;
};

// Raises primary stats by a part of the points that the player has given them.
class Buff_PerkPrimary final : public Buff_Perk {
 public:
  Buff_PerkPrimary(const BuffOrigin& origin, std::span<const PrimaryStat> stats) : Buff_Perk(origin), _stats(stats) {
    Reapply();
  }
  void Reapply() override {
    // The part is worked out from the points as they stand now, so points given later count from
    // the next Reapply on.
    for (const PrimaryStat& stat : _stats) Share(stat.bonus, stat.PartOfOwn(_hero, _value));
    Buff::Reapply();
  }

 private:
  // A span owns nothing, so the stats that it points to have to outlive the buff. The registration
  // passes constants for that reason.
  const std::span<const PrimaryStat> _stats;
};

// Adds a number of points for every so many levels. Both stand in its parameters.
class Buff_PerkByLevel final : public Buff_Perk {
 public:
  // The two indices name parameters and are not amounts themselves: `{&S::_hp_max, 4, 3}` reads
  // the points from parameter 4 and the levels from parameter 3.
  struct Gain {
    StatField field;
    size_t points_index, levels_index;
  };
  using Gains = std::vector<Gain>;

  Buff_PerkByLevel(const BuffOrigin& origin, Gains gains) : Buff_Perk(origin), _gains(std::move(gains)) {
    ShareGains();
    // Only a buff whose caster is the local hero follows level-ups. For other casters, or none,
    // the gains stay as worked out in the line above.
    if (pCaster() && IsLocalHero(*pCaster())) Listen(EType::OnPlayerLevelUp);
  }

 private:
  // A level-up needs no data from the message: the gains are worked out anew from the level in the
  // status, and replace the old ones.
  void React(const Msg::Base&) override { ShareGains(); }
  void ShareGains() {
    for (const auto& [field, points_index, levels_index] : _gains) {
      // Zero levels would mean a division by zero below, so that gain is 0 instead.
      const int32_t levels = WholeParam(levels_index);
      // The division drops the remainder, so only full steps count: 10 points for every 5 levels
      // give 40 at level 23 and nothing at level 4. The points lose their fraction first, so 2.9
      // counts as 2.
      Share(field, levels == 0 ? 0 : std::floor(Param(points_index)) * static_cast<float>(_status._level / levels));
    }
  }

  const Gains _gains;
};

// Evens two numbers out: the lower gains parameter 0 of itself, the higher loses parameter 1 of itself. It has to see
// all other perks, so it acts only in Reapply; and what it has changed stays until the status is rebuilt.
class Buff_PerkBalance final : public Buff_Perk {
 public:
  // `total` is a getter for the finished number, while a loss and a gain go into two separate
  // fields that can be written.
  struct Side {
    int32_t (HeroStatus::*total)() const;
    int32_t HeroStatus::*loses, HeroStatus::*gains;
  };

  // No Reapply here, unlike in the other perks: at this point perks that are yet to be added would
  // be missing from the totals.
  Buff_PerkBalance(const BuffOrigin& origin, Side one, Side other) : Buff_Perk(origin), _one(one), _other(other) {}

  void Reapply() override {
    // The changes below are made in place and would pile up if they ran twice on the same status.
    // `std::exchange` stores the number of the current rebuild and returns the one stored before;
    // if they are equal, the work is done. At first the optional is empty, which equals no number,
    // so the first call gets through.
    if (!_hero || std::exchange(_balancedInRebuild, _hero->_rebuilds) == _hero->_rebuilds) return;
    // Both totals are read before either side is changed, so the loss can't influence the gain.
    const int32_t one = (_hero->*_one.total)(), other = (_hero->*_other.total)();
    // With equal totals there is no higher or lower side, and nothing changes.
    if (one == other) return;
    // With parameters 0.5 and 0.25 and totals of 200 and 80, the higher side loses 50 and the
    // lower gains 40. Each amount is a part of its own side, so the two needn't match.
    _hero->*(one > other ? _one : _other).loses -= PartOf(std::max(one, other), Param(1));
    _hero->*(one > other ? _other : _one).gains += PartOf(std::min(one, other), Param(0));
  }

 private:
  const Side _one, _other;
  std::optional<uint32_t> _balancedInRebuild;
};

// Slows the monsters within the range of parameter 3, who look for it in the hero's status.
class Buff_PerkAura final : public Buff_Perk {
 public:
  // Names the three fields that one aura fills, so that two auras can share this class without
  // touching each other's numbers.
  struct Fields {
    bool HeroStatus::*isOn;
    float HeroStatus::*range, HeroStatus::*value;
  };

  Buff_PerkAura(const BuffOrigin& origin, Fields fields) : Buff_Perk(origin), _fields(fields) { Reapply(); }
  // Plain assignments, so repeating them does no harm, and a status that has been reset gets its
  // aura back. An owner that is no hero has no such fields.
  void Reapply() override {
    if (!_hero) return;
    _hero->*_fields.isOn = true;
    _hero->*_fields.range = Param(3);
    _hero->*_fields.value = _value;
  }
  void OnDestroy() override {
    Buff::OnDestroy();
    // Only the flag is cleared. Range and value keep their last numbers, so a reader has to ask
    // the flag first.
    if (_hero) _hero->*_fields.isOn = false;
  }

 private:
  const Fields _fields;
};

}  // namespace

// Each table feeds one class, and its second column goes to the constructor. To add a perk of a
// known kind, add a row. Several perks may raise the same field, as `_hp_rate` shows, and one perk
// may raise two by the same value. A primary entry such as `{&kDex, 1}` is a span over a single
// stat, while the last row covers them all.
AT_START {
  using enum EBufType;
  const std::pair<EBufType, StatFields> fixed[] = {
      {Perk_01_Magician_Base, {&HeroStatus::_att_rate_mag}},
      {Perk_01_Magician_1_0, {&HeroStatus::_skill_dmg_rate_mag}},
      {Perk_01_Magician_1_1, {&HeroStatus::_skill_cri_chance_rate_mag}},
      {Perk_01_Magician_2_0, {&HeroStatus::_pie_rate_mag}},
      {Perk_01_Magician_2_1, {&HeroStatus::_att_max_rate_mag}},
      {Perk_02_Priestess_Base, {&HeroStatus::_hp_rate}},
      {Perk_02_Priestess_1_1, {&HeroStatus::_hp_potion_rate}},
      {Perk_03_Empress_Base, {&HeroStatus::_mp_rate}},
      {Perk_03_Empress_1_1, {&HeroStatus::_mp_potion_rate}},
      {Perk_04_Emperor_Base, {&HeroStatus::_def_rate_phy}},
      {Perk_04_Emperor_1_0, {&HeroStatus::_reduce_dot_dmg_rate}},
      {Perk_04_Emperor_1_1, {&HeroStatus::_resistant_dot}},
      {Perk_04_Emperor_2_0, {&HeroStatus::_default_skill_speed}},
      {Perk_05_Hierophant_Base, {&HeroStatus::_def_rate_mag}},
      {Perk_05_Hierophant_1_0, {&HeroStatus::_def_rate_phy}},
      {Perk_05_Hierophant_1_1, {&HeroStatus::_def_rate_mag}},
      {Perk_06_Lover_1_0, {&HeroStatus::_add_mp_in_heal}},
      {Perk_06_Lover_1_1, {&HeroStatus::_heal_rate}},
      {Perk_06_Lover_2_0, {&HeroStatus::_heal_single_rate}},
      {Perk_06_Lover_2_1, {&HeroStatus::_heal_range_rate}},
      {Perk_07_Chariot_Base, {&HeroStatus::_move_speed_rate}},
      {Perk_07_Chariot_1_0, {&HeroStatus::_default_skill_speed}},
      {Perk_08_Strength_Base, {&HeroStatus::_att_rate_phy}},
      {Perk_08_Strength_1_0, {&HeroStatus::_skill_dmg_rate_phy}},
      {Perk_08_Strength_1_1, {&HeroStatus::_skill_cri_chance_rate_phy}},
      {Perk_08_Strength_2_0, {&HeroStatus::_pie_rate_phy}},
      {Perk_08_Strength_2_1, {&HeroStatus::_att_max_rate_phy}},
      {Perk_09_Hermit_Base, {&HeroStatus::_accuracy}},
      {Perk_13_Death_Base, {&HeroStatus::_dod_chance}},
      {Perk_13_Death_1_1, {&HeroStatus::_withstand_chance}},
      {Perk_13_Death_2_0, {&HeroStatus::_withstand_reduce_dmg_rate}},
      {Perk_13_Death_2_1, {&HeroStatus::_withstand_chance}},
      {Perk_14_Temperance_Base, {&HeroStatus::_hp_rate, &HeroStatus::_mp_rate}},
      {Perk_15_Devil_Base, {&HeroStatus::_skill_dmg_rate_phy, &HeroStatus::_skill_dmg_rate_mag}},
      {Perk_16_Tower_1_0, {&HeroStatus::_pie_rate_reduce_phy}},
      {Perk_16_Tower_1_1, {&HeroStatus::_pie_rate_reduce_mag}},
      {Perk_17_Star_Base, {&HeroStatus::_skill_dmg_rate_phy, &HeroStatus::_skill_dmg_rate_mag}},
      {Perk_18_Moon_Base, {&HeroStatus::_food_rate}},
      {Perk_19_Sun_Base, {&HeroStatus::_hp_rate}},
      {Perk_19_Sun_1_1, {&HeroStatus::_hp_potion_rate}},
      {Perk_20_Judgement_Base, {&HeroStatus::_hp_rate}},
      {Perk_20_Judgement_1_0, {&HeroStatus::_lukAddCriChance}},
      {Perk_20_Judgement_1_1, {&HeroStatus::_lukAddDodChance}},
  };
  for (const auto& [type, fields] : fixed) Buff_Creator::Register<Buff_PerkFixed>(type, fields);

  // clang-format off
  const std::pair<EBufType, std::span<const PrimaryStat>> primary[] = {
      {Perk_00_Fool_Base, {&kDex, 1}},
      {Perk_06_Lover_Base, {&kWis, 1}},
      {Perk_10_WOF_Base, {&kLuk, 1}},
      {Perk_11_Justics_Base, {&kWis, 1}},
      {Perk_12_Hanged_Base, {&kWis, 1}},
      {Perk_16_Tower_Base, {&kCon, 1}},
      {Perk_21_World_Base, kAllPrimaryStats},
  };
  // clang-format on
  for (const auto& [type, stats] : primary) Buff_Creator::Register<Buff_PerkPrimary>(type, stats);

  using S = HeroStatus;
  const std::pair<EBufType, Buff_PerkByLevel::Gains> by_level[] = {
      {Perk_21_World_1_0, {{&S::_hp_max, 4, 3}}},
      {Perk_21_World_1_1, {{&S::_mp_max, 4, 3}}},
      {Perk_21_World_2_0, {{&S::_att_min_phy, 2, 3}, {&S::_att_max_phy, 2, 3}, {&S::_def_phy, 2, 4}}},
      {Perk_21_World_2_1, {{&S::_att_min_mag, 2, 3}, {&S::_att_max_mag, 2, 3}, {&S::_def_mag, 2, 4}}},
  };
  for (const auto& [type, gains] : by_level) Buff_Creator::Register<Buff_PerkByLevel>(type, gains);

  using Side = Buff_PerkBalance::Side;
  Buff_Creator::Register<Buff_PerkBalance>(Perk_14_Temperance_1_0,
                                           Side{&S::pDefPhy_Calculated, &S::_def_phy, &S::_add_def_phy},
                                           Side{&S::pDefMag_Calculated, &S::_def_mag, &S::_add_def_mag});
  Buff_Creator::Register<Buff_PerkBalance>(Perk_14_Temperance_1_1,
                                           Side{&S::pHpMax_Calculated, &S::_hp_max, &S::_add_hp},
                                           Side{&S::pMpMax_Calculated, &S::_mp_max, &S::_add_mp});

  using Aura = Buff_PerkAura::Fields;
  Buff_Creator::Register<Buff_PerkAura>(Perk_11_Justics_1_0,
                                        Aura{&S::_is_justics_1_0, &S::_justics_1_0_range, &S::_justics_1_0_value});
  Buff_Creator::Register<Buff_PerkAura>(Perk_11_Justics_1_1,
                                        Aura{&S::_is_justics_1_1, &S::_justics_1_1_range, &S::_justics_1_1_value});
}
