#pragma once
#include "engine/core/Geometry.h"

namespace engine {

class Texture;

// A part of a texture, as authored: what images and sprite renderers show.
struct Sprite {
  std::string name;
  std::shared_ptr<Texture> texture;
  // In pixels, from the texture's top left corner.
  int x = 0, y = 0, width = 0, height = 0;
  Vec2 pivot{0.5f, 0.5f};       // 0..1 from the lower left corner
  float pixels_per_unit = 100;  // the size in the world; the UI shows a pixel as a unit
  // Borders that keep their size when the sprite is stretched (nine-slice), in pixels.
  int left = 0, right = 0, top = 0, bottom = 0;
  Rect solid{};  // the part that hides all below it, in pixels from the lower left corner

  Vec2 WorldSize() const {
    return {static_cast<float>(width) / pixels_per_unit, static_cast<float>(height) / pixels_per_unit};
  }
};

using SpritePointer = std::shared_ptr<const Sprite>;
// As authored: the name of one of the Drawings, or nothing. A wrong one shows as a placeholder.
bool ParseField(SpritePointer& field, std::string_view name);

// One corner of a triangle. `uv` runs 0..1 from the texture's top left corner; `color` is Color::Packed().
struct Vertex {
  Vec2 position;
  Vec2 uv{};
  uint32_t color = 0xFFFFFFFF;
};

Rect BoxAround(std::span<const Vertex> vertices);

// Triangles over one texture: what text, skeletons, particles and widgets hand to whoever draws.
struct Mesh {
  std::vector<Vertex> vertices;
  std::vector<uint16_t> indices;

  void Clear() { vertices.clear(), indices.clear(); }
  Rect Box() const { return BoxAround(vertices); }
  // Corners in the order lower left, lower right, upper right, upper left.
  void AddQuad(const std::array<Vertex, 4>& corners) {
    const auto first = static_cast<uint16_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(first + corner));
  }
};

}  // namespace engine
