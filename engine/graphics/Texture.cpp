/*
 * Queues pixels as rectangular writes until a painter takes them, and can lay the queued writes
 * over each other into one picture.
 */
#include "engine/graphics/Texture.h"

#include <atomic>

namespace engine {

// Counts up before it returns, so the first id is 1.
static uint64_t NextTextureId() {
  static std::atomic<uint64_t> last = 0;  // pictures are decoded on workers too
  return ++last;
}

Texture::Texture(Picture picture, bool smooth)
    : id(NextTextureId()), smooth(smooth), _width(picture.width), _height(picture.height) {
  // An empty picture still gives the texture its size, but queues nothing.
  if (!picture.Empty()) Write(0, 0, std::move(picture));
}

void Texture::Write(int x, int y, Picture part) { waiting.push_back({x, y, std::move(part)}); }

Picture Texture::WaitingPixels() const {
  if (waiting.empty()) return {};
  const size_t row = static_cast<size_t>(_width) * 4;
  Picture whole{_width, _height, std::vector<uint8_t>(row * static_cast<size_t>(_height))};
  // Goes from the oldest to the newest, so the later write wins where two overlap. Pixels that
  // none covers stay zero.
  for (const auto& [x, y, part] : waiting) {
    const size_t part_row = static_cast<size_t>(part.width) * 4;
    for (size_t line = 0; line < static_cast<size_t>(part.height); ++line)
      std::copy_n(&part.pixels[line * part_row], part_row,
                  &whole.pixels[(static_cast<size_t>(y) + line) * row + static_cast<size_t>(x) * 4]);
  }
  return whole;
}

std::shared_ptr<Texture> PlaceholderTexture() {
  static const std::shared_ptr<Texture> texture = [] {
    constexpr int kSize = 64, kSquare = 8;
    Picture board{kSize, kSize, {}};
    for (int i = 0; i < kSize * kSize; ++i) {
      // Adds the square's column and row: pixel 8 gives 1 + 0, odd and bright; pixel 520 gives 1 +
      // 1, even and dark.
      const bool bright = (i % kSize / kSquare + i / kSize / kSquare) % 2;
      for (int channel : bright ? std::array{232, 71, 91, 255} : std::array{51, 38, 79, 255})
        board.pixels.push_back(static_cast<uint8_t>(channel));
    }
    return std::make_shared<Texture>(std::move(board), false);
  }();
  return texture;
}

}  // namespace engine
