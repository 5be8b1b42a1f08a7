#include "engine/core/Engine.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"

namespace engine {
namespace {

struct ParticleTest : testing::Test {
  ParticleTest() : system(engine.Create("effect").AddComponent<ParticleSystem>()) {
    system.Rewind();
    system.rate = 0;
    system.duration = 1;
    system.loops = false;
    system.speed = 0;
  }
  void Run(double seconds) {
    for (double passed = 0; passed < seconds - 1e-6; passed += 0.1) engine.Advance(0.1);
  }
  Engine engine;
  ParticleSystem& system;
};

TEST_F(ParticleTest, BirthsFollowRateBurstsAndLimit) {
  system.rate = 20;
  system.life = 10;
  system.bursts = {{0, 3, 3}, {0.5f, 4, 4}};
  Run(0.45);
  EXPECT_NEAR(static_cast<double>(system.Count()), 3 + 10, 1);
  Run(1);
  EXPECT_NEAR(static_cast<double>(system.Count()), 7 + 20, 1);
  EXPECT_TRUE(system.IsAlive());
  system.limit = 28;
  system.Play();
  Run(1);
  EXPECT_EQ(system.Count(), 28u);
}

TEST_F(ParticleTest, AShareThinsOutAlsoThoseThatNeverReachTheirLimit) {
  system.rate = 0;
  system.bursts = {{0, 20, 20}};
  system.share = 0.5f;
  Run(0.1);
  EXPECT_EQ(system.Count(), 10u);
}

TEST_F(ParticleTest, AFinishedEffectPutsItselfAwayWithAllItsParts) {
  system.bursts = {{0, 1, 1}};
  system.life = 0.2f;
  ParticleSystem& part = system.object().AddChild("smoke").AddComponent<ParticleSystem>();
  part.loops = false;
  part.duration = 0.1f;
  part.life = 2;
  Run(1.5);
  EXPECT_EQ(system.Count(), 0u);
  EXPECT_TRUE(system.object().IsActive());
  Run(1);
  EXPECT_FALSE(system.object().IsActive());
  EXPECT_TRUE(part.object().IsActive());

  system.object().SetActive(true);  // as a pool does
  Run(0.1);
  EXPECT_EQ(system.Count(), 1u);
  system.Stop();
  Run(2.5);
  EXPECT_FALSE(system.object().IsActive());
}

TEST_F(ParticleTest, PausesRewindsAndMovesByHand) {
  system.loops = true;
  system.rate = 10;
  system.life = 5;
  engine.clock.time_scale = 0;
  Run(1);
  EXPECT_EQ(system.Count(), 0u);
  system.Advance(1);
  EXPECT_NEAR(static_cast<double>(system.Count()), 10, 1);
  engine.clock.time_scale = 1;
  system.Pause();
  const size_t count = system.Count();
  Run(1);
  EXPECT_EQ(system.Count(), count);
  system.Rewind();
  EXPECT_EQ(system.Count(), 0u);
  system.Play();
  Run(1);
  EXPECT_NEAR(static_cast<double>(system.Count()), 10, 1);
}

TEST_F(ParticleTest, FallsBouncesAndStaysBehind) {
  int touched = 0;
  system.on_floor = [&] { ++touched; };
  system.bursts = {{0, 1, 1}};
  system.life = 5;
  system.size = 0.5f;
  system.gravity = 10;
  system.floor = -1;
  system.bounce = 0;
  system.trails = true;
  Run(1);
  EXPECT_GT(touched, 0);
  system.object().SetLocalPosition({3, 0});
  Run(0.1);
  EXPECT_NEAR(system.Bounds().Center().x, 0, 1e-4f);
  EXPECT_NEAR(system.Bounds().Center().y, -1, 1e-4f);
}

TEST_F(ParticleTest, TheirBoundsHoldATallPicture) {
  system.sprites = {std::make_shared<Sprite>(Sprite{.width = 8, .height = 64})};
  system.bursts = {{0, 1, 1}};
  system.size = 1;
  Run(0.1);
  EXPECT_GE(system.Bounds().height, 8);
}

TEST_F(ParticleTest, AreBornOnWhatAnotherRendererShows) {
  auto& surface = engine.Create("sword").AddComponent<MeshRenderer>();
  surface.mesh.AddQuad({Vertex{{0, 0}}, Vertex{{1, 0}}, Vertex{{1, 2}}, Vertex{{0, 2}}});
  surface.object().SetLocalPosition({5, 5});
  system.shape = ParticleShape::Surface;
  system.surface = &surface;
  system.bursts = {{0, 500, 500}};
  system.size = 0;
  Run(0.1);
  const Rect box = system.Bounds();
  EXPECT_TRUE(box.x >= 5 && box.y >= 5 && box.Right() <= 6 && box.Top() <= 7);
  EXPECT_GT(box.height, 1.8f);
}

TEST(ParticleFields, AreWrittenShort) {
  Between between;
  ParticleBurst burst;
  EXPECT_TRUE(ParseField(between, "1.5..2") && between == Between(1.5f, 2));
  EXPECT_TRUE(ParseField(between, "3") && between == Between(3));
  EXPECT_FALSE(ParseField(between, "1.."));
  EXPECT_TRUE(ParseField(burst, "0.2: 8..12") && burst.time == 0.2f && burst.fewest == 8 && burst.most == 12);
  EXPECT_FALSE(ParseField(burst, "5"));
}

}  // namespace
}  // namespace engine
