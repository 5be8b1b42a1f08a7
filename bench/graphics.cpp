#include "bench/Figure.h"
#include "engine/graphics/DrawList.h"

using namespace engine;

namespace {

// 5,000 sprites that lie around in 8 layers, each from one of 8 atlases.
struct Crowd {
  struct Sprite {
    std::array<Vertex, 4> corners;
    const Texture* atlas;
    int layer;
    Affine place;
  };
  std::vector<std::shared_ptr<Texture>> atlases;
  std::vector<Sprite> sprites;

  Crowd() {
    for (int i = 0; i < 8; ++i) atlases.push_back(std::make_shared<Texture>(Picture{1024, 1024, {}}));
    for (int i = 0; i < 5000; ++i) {
      const auto x = static_cast<float>(i % 71), y = static_cast<float>(i % 83);
      sprites.push_back({{Vertex{{0, 0}, {0, 1}}, Vertex{{1, 0}, {1, 1}}, Vertex{{1, 1}, {1, 0}}, Vertex{{0, 1}}},
                         atlases[static_cast<size_t>(i * 7 % 8)].get(),
                         i * 5 % 8,
                         Affine::From({x, y}, x, {1, 1})});
    }
  }
};

constexpr std::array<uint16_t, 6> kQuad{0, 1, 2, 0, 2, 3};

DrawPlan Build(DrawList& list, const Crowd& crowd) {
  list.Clear();
  for (const Crowd::Sprite& sprite : crowd.sprites)
    list.Add({.vertices = sprite.corners,
              .indices = kQuad,
              .texture = sprite.atlas,
              .layer = sprite.layer,
              .transform = sprite.place});
  return list.Plan(8);
}

}  // namespace

FIGURE("draw calls for 5,000 sprites on 8 atlases in 8 layers", 20) {
  const Crowd crowd;
  DrawList list;
  return static_cast<double>(Build(list, crowd).draws.size());
}

FIGURE("batching 5,000 sprites, against writing their vertices in a plain loop", 2) {
  const Crowd crowd;
  DrawList list;
  std::vector<DrawPlan::Vertex> vertices(crowd.sprites.size() * 4);
  std::vector<uint32_t> indices(crowd.sprites.size() * 6);
  return bench::Ratio([&] { bench::Keep(Build(list, crowd)); },
                      [&] {
                        DrawPlan::Vertex* vertex = vertices.data();
                        uint32_t *index = indices.data(), first = 0;
                        for (const Crowd::Sprite& sprite : crowd.sprites) {
                          for (const Vertex& v : sprite.corners)
                            *vertex++ = {sprite.place.Apply(v.position), v.uv, v.color, 0, 0, 0};
                          for (const uint16_t corner : kQuad) *index++ = first + corner;
                          first += 4;
                        }
                        bench::Keep(vertices);
                      });
}
