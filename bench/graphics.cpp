/*
 * Measures how DrawList batches a fixed crowd of sprites. Batch clears the list, adds each sprite
 * and asks for a plan. The figures look at that plan in two ways: how many draw calls it holds,
 * and how long it takes against writing the vertices and indices straight into vectors.
 */
#include "bench/Figure.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Texture.h"

using namespace engine;

namespace {

// 5,000 sprites that lie around in 8 layers, each from one of 8 atlases.
struct SpriteCrowd {
  static constexpr std::array<Vertex, 4> kCorners{Vertex{{0, 0}, {0, 1}}, Vertex{{1, 0}, {1, 1}},
                                                  Vertex{{1, 1}, {1, 0}}, Vertex{{0, 1}, {0, 0}}};
  static constexpr std::array<uint16_t, 6> kIndices{0, 1, 2, 0, 2, 3};
  std::vector<std::shared_ptr<Texture>> atlases;
  std::vector<DrawItem> sprites;

  SpriteCrowd() {
    for (int i = 0; i < 8; ++i) atlases.push_back(std::make_shared<Texture>(Picture{1024, 1024, {}}));
    for (int i = 0; i < 5000; ++i) {
      // 71 and 83 share no factor and 71 times 83 is 5,893, so no two of the 5,000 sprites lie in
      // the same place.
      const auto x = static_cast<float>(i % 71), y = static_cast<float>(i % 83);
      // Layer and atlas both follow from i modulo 8, so each layer holds sprites of a single
      // atlas: sprites 1, 9 and 17 all get atlas 7 and layer 5.
      sprites.push_back({.vertices = kCorners,
                         .indices = kIndices,
                         .texture = atlases[static_cast<size_t>(i * 7 % 8)].get(),
                         .layer = i * 5 % 8,
                         .transform = Affine::From({x, y}, x, {1, 1})});
    }
  }
};

DrawPlan Batch(DrawList& list, const SpriteCrowd& crowd) {
  list.Clear();
  for (const DrawItem& sprite : crowd.sprites) list.Add(sprite);
  return list.Plan(8);
}

}  // namespace

FIGURE("draw calls for 5,000 sprites on 8 atlases in 8 layers", 20) {
  const SpriteCrowd crowd;
  DrawList list;
  return static_cast<double>(Batch(list, crowd).draws.size());
}

FIGURE("batching 5,000 sprites, against a plain loop that pushes their vertices into a vector", 2) {
  const SpriteCrowd crowd;
  DrawList list;
  std::vector<DrawPlan::Vertex> vertices;
  std::vector<uint32_t> indices;
  return bench::Ratio([&] { bench::Keep(Batch(list, crowd)); },
                      [&] {
                        vertices.clear();
                        indices.clear();
                        for (const DrawItem& sprite : crowd.sprites) {
                          // The second sprite starts at vertex 4, so its indices become 4, 5, 6,
                          // 4, 6, 7.
                          const auto first = static_cast<uint32_t>(vertices.size());
                          const uint32_t color = sprite.color.Packed();
                          for (const Vertex& v : sprite.vertices)
                            vertices.push_back({sprite.transform.Apply(v.position), v.uv, color, {}});
                          for (const uint16_t corner : sprite.indices) indices.push_back(first + corner);
                        }
                        bench::Keep(vertices);
                      });
}
