/*
 * Runs the spare components in a small engine, stepping it by 1/16 s and looking at what they did
 * to their objects: switching off, destroying, blinking, scrolling, moving, listing bones,
 * emitting particles and showing lines of text. The expected moments allow for these steps, since
 * a change shows at the first step on or after its time. Fields set right after AddComponent are
 * in place before the first step.
 */
#include "core/spare/DebugTexts.h"
#include "core/spare/Moving.h"
#include "core/spare/Particles.h"
#include "core/spare/Timed.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/ui/Text.h"

namespace {

struct SpareEffectsTest : testing::Test {
  engine::Engine engine;
  engine::SceneObject& object = engine.Create("effect");
  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.0625) engine.Advance(0.0625);
  }
};

TEST_F(SpareEffectsTest, ObjectsGoAwayInTheirTime) {
  object.AddComponent<SelfDeactive>();
  engine::SceneObject& other = engine.Create("other");
  other.AddComponent<AutoActiveOff>();
  engine::SceneObject& third = engine.Create("third");
  third.AddComponent<SelfDestruct>();
  // Zero means no countdown: this object outlasts the 5 s and more that the test runs.
  engine.Create("never").AddComponent<SelfDestruct>().selfdestruct_in = 0;
  engine.Create("at once").AddComponent<PelmUtilities::AutoDestroy>();
  Pass(0.5);
  EXPECT_FALSE(object.IsActive());
  EXPECT_TRUE(other.IsActive());
  EXPECT_EQ(engine.Find("at once"), nullptr);
  Pass(0.0625);
  EXPECT_FALSE(other.IsActive());
  other.SetActive(true);
  Pass(0.5);
  EXPECT_TRUE(other.IsActive());
  // The countdown goes on while the object is inactive, or third would still be there at the end.
  third.SetActive(false);
  Pass(4);
  EXPECT_EQ(engine.Find("third"), nullptr);
  EXPECT_NE(engine.Find("never"), nullptr);
}

TEST_F(SpareEffectsTest, RenderersBlink) {
  auto& sprite = object.AddComponent<engine::SpriteRenderer>();
  auto& flicker = object.AddComponent<Flicker>();
  flicker._target = &sprite;
  // Toggles every 0.1 s for 2 s, beginning with off. The first toggle is therefore seen at 0.125
  // s, and by 2.0625 s the time is up and the sprite is left visible.
  flicker.Active(0.1f, 2);
  EXPECT_FALSE(sprite.IsEnabled());
  Pass(0.125);
  EXPECT_TRUE(sprite.IsEnabled());
  Pass(0.125);
  EXPECT_FALSE(sprite.IsEnabled());
  Pass(1.8125);
  EXPECT_TRUE(sprite.IsEnabled());
  EXPECT_FALSE(flicker.IsActive());

  object.AddComponent<SpriteRendererFlicker>()._time_view = 0.5f;
  Pass(0.75);
  EXPECT_TRUE(sprite.IsEnabled());  // the field was set after the first wait had begun
  Pass(0.5);
  EXPECT_FALSE(sprite.IsEnabled());
}

TEST_F(SpareEffectsTest, ScrolledSpritesComeInAgainOnTheOtherSide) {
  auto& sprite = object.AddComponent<engine::SpriteRenderer>();
  object.AddComponent<UVScrollHelper>().scrollSpeed = {0.25f, -0.5f};
  Pass(3);
  // For y, -0.5 * 3 = -1.5 becomes -0.5: whole turns are dropped and the sign is kept.
  EXPECT_EQ(sprite.scroll, engine::Vec2(0.75f, -0.5f));
}

