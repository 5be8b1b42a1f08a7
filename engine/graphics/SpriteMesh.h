#pragma once
#include "engine/graphics/Sprite.h"

namespace engine {

// How a sprite fills a box that is larger or smaller than itself.
enum class SpriteMode {
  Stretched,  // as a whole
  Sliced,     // its borders keep their size, what is between them is stretched
  Tiled,      // repeated from the lower left corner, cut off at the others
};
bool FromText(std::string_view text, SpriteMode& mode);

// Adds the triangles of a sprite that fills `box`, as far as they are inside `shown`. `pixel` is the size of
// one of its pixels in the units of the box: it says how large borders and tiles are. Gives the part of the box in
// which all below is hidden.
Rect AddSprite(Mesh& mesh, const Sprite& sprite, SpriteMode mode, const Rect& box, const Rect& shown, float pixel,
               uint32_t color = 0xFFFFFFFF);

}  // namespace engine
