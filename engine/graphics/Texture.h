#pragma once
#include "engine/graphics/Picture.h"

namespace engine {

// A picture that can be drawn, written to, and drawn into (a camera's target, a portrait). Its pixels wait here until
// the painter takes them. From then on the graphics card has the only copy, for as long as the texture lives: so make
// textures shared. `Painter::Read` gives the pixels of any.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  // One with a size but no pixels begins clear.
  explicit Texture(Picture picture, bool smooth = true);
  const uint64_t id;  // never reused
  const bool smooth;  // filtered when scaled; false keeps hard pixels

  int Width() const { return _width; }
  int Height() const { return _height; }
  // Overwrites a part, as glyph atlases do. The part must lie inside.
  void Write(int x, int y, Picture part);

  struct Part {
    int x, y;
    Picture picture;
  };
  // What no painter has taken yet, the oldest first. Taking it changes nothing of what the texture shows.
  mutable std::vector<Part> waiting;
  // All of these as one picture of the texture's size; empty if there are none.
  Picture WaitingPixels() const;

 private:
  int _width, _height;
};

// A chequered one, shown in place of a picture that is missing or damaged.
std::shared_ptr<Texture> PlaceholderTexture();

}  // namespace engine
