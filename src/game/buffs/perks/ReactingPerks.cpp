// The perks that answer what happens in a fight.
#include "core/AtStart.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/hits/Blow.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/monsters/Monster.h"
#include "game/party/Together.h"

using namespace BuffActions;
using namespace ObserverSystem;

namespace {

// A message may come without a skill; that counts as not learned.
bool IsLearnedSkill(const SkillInfo* skill) { return skill && !skill->IsDefaultSkill(); }

// ---- Bonuses that grow until they have paid off ----

class Buff_PerkGrowing : public Buff_Perk {
 protected:
  // Both messages arrive in the same React, so a subclass has to tell them apart by `_type`.
  Buff_PerkGrowing(const BuffOrigin& origin, StatField field, EType grows, EType ends)
      : Buff_Perk(origin), _field(field) {
    Listen(grows);
    Listen(ends);
  }
  void Grow() {
    // `Share` replaces this buff's former share, so the old one is read back and added. With a
    // value of 0.05, three calls give 0.05, 0.10 and 0.15. Nothing here caps the sum.
    Share(_field, ShareOf(_field) + _value);
    _isShowBuffIcon = true;
  }
  void Drop() {
    // The share goes to 0 but the perk stays, ready to grow again.
    Share(_field, 0);
    _isShowBuffIcon = false;
  }

 private:
  const StatField _field;
};

// Each default attack makes a critical hit likelier, until one lands.
class Buff_Perk_00_Fool_1_0 final : public Buff_PerkGrowing {
 public:
  explicit Buff_Perk_00_Fool_1_0(const BuffOrigin& origin)
      : Buff_PerkGrowing(origin, &HeroStatus::_cri_chance, EType::OnPlayerSkill, EType::OnPlayerSkillCri) {}

 private:
  void React(const Msg::Base& msg) override {
    // The type is tested first, because the cast below fits only the other message. A critical hit
    // ends the bonus without a look at which skill dealt it.
    if (msg._type == EType::OnPlayerSkillCri) return Drop();
    const SkillInfo* skill = msg.As<Msg::OnPlayerSkill>()._skillInfo;
    // Learned skills leave the bonus as it is.
    if (skill && skill->IsDefaultSkill()) Grow();
  }
};

// Each wound makes a dodge likelier, until one succeeds.
class Buff_Perk_00_Fool_1_1 final : public Buff_PerkGrowing {
 public:
  explicit Buff_Perk_00_Fool_1_1(const BuffOrigin& origin)
      : Buff_PerkGrowing(origin, &HeroStatus::_dod_chance, EType::OnPlayerDamaged, EType::OnCharacterDodge) {}

 private:
  void React(const Msg::Base& msg) override {
    if (msg._type == EType::OnPlayerDamaged) return Grow();
    const auto& dodge = msg.As<Msg::OnCharacterDodge>();
    // The message can be about another character or another kind of dodge, and neither may use up
    // the bonus.
    if (dodge._dodgeType == EDodgeType::Dodge && dodge._target == &Owner()) Drop();
  }
};

// ---- Bonuses that last for a while from the last time that they were set off ----

class Buff_PerkForAWhile : public Buff_Perk {
 protected:
  // The subclass names the number to raise and the message that sets it off; the length comes from
  // parameter 3.
  Buff_PerkForAWhile(const BuffOrigin& origin, StatField field, EType trigger) : Buff_Perk(origin), _field(field) {
    Listen(trigger);
  }
  bool IsActing() const { return _isApplied; }
  // The amount replaces the last one, and the time starts afresh. With 3 seconds, triggers at
  // second 0 and second 2 give one bonus that ends at second 5.
  void Act(float amount) {
    Share(_field, amount);
    _isApplied = true;
    _remainTime = _time;
  }
  // Called after the share has been withdrawn, for a subclass that keeps a state of its own.
  virtual void OnRunOut() {}

 private:
  void Update() override {
    // Beyond this line the bonus is over. The icon is put out for all subclasses, though only some
    // of them light it.
    if (!RunsOut(_isApplied, _remainTime)) return;
    Share(_field, 0);
    _isShowBuffIcon = false;
    OnRunOut();
  }

  const StatField _field;
  const float _time = Param(3);  // seconds
  bool _isApplied = false;
  float _remainTime = 0;
};

// Its hero walks faster after each skill that is no default attack.
class Buff_Perk_00_Fool_2_0 final : public Buff_PerkForAWhile {
 public:
  explicit Buff_Perk_00_Fool_2_0(const BuffOrigin& origin)
      : Buff_PerkForAWhile(origin, &HeroStatus::_move_speed_rate, EType::OnPlayerSkillEnded) {}

