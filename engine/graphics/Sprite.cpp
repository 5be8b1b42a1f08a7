/*
 * Finds the smallest upright box around some vertices by tracking their lowest and highest
 * coordinates; no vertices give an empty box.
 */
#include "engine/graphics/Sprite.h"

namespace engine {

Rect BoxAround(std::span<const Vertex> vertices) {
  if (vertices.empty()) return {};
  Vec2 low = vertices.front().position, high = low;
  for (const Vertex& vertex : vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
