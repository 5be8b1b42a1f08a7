// What a skill's page tells the player is what its cast does.
#include "data/lookups/Skills.h"
#include "tests/game/hero/HeroTest.h"

namespace {

namespace Msg = ObserverSystem::Msg;

// How often a skill strikes each of those who stand around the hero, as its text says.
struct Reach {
  // The row of a level has the key skill + level - 1, so the levels of a skill follow one another
  // in the table.
  int32_t skill;  // its first level
  const char* text;
  // Blows expected on the foes at 3.25, 3.35 and 2.75, while the hero stands at 3 and looks right.
  int32_t nearest, next, behind;
};
const Reach kReaches[] = {
    {1001, "in front of you", 1, 1, 0},
    {1021, "all around you", 1, 1, 1},
    {1041, "one enemy far ahead", 1, 0, 0},
    {1061, "everybody near you", 1, 1, 1},
    {1071, "whoever stands on the crack", 1, 1, 0},
    {1091, "everybody in between", 1, 1, 0},
    {1101, "everybody along the way", 1, 1, 0},
    {2001, "everybody ahead", 1, 1, 0},
    {2031, "bursts on the first", 1, 1, 1},
    {2101, "whomever you pass", 1, 1, 0},
    {3031, "three times ahead", 3, 3, 0},
    {5001, "the enemy", 1, 0, 0},
    {21100, "everybody in front of you", 1, 1, 0},
    {21200, "in front of you", 1, 1, 0},
    {21300, "a shield", 0, 0, 0},
    {21400, "everybody around you four times", 4, 4, 4},
    {21500, "everybody near you", 1, 1, 1},
    {22100, "bursts on the first", 1, 1, 1},
    {22200, "around you", 1, 1, 1},
    {22300, "less damage for you", 0, 0, 0},
    {22400, "three times ahead", 3, 3, 0},
    {22500, "everybody near you", 1, 1, 1},
};

// A hero among foes who neither dodge nor ward anything off, and for whom every chance falls at one half.
struct SkillNumbers : HeroTest, ObserverSystem::Listener {
  struct Cast {
    std::map<const Character*, int32_t> blows;
    // The least starts at the largest number so that the first blow replaces it; a cast without
    // blows keeps it.
    int32_t least = std::numeric_limits<int32_t>::max(), most = 0;  // damage of a blow
    int32_t mana = 0;
    float cool_down = 0;  // seconds
  };

  SkillNumbers() {
    engine.random.Script({0.5});
    record().stat->strength = record().stat->intelligence = 100;
    // Has to follow the change of the two stats, so that the status takes them in.
    hero().OnChangedDbStat();
  }

  // The hero alone and by itself, at x = 3.
  void SetStage() {
    MonsterManager::Instance()->Clear();
    // Place and direction are set only after this second, so that nothing still running can move
    // the hero away from them.
    Pass(1);
    hero().pBuffs().Clear();
    status().SetSheld(HeroStatus::EShieldType::Shield, 0, 0);
    hero().SetPos(3, room().GetPos_Bottom());
    hero().SetDirection(1);
  }
  Monster& FoeAt(float at) {
    Monster& foe = DummyAt(at);
    MonsterStatus& numbers = foe.pStatus();
    numbers._def_phy = numbers._def_mag = 0;
    numbers._cri_dod_chance = numbers._resistLukCri = 99;
    return foe;
  }

  // A blow is told in two messages: OnSkillHit comes first and notes target and health, OnDamaged
  // follows and is compared with that note. The check rests on the game sending them in this
  // order.
  void OnEvent(const Msg::Base& msg) override {
    if (msg._type == EType::OnSkillHit) {
      if (msg.As<Msg::OnSkillHit>()._caster != &hero()) return;
      struck = msg.As<Msg::OnSkillHit>()._target;
      hp_before = struck->pStatus()._hp;
      ++cast.blows[struck];
      return;
    }
    const auto& blow = msg.As<Msg::OnDamaged>();
    // The note is used up at once. Damage without a hit just before it, or on somebody else than
    // was struck, is not counted as a blow of the cast.
    if (std::exchange(struck, nullptr) != blow._target) return;
    cast.least = std::min(cast.least, blow._damage);
    cast.most = std::max(cast.most, blow._damage);
    EXPECT_EQ(hp_before - blow._target->pStatus()._hp, blow._damage) << "told otherwise than done";
    // The buffs must be on the target by the time OnDamaged is sent. They are checked at the first
    // blow only, when their remaining time is still the full one.
    if (cast.blows[blow._target] == 1) CheckHitBuffs(*blow._target);
  }

  void CheckHitBuffs(const Character& target) const {
    using enum EBufType;
    const std::array parameters{&row->_hit0_p, &row->_hit1_p, &row->_hit2_p};
    for (size_t i = 0; i < parameters.size(); ++i) {
      const EBufType type = row->_hit_buf[i];
      // The first parameter is the chance, the second the seconds. As every throw gives 0.5, a
      // chance of 0.3 is skipped and one of 0.5 must have worked. The three types that move the
      // target are left out.
      if (type == None || type == Airborne || type == Grab || type == Knockback || (*parameters[i])[0] < 0.5f) continue;
      const Buff* buff = target.pBuffs().GetBuff(type);
      ASSERT_TRUE(buff) << EnumName(type);
      EXPECT_NEAR(buff->pRemainTime(), (*parameters[i])[1], 0.001f) << EnumName(type);
    }
  }

