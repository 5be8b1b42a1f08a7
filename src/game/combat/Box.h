#pragma once
#include "engine/core/Geometry.h"

// An upright box in world units, by its sides. A local box is seen from its entity's place.
struct Box {
  float min_x = 0, min_y = 0, max_x = 0, max_y = 0;

  static constexpr Box Of(const engine::Rect& rect) { return {rect.x, rect.y, rect.Right(), rect.Top()}; }

  constexpr float Width() const { return max_x - min_x; }
  constexpr float Height() const { return max_y - min_y; }
  constexpr engine::Vec2 Center() const { return {(min_x + max_x) / 2, (min_y + max_y) / 2}; }
  constexpr Box Shifted(engine::Vec2 by) const { return {min_x + by.x, min_y + by.y, max_x + by.x, max_y + by.y}; }
  constexpr Box Mirrored() const { return {-max_x, min_y, -min_x, max_y}; }
  // Tells whether the two share at least an edge.
  constexpr bool Overlaps(const Box& other) const {
    return min_x <= other.max_x && other.min_x <= max_x && min_y <= other.max_y && other.min_y <= max_y;
  }
  friend constexpr bool operator==(const Box&, const Box&) = default;
};

// The name of a box, kept as a number so that finding a box compares no letters. A literal costs nothing when the
// game runs; make the name of a table's text once, and keep it.
class BoxName {
 public:
  constexpr BoxName() = default;
  template <size_t kSize>
  consteval BoxName(const char (&name)[kSize]) : BoxName(std::string_view(name)) {}
  BoxName(const std::string& name) : BoxName(std::string_view(name)) {}
  constexpr explicit BoxName(std::string_view name) {
    for (const char letter : name) _hash = (_hash ^ static_cast<uint8_t>(letter)) * 0x100000001B3u;
  }
  friend constexpr bool operator==(BoxName, BoxName) = default;

 private:
  uint64_t _hash = 0xCBF29CE484222325u;
};
