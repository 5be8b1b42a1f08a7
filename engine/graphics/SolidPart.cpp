#include "engine/graphics/SolidPart.h"

namespace engine {

// The picture is looked at in at most so many squares a side, which is near
// enough and quick.
static constexpr int kSquares = 48;

static bool IsSolid(const Picture& picture, int left, int top, int right, int bottom) {
  for (int y = top; y < bottom; ++y) {
    const uint8_t* row = &picture.pixels[static_cast<size_t>(y) * static_cast<size_t>(picture.width) * 4];
    uint8_t opacity = 255;
    for (int x = left; x < right; ++x) opacity &= row[x * 4 + 3];
    if (opacity != 255) return false;
  }
  return true;
}

Rect SolidPart(const Picture& picture) {
  if (picture.Empty()) return {};
  const int width = picture.width, height = picture.height;
  const int side = (std::max(width, height) + kSquares - 1) / kSquares;
  const auto count = [side](int length) { return (length + side - 1) / side; };
  std::array<int, kSquares> solid_above{};  // how many pixels, without a gap, in
                                            // each column of squares
  int left = 0, top = 0, right = 0, bottom = 0;
  for (int row = 0; row < count(height); ++row) {
    const int low = std::min(height, (row + 1) * side);
    for (int i = 0; i < count(width); ++i) {
      int& above = solid_above[static_cast<size_t>(i)];
      above =
          IsSolid(picture, i * side, row * side, std::min(width, (i + 1) * side), low) ? above + low - row * side : 0;
    }
    for (int first = 0; first < count(width); ++first) {
      int tall = height;
      for (int last = first; last < count(width); ++last) {
        tall = std::min(tall, solid_above[static_cast<size_t>(last)]);
        const int end = std::min(width, (last + 1) * side);
        if (tall * (end - first * side) <= (right - left) * (bottom - top)) continue;
        left = first * side, right = end, top = low - tall, bottom = low;
      }
    }
  }
  // Between two pixels a scaled picture is a mixture of both; beyond its sides
  // it goes on as it ends.
  left += left > 0, top += top > 0, right -= right < width, bottom -= bottom < height;
  if (left >= right || top >= bottom) return {};
  return {static_cast<float>(left), static_cast<float>(height - bottom), static_cast<float>(right - left),
          static_cast<float>(bottom - top)};
}

}  // namespace engine