TEST_F(SpareEffectsTest, ObjectsMoveAndTurn) {
  object.AddComponent<Balls_Moving_SC>();
  object.SetLocalAngles({0, 90, 0});  // its forward axis is x
  Pass(1.5);
  EXPECT_NEAR(object.Position().x, 3.5f, 0.2f);
  Pass(1);
  // Going on would have taken it beyond 3.5, so a place below 2 shows that it was sent back.
  EXPECT_LT(object.Position().x, 2);

  engine::SceneObject& sign = engine.Create("sign");
  sign.AddComponent<Billboard>();
  sign.AddComponent<Shadow>();
  engine.Create("camera").AddComponent<engine::Camera>().object().SetPosition({10, 0, 0});
  Pass(0.0625);
  // Seen from the origin the camera lies along x, a quarter turn about y away from the forward
  // axis z.
  EXPECT_NEAR(sign.LocalAngles().y, 90, 0.01);
  sign.SetPosition({1, 5, 2});
  Pass(0.0625);
  // Shadow resets the height alone and leaves x and z to the object.
  EXPECT_EQ(sign.Position(), engine::Vec3(1, 0, 2));
}

TEST_F(SpareEffectsTest, BonesAreListed) {
  engine::SceneObject& body = object.AddChild("body");
  body.AddComponent<engine::SkeletonRenderer>();
  // Capturing has to begin before the frame in which the bones are written to the log.
  engine::LogCapture log;
  object.AddComponent<BoneNameExporter>().currentConfiguration_ = &object;
  Pass(0.0625);
  EXPECT_TRUE(log.Contains("Element Name : body, Bones Count : "));
}

TEST_F(SpareEffectsTest, ParticlesGoOnWhileTheGameIsSlowed) {
  const auto make = [&](std::string name) -> engine::ParticleSystem& {
    auto& system = engine.Create(std::move(name)).AddChild("sparks").AddComponent<engine::ParticleSystem>();
    system.life = 100;
    return system;
  };
  engine::ParticleSystem &slow = make("slow"), &steady = make("steady");
  steady.object().Parent()->AddComponent<UnscaledTimeParticle>();
  engine.clock.time_scale = 0.25f;
  Pass(4);
  // At a quarter of the speed, 4 s are 1 s of game time: about 10 particles against 40, at ten a
  // second.
  EXPECT_NEAR(static_cast<double>(slow.Count()), 10, 1);
  EXPECT_NEAR(static_cast<double>(steady.Count()), 40, 1);
}

TEST_F(SpareEffectsTest, AWeaponGlowsOnlyWhileItIsSeen) {
  auto& glow = object.AddComponent<engine::ParticleSystem>();
  glow.shape = engine::ParticleShape::Surface;
  object.AddComponent<WeaponEffectHelper>();
  // A surface shape without a surface has nothing to emit from, so the glow is stopped until a
  // renderer with a mesh is set.
  Pass(0.5);
  EXPECT_FALSE(glow.IsPlaying());
  auto& weapon = engine.Create("weapon").AddComponent<engine::MeshRenderer>();
  weapon.mesh.AddQuad({engine::Vertex{{0, 0}}, {{1, 0}}, {{1, 1}}, {{0, 1}}});
  glow.surface = &weapon;
  Pass(0.25);
  EXPECT_TRUE(glow.IsPlaying());
  weapon.object().Destroy();
  Pass(3);
  EXPECT_FALSE(glow.IsPlaying());
  EXPECT_TRUE(object.IsActive());
}

TEST_F(SpareEffectsTest, LinesStayOnTheScreenForSixSeconds) {
  auto& log = object.AddComponent<ScreenLog>();
  log.logGUI = &engine.Create("label").AddComponent<engine::Text>();
  log.ShowLog("first");
  Pass(3);
  log.ShowLog("second");
  // This makes 6.0625 s since the first line and about 3 s since the second, so just the first is
  // due to go.
  Pass(3.0625);
  EXPECT_EQ(log.logGUI->GetText(), "first\nsecond\n");  // once more in its last frame
  Pass(0.0625);
  EXPECT_EQ(log.logGUI->GetText(), "second\n");
  object.AddComponent<ShowSystemInfo>();
  // The component brings its own Text, as this object had none before.
  EXPECT_NE(object.GetComponent<engine::Text>()->GetText().find("CPU: "), std::string::npos);
}

}  // namespace
