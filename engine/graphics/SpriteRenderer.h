#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteMesh.h"

namespace engine {

// Shows a sprite in the world, its pivot at the object's place.
class SpriteRenderer final : public Renderer {
 public:
  SpritePointer sprite;
  bool flip_x = false, flip_y = false;  // mirrored about the pivot
  SpriteMode mode = SpriteMode::Stretched;
  Vec2 size;  // in the object's units; (0, 0): the sprite's own
  // How far the picture has run to the left and down inside its box, in sizes of the sprite. It is tiled
  // then.
  Vec2 scroll;

  // As it is drawn, before the object's scale.
  Vec2 DrawnSize() const;

  Rect Bounds() const override;
  void Draw(DrawList& list) override;
  void ListFields(FieldList& fields) override;

 private:
  Rect Box() const;
};

}  // namespace engine
