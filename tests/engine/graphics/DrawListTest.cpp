#include "engine/graphics/DrawList.h"
#include "engine/graphics/Texture.h"

namespace engine {
namespace {

struct DrawListTest : testing::Test {
  DrawListTest() { list.Clear(); }

  // Adds a unit square whose red tells it apart.
  void Add(int red, int layer = 0, int32_t order = 0, const Texture* texture = nullptr,
           const Material* material = nullptr) {
    Mesh mesh;
    mesh.AddQuad({Vertex{{0, 0}}, Vertex{{1, 0}}, Vertex{{1, 1}}, Vertex{{0, 1}}});
    DrawItem item{.vertices = mesh.vertices, .indices = mesh.indices};
    item.texture = texture;
    item.material = material;
    item.layer = layer;
    item.order = order;
    item.color.r = static_cast<float>(red) / 255;
    list.Add(item);
  }

  // The reds in drawing order.
  std::vector<int> Drawn() {
    const DrawPlan plan = list.Plan(8);
    std::vector<int> reds;
    for (size_t i = 0; i < plan.indices.size(); i += 6)
      reds.push_back(static_cast<int>(plan.vertices[plan.indices[i]].color & 255));
    return reds;
  }

  DrawList list;
};

TEST_F(DrawListTest, LayerThenOrderThenAgeDecide) {
  Add(1, 2, -5);
  Add(2, 0, 2'000'000'000);
  Add(3, 0, -2'000'000'000);
  Add(4, 2, -300);
  Add(5, 0, -2'000'000'000);
  Add(6, 1, 0);
  EXPECT_EQ(Drawn(), (std::vector{3, 5, 2, 6, 4, 1}));
}

TEST_F(DrawListTest, ManyTexturesShareADraw) {
  std::vector<std::unique_ptr<Texture>> atlases;
  for (int i = 0; i < 8; ++i) atlases.push_back(std::make_unique<Texture>(Picture{1, 1, {255, 255, 255, 255}}));
  for (int i = 0; i < 200; ++i) Add(i, i % 8, i, atlases[static_cast<size_t>(i * 3 % 8)].get());
  EXPECT_EQ(list.Plan(8).draws.size(), 1u);
  const DrawPlan plan = list.Plan(3);
  for (const DrawPlan::Draw& draw : plan.draws) {
    EXPECT_LE(draw.texture_count, 3u);
    for (uint32_t i = draw.first_index; i < draw.first_index + draw.index_count; ++i) {
      const DrawPlan::Vertex& vertex = plan.vertices[plan.indices[i]];
      const size_t red = vertex.color & 255;
      EXPECT_EQ(plan.textures[draw.first_texture + vertex.look.slot], atlases[red * 3 % 8].get());
    }
  }
}

TEST_F(DrawListTest, ClipsNestAndHideWhatIsOutside) {
  list.PushClip({0, 0, 10, 10});
  list.PushClip({5, 5, 10, 10});
  Add(1);
  list.PushClip({20, 20, 5, 5});
  Add(2);
  list.PopClip();
  list.PopClip();
  Add(3);
  list.PopClip();
  Add(4);
  EXPECT_EQ(Drawn(), (std::vector{1, 3, 4}));
  const DrawPlan plan = list.Plan(8);
  ASSERT_EQ(plan.draws.size(), 3u);
  EXPECT_EQ(plan.draws[0].clip, (Rect{5, 5, 5, 5}));
  EXPECT_EQ(plan.draws[1].clip, (Rect{0, 0, 10, 10}));
  EXPECT_EQ(plan.draws[2].clip, std::nullopt);
}

TEST_F(DrawListTest, AGroupKeepsItsOrderToItself) {
  Add(200);
  list.BeginGroup({0.5f, 1, 1, 1});
  Add(40, 3);
  Add(20, 1);
  list.BeginGroup({0.5f, 1, 1, 1});
  Add(120, -9);
  list.EndGroup();
  list.EndGroup();
  Add(201);
  EXPECT_EQ(Drawn(), (std::vector{200, 30, 10, 20, 201}));
}

// A wall is put over a unit square in the middle of a picture of 300 x 300 pixels, three for a unit.
struct HidingTest : DrawListTest {
  static constexpr int kBelow = 1, kWall = 2;

  std::vector<int> SeenBelow(DrawItem wall) {
    Mesh mesh;
    mesh.AddQuad({Vertex{{0, 0}}, Vertex{{100, 0}}, Vertex{{100, 100}}, Vertex{{0, 100}}});
    wall.vertices = mesh.vertices;
    wall.indices = mesh.indices;
    wall.color.r = kWall / 255.0f;
    if (wall.solid == Rect()) wall.solid = mesh.Box();
    list.Add(wall);
    std::vector<int> reds;
    plan = list.Plan(8, Affine{3, 0, 0, 3, 0, 0}, {300, 300});
    for (size_t i = 0; i < plan.indices.size(); i += 6)
      reds.push_back(static_cast<int>(plan.vertices[plan.indices[i]].color & 255));
    return reds;
  }

  DrawPlan plan;
};

TEST_F(HidingTest, WhatLiesWhollyBelowIsLeftOut) {
  Add(kBelow);
  EXPECT_EQ(SeenBelow({}), (std::vector{kWall}));
  list.Clear();
  Add(kBelow, 1);
  EXPECT_EQ(SeenBelow({}), (std::vector{kWall, kBelow})) << "a higher layer is in front";
}

TEST_F(HidingTest, OnlyWhatIsWholeAndUprightHides) {
  Material grey{.grey = 1}, glow{.blend = Blend::Add};
  const std::pair<const char*, DrawItem> kWalls[] = {
      {"faded", {.color = {1, 1, 1, 0.99f}}},
      {"turned", {.transform = Affine::From({}, 1, {1, 1})}},
      {"with effects", {.material = &grey}},
      {"shining", {.material = &glow}},
      {"solid elsewhere", {.solid = {0.5f, 0, 99, 100}}},
  };
  for (const auto& [how, wall] : kWalls) {
    list.Clear();
    Add(kBelow);
    EXPECT_EQ(SeenBelow(wall), (std::vector{kBelow, kWall})) << how;
  }
  list.Clear();
  Add(kBelow);
  list.PushClip({0.5f, 0, 100, 100});
  EXPECT_EQ(SeenBelow({}), (std::vector{kBelow, kWall})) << "clipped";
  list.Clear();
  Add(kBelow);
  list.BeginGroup({1, 1, 1, 0.5f});
  EXPECT_EQ(SeenBelow({}), (std::vector{kBelow, kWall})) << "in a group that fades";
}

TEST_F(HidingTest, CoversLieBetweenWhatTheyHideAndWhatIsInFront) {
  Add(kBelow);
  list.Cover({0, 50, 100, 50});
  SeenBelow({.solid = {0.5f, 0, 99, 100}});
  ASSERT_EQ(plan.covers.size(), 2u);
  ASSERT_EQ(plan.draws.size(), 2u);
  EXPECT_EQ(plan.covers[0].pixels, (Rect{2, 0, 296, 300}));
  EXPECT_EQ(plan.covers[1].pixels, (Rect{0, 150, 300, 150}));
  EXPECT_GT(plan.draws[0].depth, plan.covers[0].depth);
  EXPECT_GT(plan.covers[0].depth, plan.draws[1].depth);
  EXPECT_GT(plan.draws[1].depth, plan.covers[1].depth) << "what is drawn after the list hides all of it";
}

TEST(MaterialTest, NumbersByName) {
  Material material;
  EXPECT_TRUE(material.Set("grey", 0.5f));
  EXPECT_TRUE(material.Set("blink_color.g", 0.25f));
  EXPECT_TRUE(material.Set("lit", 1));
  EXPECT_FALSE(material.Set("blink_color.x", 1));
  EXPECT_FALSE(material.Set("nothing", 1));
  EXPECT_EQ(material.grey, 0.5f);
  EXPECT_EQ(material.blink_color.g, 0.25f);
  EXPECT_EQ(material.Get("lit"), 1.0f);
  EXPECT_EQ(material.Get("nothing"), std::nullopt);
}

}  // namespace
}  // namespace engine
