#pragma once
#include "engine/graphics/Picture.h"

namespace engine {

// Drawings (SVG) that took long to make, as pixels in a folder beside the program: the next start only reads them.
class KeptPictures {
 public:
  // `svg` at a size in pixels. Made by `draw` when it is not there yet.
  static Picture Get(std::span<const uint8_t> svg, int width, int height, const std::function<Picture()>& draw);
};

}  // namespace engine
