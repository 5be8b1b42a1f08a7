// What monsters and bosses are born with.
#include "core/AtStart.h"
#include "core/Messages.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/passives/PassiveBuffs.h"

using namespace BuffActions;
using namespace ObserverSystem;

namespace {

using Ailments = std::vector<EBufType>;

// Makes a boss immune to some ailments, and hardy against the rest, for its whole life. It leaves the list at once.
class Buff_BossNature : public LastingBuff {
 public:
  // Each immunity goes to the owner as a buff of its own, so it doesn't hang on this one staying
  // in the list. An empty list adds none, and the boss still gets the two reductions below.
  Buff_BossNature(const BuffOrigin& origin, const Ailments& immuneTo) : LastingBuff(origin) {
    for (const EBufType ailment : immuneTo) _owner.Add({}, Buff_Creator::ImmunityAgainst(ailment), {}, pCaster());
    // These are written straight into the status and not through `Share`, since this buff ends in
    // OnAdd and the numbers have to outlast it. They are set, not added, so they replace what
    // stood there.
    _status._reduce_dot_dmg_rate = 0.9f;
    _status._reduce_CC = 0.7f;
  }
  // A subclass inherits this end. Its lasting changes therefore belong in its constructor, unless
  // it overrides OnAdd and stays.
  void OnAdd() override { End(); }
};

// The giant rat also strikes faster.
class Buff_Ps_GiantRat final : public Buff_BossNature {
 public:
  explicit Buff_Ps_GiantRat(const BuffOrigin& origin) : Buff_BossNature(origin, {EBufType::Horror}) {
    // Added on top of the present rate, and done here because the inherited OnAdd ends the buff
    // before any update could do it.
    _status._skill_anim_speed_rate += 1.5f;
  }
};

// The puma knight's nature stays in the list, and speeds it up for each tenth of its hit points that it lacks.
class Buff_Ps_PumaKnight final : public Buff_BossNature {
 public:
  explicit Buff_Ps_PumaKnight(const BuffOrigin& origin) : Buff_BossNature(origin, {EBufType::Slow}) {}
  // Being empty is the point: without this override the inherited OnAdd would end the buff, and
  // Update could not follow the hit points.
  void OnAdd() override {}

 private:
  void Update() override {
    // The tenths are not rounded, so the bonus grows smoothly. At 75% of its hit points the knight
    // lacks 2.5 tenths, which gives 0.125 of walking speed and 0.1625 of skill speed; at full
    // health both are 0.
    const float tenths = (1 - _status.pHpPercent()) / 0.1f;
    Share(&CharacterStatus::_move_speed_rate, tenths * 0.05f);
    Share(&CharacterStatus::_skill_anim_speed_rate, tenths * 0.065f);
  }
};

// Heals its owner now and then, while it is low.
class Buff_Ps_Heal final : public Buff {
 public:
  explicit Buff_Ps_Heal(const BuffOrigin& origin) : Buff(origin) { _isRemoveWhenOwnerDied = false; }

  bool Tick() override {
    if (Owner().IsDied_EnterPortal()) return true;
    _curTime += FrameTime();
    // Time is counted while the owner is healthy, too. With a wait of 5 seconds, an owner that
    // first drops low after 8 is healed at once, and then not again until more than 5 seconds have
    // passed. Exactly at the threshold it gets nothing.
    if (_curTime <= _maxTime || _status.pHpPercent() >= _conditionPercent) return false;
    _curTime = 0;
    PlaySfx_Activate();
    // The amount is a part of the maximum, not of what is left, so each heal is equally large
    // while the maximum stays the same.
    const int32_t hp = PartOf(_status.pHpMax_Calculated(), _addHpRate);
    _status.AddHp(hp);
    Owner().ShowText(ECharacTextType::Hp, std::to_string(hp), kHealTextSeconds);
    return false;
  }

