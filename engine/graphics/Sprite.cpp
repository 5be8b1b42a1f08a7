#include "engine/graphics/Sprite.h"

#include <atomic>

namespace engine {

static uint64_t NextTextureId() {
  static std::atomic<uint64_t> last = 0;  // pictures are decoded on workers too
  return ++last;
}

Texture::Texture(Picture picture, bool smooth)
    : id(NextTextureId()), smooth(smooth), _picture(std::move(picture)) {}

void Texture::Write(int x, int y, const Picture& part) {
  for (int row = 0; row < part.height; ++row) {
    const size_t to =
        (static_cast<size_t>(y + row) * static_cast<size_t>(_picture.width) + static_cast<size_t>(x)) * 4;
    const size_t count = static_cast<size_t>(part.width) * 4;
    std::copy_n(part.pixels.begin() + static_cast<ptrdiff_t>(static_cast<size_t>(row) * count), count,
                _picture.pixels.begin() + static_cast<ptrdiff_t>(to));
  }
  ++_revision;
}

}  // namespace engine
