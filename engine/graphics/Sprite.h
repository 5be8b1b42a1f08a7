#pragma once
#include "engine/core/Geometry.h"
#include "engine/graphics/Picture.h"

namespace engine {

// A picture that can be drawn; one with a size but no pixels is drawn into (a camera's target, a portrait).
// It knows nothing of the graphics card: whoever draws keeps the card's copy under `id` for as long as the
// texture lives, and renews it when the revision has changed. So make textures shared.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  explicit Texture(Picture picture, bool smooth = true);
  const uint64_t id;  // never reused
  const bool smooth;  // filtered when scaled; false keeps hard pixels

  int Width() const { return _picture.width; }
  int Height() const { return _picture.height; }
  const Picture& Pixels() const { return _picture; }
  uint32_t Revision() const { return _revision; }
  // Overwrites a part, as glyph atlases do. The part must lie inside.
  void Write(int x, int y, const Picture& part);
  // The first and the end of the rows written since `revision`; 0 is before the texture was made.
  std::pair<int, int> RowsSince(uint32_t revision) const;

 private:
  Picture _picture;
  uint32_t _revision = 1;
  std::vector<uint32_t> _row_revisions;  // of each row, once any is overwritten
};

// A chequered one, shown in place of a picture that is missing or damaged.
std::shared_ptr<Texture> PlaceholderTexture();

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