 private:
  const float _conditionPercent = Param(0);  // low is below this part of its maximum
  const float _addHpRate = Param(1);
  const float _maxTime = Param(2);  // seconds between two heals
  float _curTime = 0;
};

// Returns the part of each hit that parameter 0 names, at least 1.
class Buff_Ps_ReflexDmg final : public LastingBuff {
 public:
  explicit Buff_Ps_ReflexDmg(const BuffOrigin& origin) : LastingBuff(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    const auto& hit = msg.As<Msg::OnDamaged>();
    // The message also tells of hits on others. What follows uses `_attacker` without a test of
    // its own, so this check has to come first.
    if (!IsHitOn(hit, Owner())) return;
    // With a part of 0.25, a hit of 200 returns 50, and a hit of 2 still returns 1.
    const int32_t damage = std::max(PartOf(hit._damage, Param(0)), 1);
    hit._attacker->Damage(damage);
    hit._attacker->ShowText(DamageText(*hit._attacker), std::to_string(damage));
  }
};

}  // namespace

// The bosses in the table share one class and differ only in the list that is handed to its
// constructor. The rat and the puma knight bring their own lists, so they are registered without
// one.
AT_START {
  using enum EBufType;
  const std::pair<EBufType, Ailments> natures[] = {
      {Ps_Spider,
       {Stun, Knockback, Grab, Airborne, Horror, Freeze, Electric, Slow, StringTrap, Polymorph, Silence, Blind,
        Restraint, Fascination}},
      {Ps_Nagaraja, {Electric}},
      {Ps_Chimera, {Airborne, Knockback, Grab, Horror, Slow, StringTrap, Restraint}},
      {Ps_MiraBlood, {Knockback, Grab, Horror, Electric, Slow, Polymorph, Silence, Blind}},
      {Ps_SkeletonKing, {Stun, Knockback, Grab, Airborne, Freeze, Horror, Electric, Slow, Polymorph, Silence, Blind}},
      {Ps_BigRat, {}},
      {Ps_BigBat, {Blind}},
      {Ps_KoboldWarrior, {Burn}},
      {Ps_Fascinator, {Polymorph, Silence, Fascination}},
      {Ps_BigEye, {Grab, Airborne, Knockback, Horror, Slow, StringTrap, Polymorph, Silence, Blind, Restraint}},
      {Ps_BigMouth,
       {Blood, Poison, Burn, Knockback, Grab, Airborne, Horror, Slow, StringTrap, Polymorph, Silence, Blind,
        Restraint}},
      {Ps_Observer, {Poison, Airborne, Electric, Blind, Silence, Fascination}},
      {Ps_Assassin, {Polymorph, Silence}},
      {Ps_BigJelly, {Blood, Burn, Poison, Electric, Silence}},
      {Ps_GoblinShaman, {}},
      {Ps_Creationist, {}},
      {Ps_BigGolem, {Blood, Poison, Burn, Stun, Horror, Freeze, Electric, Polymorph, Silence, Blind, Fascination}},
      {Ps_Vanguard, {Blood, Poison, Burn, Horror}},
      {Ps_MedianArmy, {Blood, Poison, Horror, Freeze}},
      {Ps_RearTroop, {Blood, Poison, Horror, Electric}},
      {Ps_Librarian, {Blood, Poison, Burn, Polymorph, Blind}},
      {Ps_GhostLady,
       {Blood, Poison, Burn, Stun, Airborne, Grab, Knockback, Horror, Freeze, Electric, Slow, StringTrap, Polymorph,
        Silence, Blind, Fascination, Restraint}},
      {Ps_DarkKnightKing, {Knockback, Horror, Polymorph, Silence, Blind}},
  };
  for (const auto& [type, immuneTo] : natures) Buff_Creator::Register<Buff_BossNature>(type, immuneTo);
  Buff_Creator::Register<Buff_Ps_GiantRat>(Ps_GiantRat);
  Buff_Creator::Register<Buff_Ps_PumaKnight>(Ps_PumaKnight);

  Buff_Creator::RegisterEach<Buff_Ps_Revive, Buff_Ps_Divide, Buff_Ps_Resist_Blood>();
  Buff_Creator::Register<Buff_Ps_Heal>(Ps_Heal);
  Buff_Creator::Register<Buff_Ps_ReflexDmg>(Ps_ReflexDmg);
}
