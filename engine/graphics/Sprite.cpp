#include "engine/graphics/Sprite.h"

#include <atomic>

namespace engine {

static uint64_t NextTextureId() {
  static std::atomic<uint64_t> last = 0;  // pictures are decoded on workers too
  return ++last;
}

Texture::Texture(Picture picture, bool smooth) : id(NextTextureId()), smooth(smooth), _picture(std::move(picture)) {}

void Texture::Write(int x, int y, const Picture& part) {
  for (int row = 0; row < part.height; ++row) {
    const size_t to = (static_cast<size_t>(y + row) * static_cast<size_t>(_picture.width) + static_cast<size_t>(x)) * 4;
    const size_t count = static_cast<size_t>(part.width) * 4;
    std::copy_n(part.pixels.begin() + static_cast<ptrdiff_t>(static_cast<size_t>(row) * count), count,
                _picture.pixels.begin() + static_cast<ptrdiff_t>(to));
  }
  ++_revision;
  _row_revisions.resize(static_cast<size_t>(_picture.height), 1);
  std::fill_n(_row_revisions.begin() + y, part.height, _revision);
}

std::pair<int, int> Texture::RowsSince(uint32_t revision) const {
  if (revision == 0) return {0, _picture.height};
  const auto newer = [revision](uint32_t row) { return row > revision; };
  const auto first = std::ranges::find_if(_row_revisions, newer);
  const auto last = std::find_if(_row_revisions.rbegin(), std::make_reverse_iterator(first), newer);
  return {static_cast<int>(first - _row_revisions.begin()), static_cast<int>(last.base() - _row_revisions.begin())};
}

Rect BoxAround(std::span<const Vertex> vertices) {
  if (vertices.empty()) return {};
  Vec2 low = vertices.front().position, high = low;
  for (const Vertex& vertex : vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

std::shared_ptr<Texture> PlaceholderTexture() {
  static const std::shared_ptr<Texture> texture = [] {
    constexpr int kSize = 64, kSquare = 8;
    Picture board{kSize, kSize, {}};
    for (int i = 0; i < kSize * kSize; ++i) {
      const bool bright = (i % kSize / kSquare + i / kSize / kSquare) % 2;
      for (int channel : bright ? std::array{232, 71, 91, 255} : std::array{51, 38, 79, 255})
        board.pixels.push_back(static_cast<uint8_t>(channel));
    }
    return std::make_shared<Texture>(std::move(board), false);
  }();
  return texture;
}

}  // namespace engine