  Cast Play(int32_t key) {
    row = Table_Skill_Active::GetItem(key);
    cast = {};
    status().MaxMp();
    const auto skill = std::make_shared<SkillInfo>(key);
    // Listening only during the cast keeps the setting of the stage out of the counts. The row has
    // to be set before, since CheckHitBuffs reads it while the messages come in.
    for (const EType type : {EType::OnSkillHit, EType::OnDamaged}) ObserverSystem::Handler::RegListner(this, type);
    hero().SkillProcess(skill);
    Pass(kFrame);
    // Read after a single frame, when the mana is spent and the cool-down still equals that of the
    // row.
    cast.mana = status().pMpMax_Calculated() - status()._mp;
    cast.cool_down = skill->_remainTime;
    PassUntilIdle();
    // Leaves time for blows that land after the hero is idle again.
    Pass(1.5f);
    ObserverSystem::Handler::RemoveListner(this);
    return cast;
  }

  const Table_Skill_Active::Values* row = nullptr;
  Cast cast;
  Character* struck = nullptr;
  int32_t hp_before = 0;
};

TEST_F(SkillNumbers, ACastDoesWhatItsPageSays) {
  for (const Reach& reach : kReaches) {
    for (const int32_t level : {1, kSkillLevels}) {
      SCOPED_TRACE(std::to_string(reach.skill) + ", level " + std::to_string(level) + ": " + reach.text);
      SetStage();
      const Monster &nearest = FoeAt(3.25f), &next = FoeAt(3.35f), &behind = FoeAt(2.75f), &far = FoeAt(6.5f);

      const int32_t key = reach.skill + level - 1;
      int32_t least = 0, most = 0;
      SkillInfo::CalculateDamage(&status(), Table_Skill_Active::GetItem(key), least, most);
      // Not const, because asking for the blows on a foe who was never struck adds a zero for it.
      Cast done = Play(key);
      EXPECT_EQ(done.blows[&nearest], reach.nearest);
      EXPECT_EQ(done.blows[&next], reach.next);
      EXPECT_EQ(done.blows[&behind], reach.behind);
      EXPECT_EQ(done.blows[&far], 0);
      if (reach.nearest > 0) {
        EXPECT_GE(done.least, least);
        EXPECT_LE(done.most, most + FloorToInt(row->_att_tot) + 1);
      }
      EXPECT_EQ(done.mana, row->_need_mana);
      EXPECT_FLOAT_EQ(done.cool_down, row->_cooltime);
    }
  }
}

// What changes the numbers of a skill, and by which factor.
struct Influence {
  const char* name;
  void (*act)(SkillNumbers& test);
  // A factor left at 1 is checked too: the influence must not touch that number.
  float damage = 1, mana = 1, cool_down = 1;
};
#define ACT []([[maybe_unused]] SkillNumbers & test)
#define OPTION(kind, thousandths)                                                          \
  ACT {                                                                                    \
    test.status().SetOption(EquipInfo(HeroTest::kSword),                                   \
                            EquipOption(0, EEquipOption::kind, thousandths, thousandths)); \
  }
// Variadic, because the commas within a braced list would otherwise split it into several macro
// arguments.
#define BUFF(type, ...) \
  ACT { test.buffs().Add({}, EBufType::type, __VA_ARGS__, &test.hero()); }
const Influence kInfluences[] = {
    {.name = "a ring against waiting", .act = OPTION(ReduceSTimeRate, 200), .cool_down = 0.8f},
    {.name = "a ring that saves mana", .act = OPTION(ReduceSMpRate, 250), .mana = 0.75f},
    {.name = "a weakened arm", .act = BUFF(Df_PhyAttRate, {1, 9, 0.5f}), .damage = 0.5f},
    {.name = "a perk for skills", .act = BUFF(Perk_08_Strength_1_0, {0.5f}), .damage = 1.5f},
    {.name = "a perk that hurries a cast", .act = BUFF(Perk_03_Empress_2_0, {0.25f, 0, 0, 1}), .cool_down = 0.75f},
    {.name = "a perk that makes a cast cheap", .act = BUFF(Perk_03_Empress_2_1, {0.5f, 0, 0, 1}), .mana = 0.5f},
};

TEST_F(SkillNumbers, WhatHelpsHelps) {
  const auto cast_under = [this](void (*act)(SkillNumbers&)) {
    SetStage();
    // The order counts: the status is renewed first, then a fixed attack takes away the spread,
    // and the influence acts last upon these numbers.
    hero().RefreshStatus();
    status()._att_min_phy = status()._att_max_phy = 100'000;
    FoeAt(3.25f);
    act(*this);
    return Play(1001);
  };
  const Cast plain = cast_under(ACT{});
  for (const Influence& influence : kInfluences) {
    SCOPED_TRACE(influence.name);
    const Cast changed = cast_under(influence.act);
    EXPECT_NEAR(static_cast<float>(changed.most) / static_cast<float>(plain.most), influence.damage, 0.01f);
    // Both are converted before dividing; as whole numbers 3 / 4 would be 0.
    EXPECT_FLOAT_EQ(static_cast<float>(changed.mana) / static_cast<float>(plain.mana), influence.mana);
    EXPECT_FLOAT_EQ(changed.cool_down / plain.cool_down, influence.cool_down);
  }
}

}  // namespace
