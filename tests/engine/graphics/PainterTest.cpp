#include "engine/graphics/Painter.h"
#include "engine/graphics/Texture.h"
#include "engine/window/Window.h"

namespace engine {
namespace {

using Rgba = std::array<int, 4>;

struct PainterTest : testing::Test {
  static constexpr int kSize = 128;
  // One unit of the list is a pixel.
  static constexpr Affine kPixels{2.0f / kSize, 0, 0, 2.0f / kSize, -1, -1};

  PainterTest() {
    list.Clear();
    view.to_clip = kPixels;
    view.clear = Color{0, 0, 0, 1};
  }

  void Add(const Rect& area, Color color, const Material* material = nullptr, const Texture* texture = nullptr,
           const Rect& solid = {}) {
    Mesh mesh;
    mesh.AddQuad({Vertex{area.Min(), {0, 1}}, Vertex{{area.Right(), area.y}, {1, 1}}, Vertex{area.Max(), {1, 0}},
                  Vertex{{area.x, area.Top()}, {0, 0}}});
    list.Add({.vertices = mesh.vertices,
              .indices = mesh.indices,
              .texture = texture,
              .material = material,
              .color = color,
              .solid = solid});
  }
  void Draw() {
    painter->Draw(list, view);
    shown = painter->Read(view.target);
    list.Clear();
  }
  // Counted from the lower left.
  Rgba At(int x, int y) const {
    const size_t at = static_cast<size_t>((shown.height - 1 - y) * shown.width + x) * 4;
    return {shown.pixels[at], shown.pixels[at + 1], shown.pixels[at + 2], shown.pixels[at + 3]};
  }

  static Painter* Open() {
    static Window window({.title = "test", .width = kSize, .height = kSize, .visible = false});
    return window.painter();
  }
  Painter* painter = Open();
  DrawList list;
  View view;
  Picture shown;
};

TEST_F(PainterTest, DrawsTexturesUprightAndBlends) {
  // Red above green.
  const auto texture = std::make_shared<Texture>(Picture{1, 2, {255, 0, 0, 255, 0, 255, 0, 255}}, false);
  Material glow{.blend = Blend::Add}, shade{.blend = Blend::Multiply};
  Add({8, 8, 16, 16}, {}, nullptr, texture.get());
  Add({8, 8, 4, 16}, {0, 0, 1, 0.5f});
  Add({12, 8, 4, 16}, {0, 0, 1, 0.5f}, &glow);
  Add({16, 8, 4, 16}, {0.5f, 0.5f, 0.5f, 1}, &shade);
  Draw();
  EXPECT_EQ(At(22, 20), (Rgba{255, 0, 0, 255}));
  EXPECT_EQ(At(22, 10), (Rgba{0, 255, 0, 255}));
  EXPECT_EQ(At(9, 20), (Rgba{127, 0, 128, 255}));
  EXPECT_EQ(At(13, 20), (Rgba{255, 0, 128, 255}));
  EXPECT_EQ(At(17, 20), (Rgba{128, 0, 0, 255}));
  EXPECT_EQ(At(30, 20), (Rgba{0, 0, 0, 255}));
}

TEST_F(PainterTest, WhatIsHiddenInPartShowsBesideTheWall) {
  const Rect wall{0, 0, 100, 128};
  Add({0, 0, 128, 128}, {0, 1, 0, 1});
  Add(wall, {1, 0, 0, 1}, nullptr, nullptr, wall);
  Add({90, 0, 20, 128}, {0, 0, 1, 1});
  Draw();
  EXPECT_EQ(At(50, 60), (Rgba{255, 0, 0, 255}));
  EXPECT_EQ(At(95, 60), (Rgba{0, 0, 255, 255}));
  EXPECT_EQ(At(105, 60), (Rgba{0, 0, 255, 255}));
  EXPECT_EQ(At(120, 60), (Rgba{0, 255, 0, 255}));
}

TEST_F(PainterTest, WithoutALightTheMapOfLightsIsNotMissed) {
  Material lit{.lit = true}, grey{.lit = true, .grey = 0.5f};
  view.ambient = {0.5f, 0.25f, 1, 1};
  Add({0, 0, 8, 8}, {1, 1, 1, 1}, &lit);
  Add({8, 0, 8, 8}, {1, 1, 1, 1}, &grey);  // reads the map also then
  Add({16, 0, 8, 8}, {1, 1, 1, 1});
  Draw();
  EXPECT_EQ(At(4, 4), (Rgba{128, 64, 255, 255}));
  EXPECT_EQ(At(12, 4), At(4, 4));
  EXPECT_EQ(At(20, 4), (Rgba{255, 255, 255, 255}));
}

TEST_F(PainterTest, TexturesSeenForTheFirstTimeTogetherKeepTheirPlaces) {
  struct Case {
    int width, height;
    std::array<uint8_t, 4> color;
  };
  // Sides that are and are not powers of two stand apart on the software renderer.
  const std::array cases{Case{1, 1, {255, 0, 0, 255}},   Case{2, 2, {0, 255, 0, 255}},
                         Case{3, 2, {0, 0, 255, 255}},   Case{2, 3, {255, 255, 0, 255}},
                         Case{3, 3, {0, 255, 255, 255}}, Case{5, 3, {255, 0, 255, 255}}};
  std::vector<std::shared_ptr<Texture>> textures;
  for (const auto& [width, height, color] : cases) {
    Picture picture{width, height, {}};
    for (int i = 0; i < width * height; ++i) picture.pixels.insert(picture.pixels.end(), color.begin(), color.end());
    textures.push_back(std::make_shared<Texture>(std::move(picture)));
    Add({static_cast<float>(textures.size()) * 8, 0, 8, 8}, {}, nullptr, textures.back().get());
  }
  Add({0, 0, 8, 8}, {});
  Draw();
  EXPECT_EQ(At(4, 4), (Rgba{255, 255, 255, 255}));
  for (size_t i = 0; i < cases.size(); ++i) {
    const auto& color = cases[i].color;
    EXPECT_EQ(At(static_cast<int>(i) * 8 + 12, 4), (Rgba{color[0], color[1], color[2], color[3]}));
  }
}

TEST_F(PainterTest, TakesThePixelsOfTexturesAndGivesThemBackAtItsEnd) {
  const std::vector<uint8_t> faint{0, 0, 0, 0, 255, 102, 0, 5};
  const auto texture = std::make_shared<Texture>(Picture{2, 2, {}}, false);
  texture->Write(0, 1, {2, 1, faint});
  const auto whole = [&](const std::vector<uint8_t>& upper) {
    std::vector<uint8_t> pixels = upper;
    pixels.insert(pixels.end(), faint.begin(), faint.end());
    return pixels;
  };
  {
    Painter another;
    Add({0, 0, 8, 8}, {}, nullptr, texture.get());
    another.Draw(list, view);
    EXPECT_TRUE(texture->waiting.empty());
    EXPECT_EQ(another.Read(texture.get()).pixels, whole(std::vector<uint8_t>(8)));
    texture->Write(0, 0, {2, 1, std::vector<uint8_t>(8, 255)});
  }
  EXPECT_EQ(texture->WaitingPixels().pixels, whole(std::vector<uint8_t>(8, 255)));
}

}  // namespace
}  // namespace engine