 private:
  void React(const Msg::Base& msg) override {
    if (!IsLearnedSkill(msg.As<Msg::OnPlayerSkillEnded>()._skillInfo)) return;
    // The icon is lit here and not in `Act`, which also serves perks that show none.
    _isShowBuffIcon = true;
    Act(_value);
  }
};

// Its hero takes less damage after each such skill.
class Buff_Perk_05_Hierophant_2_0 final : public Buff_PerkForAWhile {
 public:
  explicit Buff_Perk_05_Hierophant_2_0(const BuffOrigin& origin)
      : Buff_PerkForAWhile(origin, &HeroStatus::_reduce_dmg_rate, EType::OnPlayerSkillEnded) {}

 private:
  void React(const Msg::Base& msg) override {
    if (!IsLearnedSkill(msg.As<Msg::OnPlayerSkillEnded>()._skillInfo)) return;
    // This has to be asked before `Act`, which sets the flag. The effect then marks only the start
    // of the protection and not each renewal.
    if (!IsActing()) ShowEffectOnce_Local(0);
    Act(_value);
  }
};

// Default attacks come faster after a monster has dodged one.
class Buff_PerkAfterMiss final : public Buff_PerkForAWhile {
 public:
  explicit Buff_PerkAfterMiss(const BuffOrigin& origin)
      : Buff_PerkForAWhile(origin, &HeroStatus::_default_skill_speed, EType::OnMonsterDodgedDefaultSkill) {}

 private:
  // The message itself is the whole condition, so nothing in it is read.
  void React(const Msg::Base&) override {
    ShowEffectOnce_Local(0);
    _isShowBuffIcon = true;
    Act(_value);
  }
};

// Each kill adds its value once more, up to a limit. All of it ends together.
class Buff_PerkAfterKill final : public Buff_PerkForAWhile {
 public:
  // The field comes from the registration, so one class serves both physical and magical attack.
  Buff_PerkAfterKill(const BuffOrigin& origin, StatField field)
      : Buff_PerkForAWhile(origin, field, EType::OnCharacterKill) {}

 private:
  void React(const Msg::Base& msg) override {
    // Other characters' kills are reported as well, and a dead owner gains nothing from its own.
    if (msg.As<Msg::OnCharacterKill>()._attack != &Owner() || Owner().IsDied_EnterPortal()) return;
    if (_stacks < _count_max) ++_stacks;
    // The whole sum is shared each time, as `Share` replaces. With a value of 0.1 and a limit of
    // 3, four kills give 0.1, 0.2, 0.3 and 0.3; the fourth still restarts the time.
    Act(_value * static_cast<float>(_stacks));
  }
  // Without this, the first kill after a pause would carry on from the old stacks and not from
  // one.
  void OnRunOut() override { _stacks = 0; }

  const int32_t _count_max = WholeParam(1);
  int32_t _stacks = 0;
};

// ---- Deeds ----

// Restores something to its hero on every so many casts.
class Buff_PerkRestoring : public Buff_PerkCastCounter {
 public:
  explicit Buff_PerkRestoring(const BuffOrigin& origin) : Buff_PerkCastCounter(origin) {
    // Without a hero the perk never hears of a cast, which is why `Restore` may use `_hero`
    // unchecked.
    if (_hero) Listen(EType::OnPlayerSkill);
  }

 private:
  virtual void Restore() = 0;
  void React(const Msg::Base& msg) override {
    // The stage message goes to the base class, which resets the count.
    if (msg._type != EType::OnPlayerSkill) return Buff_PerkCastCounter::React(msg);
    // The order matters: a default attack stops at the first test and is never counted.
    if (!IsLearnedSkill(msg.As<Msg::OnPlayerSkill>()._skillInfo) || !CountCast()) return;
    // The count has already begun anew here, so a dead owner loses this turn and doesn't save it
    // up.
    if (Owner().IsDied_EnterPortal()) return;  // the casts of an opponent count, too
    Restore();
    ShowEffectOnce_Local(0);
  }
};

struct Buff_Perk_02_Priestess_2_0 final : Buff_PerkRestoring {
  using Buff_PerkRestoring::Buff_PerkRestoring;
  // With a value of 0.25 and a maximum of 400, this gives 100 HP.
  void Restore() override { Together::GiveHp(Owner(), PartOf(_hero->pHpMax_Calculated(), _value)); }
};

struct Buff_Perk_02_Priestess_2_1 final : Buff_PerkRestoring {
  using Buff_PerkRestoring::Buff_PerkRestoring;
  void Restore() override { _hero->AddMp(PartOf(_hero->pMpMax_Calculated(), _value)); }
};

// May return the whole damage of a hit.
class Buff_Perk_16_Tower_2_0 final : public Buff_PerkWithChance {
 public:
  explicit Buff_Perk_16_Tower_2_0(const BuffOrigin& origin) : Buff_PerkWithChance(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    const auto& hit = msg.As<Msg::OnDamaged>();
    // The chance is rolled last, so only hits on the owner cost a roll.
    if (!IsHitOn(hit, Owner()) || !Utils::IsSuccessInChance(_chance)) return;
    Owner().ShowText_Type1(ECharacTextType::Reflex);
    // Unlike the monsters' reflection, this takes the damage as it is, with no part and no
    // minimum.
    Together::Hurt(*hit._attacker, hit._damage, {DamageText(*hit._attacker)});
  }
};

// May strike back after a dodge.
class Buff_Perk_17_Star_1_1 final : public Buff_PerkWithChance {
 public:
  explicit Buff_Perk_17_Star_1_1(const BuffOrigin& origin) : Buff_PerkWithChance(origin) {
    Listen(EType::OnCharacterDodge);
  }

