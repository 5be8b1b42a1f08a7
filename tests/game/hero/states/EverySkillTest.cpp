/*
 * Casts each hero skill of the active skill table, up to the first that fails, at 30 and at 60
 * frames a second, and holds what is seen against the skill's row. For every row the stage is set
 * anew, the cast is played frame by frame into a record, and movement, buffs, mana and the hit are
 * compared with it. Then the test waits until the effects have gone, because one hero and one
 * target serve all casts.
 */
#include "engine/core/Log.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/motion/SkillAnimation.h"
#include "tests/game/hero/HeroTest.h"

namespace {

using ActiveSkill = Table_Skill_Active::Values;

struct EverySkill : HeroTest, testing::WithParamInterface<int> {
  static constexpr int32_t kFirstMonsterSkill = 100000;
  static constexpr float kStartX = 2;

  // What was seen of one cast.
  struct Cast {
    float seconds = 0, furthest = 0;
    std::set<EBufType> buffs;
    bool has_summoned = false;
  };

  // The hero is wounded and ill, so that there is something to heal and to cure.
  void SetStage(const ActiveSkill& skill) {
    for (Character* fighter : std::initializer_list<Character*>{&hero(), &target}) {
      fighter->pBuffs().Clear();
      fighter->StopAirborne();
    }
    ColliderEntityManager::Instance()->DespawnAll();
    target.ChangeStateWaiting(true);
    // The target stands within the skill's range but at most 0.6 away: a range of 0.4 puts it at
    // 2.4, a range of 3 at 2.6.
    target.SetPos(kStartX + std::min(skill._range, 0.6f), room().GetPos_Bottom());
    target.pStatus().MaxHp();
    hero().SetPos(kStartX, room().GetPos_Bottom());
    status().SetSheld(HeroStatus::EShieldType::Shield, 0, 0);
    status().SetHp(status().pHpMax_Calculated() / 2);
    status().MaxMp();
    buffs().Add({}, EBufType::Blind, {60, 0, 0}, &target);
  }

  Cast Play(const ActiveSkill& skill) {
    Cast seen;
    hero().SkillProcess(std::make_shared<SkillInfo>(skill._key));
    do {
      engine.Advance(frame);
      seen.seconds += engine.clock.frame_time;
      seen.furthest = std::max(seen.furthest, x() - kStartX);
      // Looked at in each frame, because a buff may have run out by the time the hero is idle.
      for (const EBufType type : skill._self_buf)
        if (buffs().HasBuff(type)) seen.buffs.insert(type);
      seen.has_summoned |= !ColliderEntityManager::Instance()->pEntities().empty();
    } while ((!hero().IsIdle() || !ProjectileManager::Instance()->pProjectiles().empty()) && seen.seconds < 6);
    return seen;
  }

  void ExpectMovement(const ActiveSkill& skill, const Cast& seen) {
    if (skill._self_buf[0] == EBufType::Acrobatics) {
      EXPECT_NEAR(seen.furthest, skill._self0_p[0], 0.001);
      EXPECT_FLOAT_EQ(x(), kStartX);
      return;
    }
    // The expected way is speed times duration, summed over the animations. A single one with
    // speed 0.5 and 0.4 seconds gives 0.2, and at 30 frames its slack of two frames is 0.5 * 2 /
    // 30, about 0.033, plus 0.001.
    float way = 0, slack = 0.001f;
    for (size_t i = 0; SkillAnimation::Has(skill, i); ++i) {
      way += skill._ani_move[i] * hero().pAnimator()->skeleton().Data().animations.at(skill._ani[i]).duration;
      slack += std::abs(skill._ani_move[i]) * 2 * frame;
    }
    // A weapon may hurry a default attack to twice its speed.
    EXPECT_GE(x() - kStartX, (SkillInfo::IsDefaultSkill(skill._key) ? way / 2 : way) - slack);
    EXPECT_LE(x() - kStartX, way + slack);
  }

  void ExpectSelfBuffs(const ActiveSkill& skill, const Cast& seen) {
    for (const EBufType type : skill._self_buf) {
      if (type == EBufType::Heal_Immediately)
        EXPECT_GT(status().pHpPercent(), 0.55f);
      else if (type == EBufType::RemoveDebuff)
        EXPECT_FALSE(buffs().HasDebuff());
      else if (type != EBufType::None && type != EBufType::Acrobatics)
        EXPECT_TRUE(seen.buffs.contains(type) || seen.has_summoned) << EnumName(type);
      else
        continue;
    }
  }

  void ExpectNothingLeft() {
    buffs().Clear();
    ColliderEntityManager::Instance()->DespawnAll();
    // Asking also acts: it strips the target's buffs and sends it back to waiting, so that its own
    // effects do not hold up the count.
    const auto is_over = [&] {
      target.pBuffs().Clear();
      target.ChangeStateWaiting(true);
      return engine.FindAll<engine::ParticleSystem>().size() <= scenery;
    };
    for (int quarter = 0; quarter < 24 && !is_over(); ++quarter) engine.Advance(0.25);
    EXPECT_TRUE(is_over()) << "an effect has not gone back to its pool";
    EXPECT_TRUE(hero().IsIdle());
    EXPECT_EQ(hero().pAnimator()->skeleton().color.a, 1);
  }

  const float frame = 1.0f / static_cast<float>(GetParam());
  Monster& target = DummyAt(3);
  // Must stay below target: members are initialised in the order of declaration, so the count
  // includes any particle systems that came with the dummy.
  const size_t scenery = engine.FindAll<engine::ParticleSystem>().size();
};

TEST_P(EverySkill, DoesWhatItsRowSaysAndLeavesTheHeroFree) {
  const engine::LogCapture log;
  Heard ended{EType::OnPlayerSkillEnded};
  size_t casts = 0;
  for (const ActiveSkill* skill : Table_Skill_Active::_list) {
    if (skill->_key >= kFirstMonsterSkill) continue;
    SCOPED_TRACE(skill->_key);
    SetStage(*skill);
    const Cast seen = Play(*skill);
    // A cast that is still running after Play's six seconds ends the whole test here.
    ASSERT_TRUE(hero().IsIdle());
    EXPECT_EQ(ended.size(), ++casts);
    EXPECT_EQ(status()._mp, status().pMpMax_Calculated() - skill->_need_mana);
    ExpectMovement(*skill, seen);
    ExpectSelfBuffs(*skill, seen);
    if (skill->_att_type != EAttType::None) {
      EXPECT_TRUE(PassUntil([&] { return !target.pStatus().pIsHpMax(); }, 1)) << "the target was not hit";
    }
    ExpectNothingLeft();
    // What a failed cast left behind could spoil the results of the skills after it.
    if (HasFailure()) break;
  }
  EXPECT_GT(casts, 100u);
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(FramesASecond, EverySkill, testing::Values(30, 60));

}  // namespace
