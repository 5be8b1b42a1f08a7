/*
 * Drives the hero through walking, attacking, casting and being hurt, and checks the state, place,
 * health and mana that result. A test gives the hero an order, lets frames pass and then compares,
 * since a move or a cast begins in a frame after the press. The expected places are worked out
 * from the hero's start at x = 2, the walls of the room and half the width of the body.
 */
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/hero/states/PlayerState_Die.h"
#include "game/hero/states/PlayerState_Skill.h"
#include "tests/game/hero/HeroTest.h"

namespace {

using enum EPlayerState;
constexpr int32_t kCleave = 1001, kHeal = 3001, kThrow = 5001;

struct Fighting : HeroTest {
  int32_t CastingKey() { return static_cast<PlayerState_Skill*>(hero().pFsm().GetState(Skill))->GetSkillKey(); }
  float HalfBody() const { return hero().pBox_Body().max_x; }
  // Something in the way, from x - 0.1 to x + 0.1.
  void BarAt(float at) {
    // The box is relative to the entity, so a bar at 3.2 begins at 3.1. It is set to stop the
    // player only.
    auto& bar = ColliderEntityManager::Instance()->Spawn<ColliderEntity_Obstacle>(EEntityType::Monster);
    bar.Init(0, {at, room().GetPos_Bottom()}, prefab{});
    bar.SetBox("Body", {-0.1f, 0, 0.1f, 1});
    bar.SetImpassableEntityTypes({EEntityType::Player});
  }
};

TEST_F(Fighting, APressMovesItInTheNextFrameAndAWallStopsIt) {
  hero().ChangeMoveType(EMoveType::Left);
  Pass(kFrame);
  EXPECT_FLOAT_EQ(x(), 2 - status().pMoveSpeed_Calculated() * kFrame);
  EXPECT_EQ(hero().GetDirection(), -1);
  Pass(5);
  EXPECT_FLOAT_EQ(x(), room().pLeft() + HalfBody());
  hero().ChangeMoveType(EMoveType::None);
  Pass(kFrame);
  EXPECT_EQ(state(), Idle);
}

TEST_F(Fighting, AHeldAttackRunsThroughTheChainAlsoAtThirtyFrames) {
  engine.On(engine::Phase::LateFrame, [this] { hero()._skillmanager->Tick(); });  // as a dungeon does
  std::vector<int32_t> blows;
  for (int frame = 0; frame < 150 && blows.size() < 4; ++frame) {
    hero().DOSkillDefault();
    // Read after the press and before the frame, so a blow is counted once, in the frame in which
    // its state begins.
    const bool was_free = state() != Skill;
    engine.Advance(1.0 / 30);
    if (was_free && state() == Skill) blows.push_back(CastingKey());
  }
  // The fourth blow shows that the chain starts over.
  EXPECT_EQ(blows, (std::vector{15, 25, 35, 15}));
}

TEST_F(Fighting, TheBlowLandsWhenTheWeaponDoes) {
  Monster& dummy = DummyAt(2.4f);
  hero().DoSkill(PutOnButton(0, kCleave));
  ASSERT_TRUE(PassUntil([&] { return !dummy.pStatus().pIsHpMax(); }));
  const auto& track = *hero().pAnimator()->skeleton().Playing();
  // The frame in which the damage shows must lie within three frames of the animation's first
  // event.
  EXPECT_NEAR(track.Time(), track.animation->events.at(0).time, 3 * kFrame);
}

TEST_F(Fighting, ASkillCutsAnAttackShortButNotAnotherSkill) {
  hero().DOSkillDefault();
  Pass(2 * kFrame);
  hero().DoSkill(PutOnButton(0, kCleave));
  Pass(kFrame);
  EXPECT_EQ(CastingKey(), kCleave);
  hero().DoSkill(PutOnButton(1, kThrow));
  // A skill pressed during another is dropped and not kept for later.
  EXPECT_EQ(hero()._clickedSkillInfo, nullptr);
}

TEST_F(Fighting, AStepGivesUpAShotThatHasNotLeft) {
  Wield(kStaff);
  hero().DOSkillDefault();
  Pass(2 * kFrame);
  hero().ChangeMoveType(EMoveType::Right);
  Pass(1);
  EXPECT_EQ(state(), Walk);
  EXPECT_EQ(ProjectileManager::Instance()->pNewProjectileID(), 1);
}

TEST_F(Fighting, WhatIsRefusedCostsNothing) {
  const std::pair<const char*, std::function<void(SkillInfo&)>> reasons[] = {
      {"nothing to heal", [&](SkillInfo&) { status().MaxHp(); }},
      {"no mana", [&](SkillInfo&) { status().SetMp(1); }},
      {"cooling down", [&](SkillInfo& skill) { skill._remainTime = 0.5f; }},
      {"silenced",
       [&](SkillInfo&) {
         buffs().Add({}, EBufType::Silence, {9, 1}, &hero());
       }},
      {"no weapon", [&](SkillInfo&) { Wield(0); }}};
  // Buffs, health and mana are put back before each case, but the weapon is not, so the case that
  // takes it away has to come last.
  for (const auto& [name, refuse] : reasons) {
    buffs().Clear();
    status().SetHp(1);
    status().MaxMp();
    SkillQuick* button = PutOnButton(0, kHeal);
    refuse(*button->Skill());
    // Read after refuse, as the case without mana lowers it itself.
    const int32_t mana = status()._mp;
    hero().DoSkill(button);
    Pass(kFrame);
    EXPECT_EQ(state(), Idle) << name;
    EXPECT_EQ(status()._mp, mana) << name;
    // The cooling case starts at 0.5 and has run for a frame; a cast would have started the time
    // anew.
    EXPECT_LT(button->Skill()->_remainTime, 0.5f) << name;
  }
}

TEST_F(Fighting, ASkinThatThrowsFurtherLeavesTheTableAlone) {
  const float range = Table_Skill_HitProjectile::GetItem(kThrow)->_range;
  hero().ChangeSkin(2004, true, true);
  hero().DoSkill(PutOnButton(0, kThrow));
  const auto& shots = ProjectileManager::Instance()->pProjectiles();
  ASSERT_TRUE(PassUntil([&] { return !shots.empty(); }));
  EXPECT_FLOAT_EQ(shots[0]->pHitProjectileInfo()->_range, 0.9f);
  EXPECT_EQ(Table_Skill_HitProjectile::GetItem(kThrow)->_range, range);
}

TEST_F(Fighting, ADashTurnsAtAnObstacleAndStrikesWhatItPassed) {
  Monster &passed = DummyAt(2.7f), &beyond = DummyAt(4);
  BarAt(3.2f);
  hero().pFsm().ChangeState(Acrobatics, true, std::make_shared<SkillInfo>(kCleave), 9.0f);
  float furthest = 0;
  // The comma notes the furthest point at every look and then answers whether the dash is over.
  ASSERT_TRUE(PassUntil([&] { return furthest = std::max(furthest, x()), hero().IsIdle(); }));
  Pass(0.5f);
  // The 9 asked for are cut short at the bar's near edge, 3.2 - 0.1, less half a body.
  EXPECT_FLOAT_EQ(furthest, 3.1f - HalfBody());
  EXPECT_EQ(x(), 2);
  EXPECT_FALSE(passed.pStatus().pIsHpMax());
  EXPECT_TRUE(beyond.pStatus().pIsHpMax());
}

// ---- Being fought ----

TEST_F(Fighting, APushEndsAtWhatIsInTheWay) {
  BarAt(3);
  const struct {
    float distance, direction, end;
  } cases[] = {
      {0.36f, 1, 2.36f}, {3, 1, 2.9f - HalfBody()}, {3, -1, room().pLeft() + HalfBody()}, {1, 0, 1}, {0, 1, 2}};
  for (const auto& one : cases) {
    hero().SetPos(2, room().GetPos_Bottom());
    const double start = engine.clock.time;
    hero().Knockback(one.distance, one.direction);
    ASSERT_TRUE(PassUntilIdle());
    EXPECT_FLOAT_EQ(x(), one.end);
    // A blocked push lasts as long as a free one: 3 at a speed of 3.6 take 0.83 seconds, although
    // the bar stops the hero before 2.9.
    EXPECT_NEAR(engine.clock.time - start, one.distance / 3.6, 2 * kFrame);
  }
}

TEST_F(Fighting, AThrowHurtsOnLandingAndAStunWaitsForIt) {
  hero().Airborne({1, 3}, 0.1f, -1);
  buffs().Add({}, EBufType::Stun, {2, 1}, &hero());
  EXPECT_EQ(state(), Airborne);
  EXPECT_EQ(hero().GetDirection(), 1);
  ASSERT_TRUE(PassUntil([&] { return state() == ControlCC; }));
  // With 3 upwards and a fall of 9 per second squared the flight takes 2 * 3 / 9 seconds; at 1
  // sideways it ends 0.67 to the left.
  EXPECT_NEAR(x(), 2 - 6.0 / 9, 0.05);
  EXPECT_EQ(status()._hp, status().pHpMax_Calculated() - status().pHpMax_Calculated() / 10);
  EXPECT_TRUE(PassUntilIdle());
}

TEST_F(Fighting, GrabbedInTheAirItFallsAfterwards) {
  const float floor = room().GetPos_Bottom();
  hero().Airborne({0, 3}, 0, 1);
  Pass(0.1f);
  hero().Grab(0.25f, engine::Ease::Linear, 1, {3, floor + 0.5f});
  ASSERT_TRUE(PassUntilIdle());
  EXPECT_EQ(x(), 3);
  Pass(1);
  EXPECT_EQ(hero().GetPosV2().y, floor);
}

TEST_F(Fighting, ItFleesInHorrorUntilTheCauseIsDead) {
  Monster& terror = DummyAt(3);
  buffs().Add({}, EBufType::Horror, {60, 1}, &terror);
  Pass(1);
  EXPECT_NEAR(x(), 1.9, 0.01);
  terror.Kill(false);
  Pass(3 * kFrame);
  EXPECT_EQ(state(), Idle);
}

TEST_F(Fighting, ItDiesOnceStaysDownAndRisesUnhurtable) {
  Heard heard{EType::OnAllPlayerDied};
  hero().Damage(1'000'000);
  // None of these may wake the dead or announce the death a second time.
  hero().Damage(1);
  hero().Knockback(1, 1);
  hero().ChangeStateIdle();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedSkinOption());
  EXPECT_EQ(state(), Die);
  EXPECT_EQ(heard.size(), 1u);

  static_cast<PlayerState_Die*>(hero().pFsm().GetCurrentState())->Revive_UseReviveScroll();
  hero().Damage(50);
  EXPECT_EQ(state(), Idle);
  EXPECT_TRUE(status().pIsHpMax());
  // The protection after rising has run out by then.
  Pass(5.1f);
  hero().Damage(50);
  EXPECT_FALSE(status().pIsHpMax());
}

TEST_F(Fighting, NobodyDiesBeforeTheFirstField) {
  record().ResetTutorial();
  hero().Damage(1'000'000);
  EXPECT_EQ(status()._hp, 1);
  EXPECT_EQ(state(), Idle);
}

}  // namespace
