#pragma once
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Picture.h"

namespace engine {

// A light as it is drawn: full in the middle, gone at `range`.
struct LightSpot {
  Vec2 position{};
  float range = 1;      // in the units of the list
  float intensity = 1;  // 1 shows lit things in the light's colour as they are; more makes them brighter
  Color color{};
  float direction = 0;  // of the cone's middle, in degrees from the right, counter-clockwise
  float cone = 360;     // opening in degrees; 360 shines all around
  float height = 0;     // above the list; the cone then points straight at it
};

// How and where a list is seen.
struct View {
  Affine to_clip{};                 // from the units of the list to -1..1 across and up the viewport
  Rect viewport{0, 0, 1, 1};        // the part of the target that is drawn on, 0..1 from the lower left
  const Texture* target = nullptr;  // a texture without pixels of its own; none: the screen
  std::optional<Color> clear{};     // fills the viewport first
  Color ambient{};                  // how lit things look where no light falls
  std::span<const LightSpot> lights{};
  float block = 0;  // from 2 on, the picture is coarsened to squares of so many pixels
};

// Draws lists on the screen or into textures with OpenGL ES 3.0, on the context that is current. The pixels of
// textures are taken to the graphics card here, kept for as long as their textures live, and given back at the painter's
// end, for the next one. So there is one at a time; nobody else calls OpenGL.
class Painter {
 public:
  Painter();
  ~Painter();

  // The screen's size in pixels; drawing follows it from the next list on.
  void Resize(int width, int height);
  void Draw(DrawList& list, const View& view);
  // Takes the pixels of a texture before it is drawn: with a large one that takes longer than a fight can spare.
  void Take(const Texture& texture);
  // What has been drawn on the screen since the last swap, or what a texture shows.
  Picture Read(const Texture* texture = nullptr);

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

}  // namespace engine
