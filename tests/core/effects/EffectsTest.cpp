/*
 * Watches effect components on scene objects while the engine advances in steps of 1/16 s: timed
 * removal, mirroring, a band of light and particles that ignore the freeze of a hit. The particle
 * test compares two like systems, one of them below the component; they must agree before the
 * pause for the gap after it to mean anything.
 */
#include "core/effects/AutoDestroy.h"
#include "core/effects/EffectSkill.h"
#include "core/effects/Shiny.h"
#include "core/effects/UnscaledTimeParticle_InStiffen.h"
#include "core/time/TimeScaler.h"
#include "engine/core/Engine.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"

namespace {

struct EffectsTest : testing::Test {
  engine::Engine engine;
  engine::SceneObject& object = engine.Create("effect");
  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.0625) engine.Advance(0.0625);
  }
};

TEST_F(EffectsTest, AnObjectGoesAwayInItsTime) {
  object.AddComponent<AutoDestroy>();
  Pass(0.9375);
  EXPECT_NE(engine.Find("effect"), nullptr);
  Pass(0.125);
  EXPECT_EQ(engine.Find("effect"), nullptr);
}

TEST_F(EffectsTest, SkillEffectsAreMirrored) {
  auto& effect = object.AddComponent<EffectSkill>();
  engine::SceneObject& child = object.AddChild("flame");
  // The null entry checks that gaps in the list are skipped.
  effect._trans_childs_for_flipX = {&child, nullptr};
  effect.FlipX();
  EXPECT_EQ(child.LocalScale(), engine::Vec3(-1, 1, 1));
  effect.ResetFlip();
  EXPECT_EQ(child.LocalScale(), engine::Vec3(1, 1, 1));
}

TEST_F(EffectsTest, ABandOfLightRunsAgainAndAgain) {
  auto& sprite = object.AddComponent<engine::SpriteRenderer>();
  object.AddComponent<ShinyEffectLoop>()._duration = 2;
  Pass(0.5);
  EXPECT_GT(sprite.material.shine, 0);
  // The band is seen early in each turn of 2 s: visible at 0.5 s, gone at 1.5 s, and visible again
  // at 2.5 s, which is 0.5 s into the next turn.
  Pass(1);
  EXPECT_EQ(sprite.material.shine, 0);
  Pass(1);
  EXPECT_GT(sprite.material.shine, 0);
}

TEST_F(EffectsTest, ParticlesGoOnInTheFreezeOfAHeavyHit) {
  const auto make = [&](std::string name) -> engine::ParticleSystem& {
    auto& system = engine.Create(std::move(name)).AddChild("sparks").AddComponent<engine::ParticleSystem>();
    // Particles that outlive the test make Count the number emitted so far.
    system.life = 100;
    return system;
  };
  engine::ParticleSystem &plain = make("plain"), &frozen = make("frozen");
  frozen.object().Parent()->AddComponent<UnscaledTimeParticle_InStiffen>();
  Pass(1);
  EXPECT_EQ(frozen.Count(), plain.Count());
  // The clock stands still from here, so the plain system stays at about ten while the other adds
  // ten more.
  object.AddComponent<TimeScaler>().Pause(TimeScaler::EPauseOwnerType::Stiffen);
  Pass(1);
  EXPECT_NEAR(static_cast<double>(plain.Count()), 10, 1);
  EXPECT_NEAR(static_cast<double>(frozen.Count()), 20, 1);
}

}  // namespace