 private:
  void React(const Msg::Base& msg) override {
    const auto& dodge = msg.As<Msg::OnCharacterDodge>();
    Character* attacker = dodge._attacker;
    // A dodge may come without an attacker, and one that has died in the meantime is left alone.
    if (dodge._target != &Owner() || !attacker || attacker->IsDied_EnterPortal()) return;
    if (!Utils::IsSuccessInChance(_chance)) return;
    Owner().ShowText_Type1(ECharacTextType::Perfect);
    // Only x counts, and the sign tells the side: with the owner at 2 and the attacker at 5 it is
    // -3.
    const float direction = Owner().GetPosV2().x - attacker->GetPosV2().x;
    // The damage is rolled from the owner's own numbers, not taken from the attack that was
    // dodged.
    Together::Hurt(*attacker, RollAttack(_status),
                   {ECharacTextType::MonsterDamage, Character::kDamageTextSeconds, direction});
  }
};

// May kill a monster that hits its hero, unless that is a boss.
class Buff_Perk_17_Star_2_1 final : public Buff_PerkWithChance {
 public:
  explicit Buff_Perk_17_Star_2_1(const BuffOrigin& origin) : Buff_PerkWithChance(origin) { Listen(EType::OnDamaged); }

 private:
  void React(const Msg::Base& msg) override {
    const auto& hit = msg.As<Msg::OnDamaged>();
    // Null if the hit was on someone else or if the attacker is no monster, so another player
    // can't be killed this way.
    auto* monster = IsHitOn(hit, Owner()) ? dynamic_cast<Monster*>(hit._attacker) : nullptr;
    if (!monster || monster->pIsBoss() || !Utils::IsSuccessInChance(_chance)) return;
    // Text, sound and effect are all started before the kill, while the monster is still there to
    // show them on.
    monster->ShowText_Type1(ECharacTextType::InstanceKill);
    Together::PlaySound(DrawCry(true), Blow::kVoiceVolume);
    Together::ShowEffect(*monster, prefab::MonsterExplosion_Red);
    monster->Kill(true);
  }
};

}  // namespace

// Two types share `Buff_PerkAfterMiss` unchanged, and the two kill perks differ only in the field
// that is passed along.
AT_START {
  using enum EBufType;
  Buff_Creator::Register<Buff_Perk_00_Fool_1_0>(Perk_00_Fool_1_0);
  Buff_Creator::Register<Buff_Perk_00_Fool_1_1>(Perk_00_Fool_1_1);
  Buff_Creator::Register<Buff_Perk_00_Fool_2_0>(Perk_00_Fool_2_0);
  Buff_Creator::Register<Buff_Perk_05_Hierophant_2_0>(Perk_05_Hierophant_2_0);
  Buff_Creator::Register<Buff_PerkAfterMiss>(Perk_04_Emperor_2_1);
  Buff_Creator::Register<Buff_PerkAfterMiss>(Perk_07_Chariot_1_1);
  Buff_Creator::Register<Buff_PerkAfterKill>(Perk_15_Devil_2_0, &HeroStatus::_att_rate_phy);
  Buff_Creator::Register<Buff_PerkAfterKill>(Perk_15_Devil_2_1, &HeroStatus::_att_rate_mag);
  Buff_Creator::Register<Buff_Perk_02_Priestess_2_0>(Perk_02_Priestess_2_0);
  Buff_Creator::Register<Buff_Perk_02_Priestess_2_1>(Perk_02_Priestess_2_1);
  Buff_Creator::Register<Buff_Perk_16_Tower_2_0>(Perk_16_Tower_2_0);
  Buff_Creator::Register<Buff_Perk_17_Star_1_1>(Perk_17_Star_1_1);
  Buff_Creator::Register<Buff_Perk_17_Star_2_1>(Perk_17_Star_2_1);
}
