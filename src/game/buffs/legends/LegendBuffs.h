#pragma once
#include "game/buffs/Buff.h"

// The options of legendary equipment whose numbers others read.

// What a worn legendary piece, or a complete set, does to its hero. Each status refresh makes these buffs anew.
// Two options of one type mostly merge: the later buff adds the earlier one's first parameter to its own, and
// replaces it.
class Buff_Legend : public LastingBuff {
 public:
  explicit Buff_Legend(const BuffOrigin& origin);

 protected:
  // The first parameter, with those of the options that were merged into this one.
  float Strength() const { return _strength; }
  // Damages the monsters within `reach` to either side of somebody's body, each by `rate` of a roll of the owner's
  // attack, and shows the effect on each, if there is one. Gives whom it has struck.
  std::vector<Character*> StrikeAround(const Character& centre, float reach, float rate, prefab effect);

 private:
  float _strength = Param(0);
};

template <EBufType type>
using LegendOf = BuffOf<type, Buff_Legend>;

// A legendary option that has to rest between two uses. It begins by resting.
class Buff_LegendWithCoolDown : public Buff_Legend {
 public:
  // `delay_index`: which parameter has the seconds of rest.
  Buff_LegendWithCoolDown(const BuffOrigin& origin, size_t delay_index);
  void OnDestroy() override;

  void RestartCoolDown() { _remainTime = _delay; }

  const float _delay;
  float _remainTime;  // of the rest; it runs on below 0

 protected:
  void Update() override { _remainTime -= FrameTime(); }
};

// ---- Read when a hit is resolved ----

// Cancels a hit on its owner, while `_remainTime` is below 0.
struct Buff_Legend_ImmunePerTime final : BuffOf<EBufType::Legend_ImmunePerTime, Buff_LegendWithCoolDown> {
  explicit Buff_Legend_ImmunePerTime(const BuffOrigin& origin) : BuffOf(origin, 0) {}
};

// Lowers the pierce of hits on its owner.
struct Buff_Legend_ReducePieRate final : LegendOf<EBufType::Legend_ReducePieRate> {
  using BuffOf::BuffOf;
  const float _reduceRate = Strength();
};

// Hits harder while its owner is unhurt.
struct Buff_Legend_DamageWhenMaxHP final : LegendOf<EBufType::Legend_DamageWhenMaxHP> {
  using BuffOf::BuffOf;
  const float _dmgRate = Strength();
};

// Hits harder at elite monsters.
struct Buff_Legend_EliteMonDamageRate final : LegendOf<EBufType::Legend_EliteMonDamageRate> {
  using BuffOf::BuffOf;
  const float _dmgRate = Strength();
};

// Hits harder while its owner is wounded.
struct Buff_Legend_SkillPowerMyHpPer final : LegendOf<EBufType::Legend_SkillPowerMyHpPer> {
  using BuffOf::BuffOf;
  const float _dmgRate = Param(0);
  const float _hpPercent = Param(1);  // wounded is who has no more
};

// A default attack also takes a part of a monster's maximum HP, while `_remainTime` is below 0. Bosses are spared.
struct Buff_Legend_DamagePerHp final : BuffOf<EBufType::Legend_DamagePerHp, Buff_LegendWithCoolDown> {
  explicit Buff_Legend_DamagePerHp(const BuffOrigin& origin) : BuffOf(origin, 0) {}
  const float _dmgRate = Param(1);
};

// May throw crowd control back at its caster.
struct Buff_Legend_ReflexCC final : LegendOf<EBufType::Legend_ReflexCC> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
};

// ---- Read when a hit or a shot is launched ----

// A hit may roll its highest damage, while `_remainTime` is not above 0.
struct Buff_Legend_FixAttMax final : BuffOf<EBufType::Legend_FixAttMax, Buff_LegendWithCoolDown> {
  explicit Buff_Legend_FixAttMax(const BuffOrigin& origin) : BuffOf(origin, 1) {}
  const float _chance = Strength();
};

// Lengthens the reach of blows.
struct Buff_Legend_SkillRange final : LegendOf<EBufType::Legend_SkillRange> {
  using BuffOf::BuffOf;
  const float _rangeRate = Param(0);
};

// Lengthens the flight of shots.
struct Buff_Legend_ProjectileSkillRange final : LegendOf<EBufType::Legend_ProjectileSkillRange> {
  using BuffOf::BuffOf;
  const float _rangeRate = Param(0);
};

// The shot of a default attack may pass through whom it hits.
struct Buff_Legend_DefaultProjectileThrough final : LegendOf<EBufType::Legend_DefaultProjectileThrough> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
};

// ---- Read by the states of heroes and monsters ----

// A skill may be cast faster.
struct Buff_Legend_SkillAnimChance final : LegendOf<EBufType::Legend_SkillAnimChance> {
  using BuffOf::BuffOf;
  const float _chance = Param(0);
  const float _skillSpeed = Param(1);
};

// Dashes and leaps carry further.
struct Buff_Legend_MoveSkillDistance final : LegendOf<EBufType::Legend_MoveSkillDistance> {
  using BuffOf::BuffOf;
  const float _distanceRate = Strength();
};

// Monsters see its owner later.
struct Buff_Legend_EnemySight final : LegendOf<EBufType::Legend_EnemySight> {
  using BuffOf::BuffOf;
  const float _reduceDistance = Strength();
};

// Its owner rises from the dead with a blast.
struct Buff_Legend_DamageAndKnockbackWhenRevive final : LegendOf<EBufType::Legend_DamageAndKnockbackWhenRevive> {
  using BuffOf::BuffOf;
  // Hurts the monsters around the owner and throws them back. Call it when the owner has been revived.
  void Strike();

  const float _attRate = Strength();
  const float _distance = Param(1);  // to either side
};
