#include "engine/graphics/SpriteMesh.h"

#include "engine/graphics/Texture.h"

namespace engine {

bool FromText(std::string_view text, SpriteMode& mode) {
  constexpr std::array<std::string_view, 3> kNames{"stretched", "sliced", "tiled"};
  const auto found = std::ranges::find(kNames, text);
  if (found == kNames.end()) return false;
  mode = static_cast<SpriteMode>(found - kNames.begin());
  return true;
}

namespace {

// Draws parts of one sprite, cut to what is shown.
struct Cutter {
  Mesh& mesh;
  const Sprite& sprite;
  const Rect& shown;
  uint32_t color;

  // `part` is in pixels from the sprite's lower left corner.
  void Add(const Rect& box, const Rect& part) const {
    const Vec2 low{std::max(box.x, shown.x), std::max(box.y, shown.y)};
    const Vec2 high{std::min(box.Right(), shown.Right()), std::min(box.Top(), shown.Top())};
    if (low.x >= high.x || low.y >= high.y) return;
    const auto at = [&](float x, float y) {
      const float right = part.x + (x - box.x) / box.width * part.width;
      const float up = part.y + (y - box.y) / box.height * part.height;
      return Vertex{
          {x, y},
          {(static_cast<float>(sprite.x) + right) / static_cast<float>(sprite.texture->Width()),
           (static_cast<float>(sprite.y + sprite.height) - up) / static_cast<float>(sprite.texture->Height())},
          color};
    };
    mesh.AddQuad({at(low.x, low.y), at(high.x, low.y), at(high.x, high.y), at(low.x, high.y)});
  }
};

struct Span {
  float first, last;
};

// The four lines that cut a side, in pixels of the sprite and in the box. Borders shrink when there is no
// room.
struct Cuts {
  std::array<float, 4> from, to;

  Cuts(int size, int first, int last, float start, float length, float pixel) {
    const auto whole = static_cast<float>(size), a = static_cast<float>(first), b = static_cast<float>(last);
    const float scale = std::min(pixel, a + b > 0 ? length / (a + b) : pixel);
    from = {0, a, whole - b, whole};
    to = {start, start + a * scale, start + length - b * scale, start + length};
  }

  // Where the part between two pixels of the sprite has come to.
  Span Between(float first, float last) const {
    size_t low = 0, high = 2;
    while (low < 2 && first >= from[low + 1]) ++low;
    while (high > 0 && last <= from[high]) --high;
    const auto at = [this](size_t i, float pixel) {
      return to[i] + (pixel - from[i]) / (from[i + 1] - from[i]) * (to[i + 1] - to[i]);
    };
    return {at(low, first), at(high, last)};
  }
};

// The same for tiles, which go on into each other where a whole side is solid.
Span BetweenTiles(float first, float last, int size, float start, float length, float pixel) {
  if (first <= 0 && last >= static_cast<float>(size)) return {start, start + length - pixel / 2};
  return {start + first * pixel, start + std::min(last * pixel, length)};
}

// Where the solid part of a sprite lies in the box that it fills.
Rect SolidIn(const Rect& box, const Sprite& sprite, SpriteMode mode, float pixel) {
  const Rect& solid = sprite.solid;
  if (solid.width <= 0) return {};
  const bool is_sliced = mode == SpriteMode::Sliced, is_tiled = mode == SpriteMode::Tiled;
  const Cuts columns(sprite.width, is_sliced ? sprite.left : 0, is_sliced ? sprite.right : 0, box.x, box.width, pixel);
  const Cuts rows(sprite.height, is_sliced ? sprite.bottom : 0, is_sliced ? sprite.top : 0, box.y, box.height, pixel);
  const Span across = is_tiled ? BetweenTiles(solid.x, solid.Right(), sprite.width, box.x, box.width, pixel)
                               : columns.Between(solid.x, solid.Right());
  const Span up = is_tiled ? BetweenTiles(solid.y, solid.Top(), sprite.height, box.y, box.height, pixel)
                           : rows.Between(solid.y, solid.Top());
  return {across.first, up.first, across.last - across.first, up.last - up.first};
}

}  // namespace

Rect AddSprite(Mesh& mesh, const Sprite& sprite, SpriteMode mode, const Rect& box, const Rect& shown, float pixel,
               uint32_t color) {
  if (!sprite.texture || sprite.texture->Width() <= 0 || sprite.texture->Height() <= 0) return {};
  const Cutter cutter{mesh, sprite, shown, color};
  const auto width = static_cast<float>(sprite.width), height = static_cast<float>(sprite.height);
  const float across = width * pixel, up = height * pixel;
  constexpr float kMostTiles = 10000;  // what a mesh can hold, with room
  if (mode == SpriteMode::Tiled && !(across > 0 && up > 0 && box.width / across * (box.height / up) < kMostTiles))
    mode = SpriteMode::Stretched;
  if (mode == SpriteMode::Tiled) {
    const float sliver = pixel / 2;  // a size that was rounded up begins no further tile: it would show as a line
    for (float y = box.y; y < box.Top() - sliver; y += up)
      for (float x = box.x; x < box.Right() - sliver; x += across) {
        const float w = std::min(across, box.Right() - x), h = std::min(up, box.Top() - y);
        cutter.Add({x, y, w, h}, {0, 0, w / pixel, h / pixel});
      }
  } else if (mode == SpriteMode::Sliced) {
    const Cuts columns(sprite.width, sprite.left, sprite.right, box.x, box.width, pixel);
    const Cuts rows(sprite.height, sprite.bottom, sprite.top, box.y, box.height, pixel);
    for (size_t y = 0; y < 3; ++y)
      for (size_t x = 0; x < 3; ++x)
        cutter.Add(
            {columns.to[x], rows.to[y], columns.to[x + 1] - columns.to[x], rows.to[y + 1] - rows.to[y]},
            {columns.from[x], rows.from[y], columns.from[x + 1] - columns.from[x], rows.from[y + 1] - rows.from[y]});
  } else {
    cutter.Add(box, {0, 0, width, height});
  }
  return color >> 24 == 255 ? SolidIn(box, sprite, mode, pixel).Within(shown) : Rect();
}

}  // namespace engine
