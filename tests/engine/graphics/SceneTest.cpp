#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Texture.h"

namespace engine {
namespace {

void ExpectNear(Vec2 a, Vec2 b) {
  EXPECT_NEAR(a.x, b.x, 1e-3f);
  EXPECT_NEAR(a.y, b.y, 1e-3f);
}

std::shared_ptr<Sprite> MakeSprite(int width, int height) {
  auto sprite = std::make_shared<Sprite>();
  sprite->texture = std::make_shared<Texture>(Picture{width, height, {}});
  sprite->width = width;
  sprite->height = height;
  return sprite;
}

struct SceneTest : testing::Test {
  Engine engine;
};

TEST_F(SceneTest, CamerasConvertPlacesBothWays) {
  engine.Get<Screen>().SetSize({1000, 500});
  Camera& camera = engine.Create("camera").AddComponent<Camera>();
  camera.size = 2;
  camera.object().SetLocalPosition({10, 20});
  EXPECT_EQ(camera.Aspect(), 2);
  ExpectNear(camera.WorldToViewport({10, 20}), {0.5f, 0.5f});
  ExpectNear(camera.WorldToScreen({14, 22}), {1000, 500});
  ExpectNear(camera.ScreenToWorld({0, 0}), {6, 18});

  camera.viewport = {0.5f, 0, 0.5f, 1};
  EXPECT_EQ(camera.Aspect(), 1);
  ExpectNear(camera.WorldToScreen({8, 18}), {500, 0});
  ExpectNear(camera.ScreenToWorld({750, 250}), {10, 20});

  camera.object().SetLocalRotation(90);
  ExpectNear(camera.WorldToViewport({8, 20}), {0.5f, 1});
  ExpectNear(camera.ViewportToWorld({0.5f, 1}), {8, 20});
}

TEST_F(SceneTest, SpriteBoundsAreExactWithoutAWindow) {
  SpriteRenderer& renderer = engine.Create("sprite").AddComponent<SpriteRenderer>();
  auto sprite = MakeSprite(200, 100);
  sprite->pivot = {0, 0.5f};
  renderer.sprite = sprite;
  renderer.object().SetLocalPosition({5, 5});
  EXPECT_EQ(renderer.Bounds(), (Rect{5, 4.5f, 2, 1}));
  renderer.flip_x = true;
  EXPECT_EQ(renderer.Bounds(), (Rect{3, 4.5f, 2, 1}));
  renderer.mode = SpriteMode::Tiled;
  renderer.size = {5, 1};
  renderer.object().SetLocalScale({2, 1});
  EXPECT_EQ(renderer.Bounds(), (Rect{-5, 4.5f, 10, 1}));

  DrawList list;
  list.Clear();
  renderer.Draw(list);
  EXPECT_EQ(list.Plan(8).vertices.size(), 3u * 4);  // two tiles and a half
  renderer.scroll = {-0.25f, 0};
  list.Clear();
  renderer.Draw(list);
  EXPECT_EQ(list.Plan(8).vertices.size(), 4u * 4);  // a quarter comes in again on the left
}

TEST_F(SceneTest, TheSolidPartOfASpriteFillsItsBoxAsThePictureDoes) {
  auto sprite = MakeSprite(30, 20);
  sprite->left = sprite->right = 10;
  const Rect box{100, 0, 90, 40};
  const auto solid = [&](const Rect& part, SpriteMode mode, uint32_t color = 0xFFFFFFFF) {
    sprite->solid = part;
    Mesh mesh;
    return AddSprite(mesh, *sprite, mode, box, {100, 0, 80, 40}, 1, color);
  };
  EXPECT_EQ(solid({5, 5, 20, 10}, SpriteMode::Stretched), (Rect{115, 10, 60, 20}));
  EXPECT_EQ(solid({5, 5, 20, 10}, SpriteMode::Sliced), (Rect{105, 10, 75, 20})) << "borders keep their size";
  EXPECT_EQ(solid({5, 5, 20, 10}, SpriteMode::Tiled), (Rect{105, 5, 20, 10})) << "of the first tile";
  EXPECT_EQ(solid({0, 5, 30, 10}, SpriteMode::Tiled), (Rect{100, 5, 80, 10})) << "of the whole row";
  EXPECT_EQ(solid({0, 0, 30, 20}, SpriteMode::Stretched, 0xFEFFFFFF), Rect());
  EXPECT_EQ(solid({}, SpriteMode::Sliced).width, 0);
}

TEST_F(SceneTest, AMirroredSpriteHidesWhatIsBehindItsMirroredPart) {
  SpriteRenderer& renderer = engine.Create("sprite").AddComponent<SpriteRenderer>();
  auto sprite = MakeSprite(200, 100);
  sprite->pivot = {0, 0};
  sprite->solid = {0, 0, 50, 100};
  renderer.sprite = sprite;
  for (const auto& [is_mirrored, solid] : {std::pair(false, Rect{0, 0, 0.5f, 1}), {true, {-0.5f, 0, 0.5f, 1}}}) {
    renderer.flip_x = is_mirrored;
    DrawList list;
    list.Clear();
    renderer.Draw(list);
    ASSERT_EQ(list.Solids().size(), 1u);
    EXPECT_EQ(list.Solids()[0], solid);
  }
}

TEST_F(SceneTest, ATransitionEndsOnTheOtherCameraOnly) {
  Camera& from = engine.Create("from").AddComponent<Camera>();
  Camera& to = engine.Create("to").AddComponent<Camera>();
  from.object().SetActive(false);
  CameraTransition& transition = engine.Create("transition").AddComponent<CameraTransition>();
  int ends = 0;
  transition.on_end = [&] { ++ends; };
  engine.clock.time_scale = 0;
  transition.delay = 0.5f;
  transition.Run(from, to);
  engine.Advance(0.4);
  EXPECT_TRUE(from.IsRunning() && !to.IsRunning());
  engine.Advance(0.4);
  EXPECT_TRUE(from.IsRunning() && !to.IsRunning());
  EXPECT_GT(from.block, 2);
  engine.Advance(0.4);
  EXPECT_TRUE(!from.IsRunning() && to.IsRunning());
  EXPECT_EQ(ends, 0);
  engine.Advance(0.4);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(to.block, 0);
  EXPECT_TRUE(to.IsRunning() && !from.object().IsActive() && from.IsEnabled());
}

}  // namespace
}  // namespace engine
