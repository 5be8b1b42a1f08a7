/*
 * Turns a sprite into triangles in the object's own units, mirrors them about the pivot and passes
 * them on with the rectangle that hides all below. Box puts the pivot at the origin, which is why
 * Mirror needs no offset; Bounds and Draw both build on the two.
 */
#include "engine/graphics/SpriteRenderer.h"

#include "engine/core/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(SpriteRenderer);

void SpriteRenderer::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("sprite", sprite);
  fields.Add("flip_x", flip_x);
  fields.Add("flip_y", flip_y);
  fields.Add("mode", mode);
  fields.Add("size", size);
}

Vec2 SpriteRenderer::DrawnSize() const {
  if (!sprite) return {};
  return size == Vec2() ? sprite->WorldSize() : size;
}

// Unmirrored.
Rect SpriteRenderer::Box() const {
  if (!sprite) return {};
  const Vec2 drawn = DrawnSize(), corner = -(drawn * sprite->pivot);
  return {corner.x, corner.y, drawn.x, drawn.y};
}

static Affine Mirror(bool x, bool y) { return {x ? -1.0f : 1.0f, 0, 0, y ? -1.0f : 1.0f, 0, 0}; }

Rect SpriteRenderer::Bounds() const { return (object().ToWorldMatrix() * Mirror(flip_x, flip_y)).ApplyBox(Box()); }

void SpriteRenderer::Draw(DrawList& list) {
  if (!sprite) return;
  static Mesh mesh;
  mesh.Clear();
  const Rect box = Box();
  Rect solid;
  if (scroll == Vec2()) {
    solid = AddSprite(mesh, *sprite, mode, box, box, 1 / sprite->pixels_per_unit);
  } else {
    // Only the fraction counts: a scroll of 2.25 or -0.75 shifts by a quarter of a sprite. The
    // tiled area starts that much further left and down and grows by as much, so its right and top
    // edges stay; `box` cuts off the rest.
    const Vec2 run = Vec2(scroll.x - std::floor(scroll.x), scroll.y - std::floor(scroll.y)) * sprite->WorldSize();
    const Rect tiles{box.x - run.x, box.y - run.y, box.width + run.x, box.height + run.y};
    solid = AddSprite(mesh, *sprite, SpriteMode::Tiled, tiles, box, 1 / sprite->pixels_per_unit);
  }
  if (flip_x || flip_y) {
    for (Vertex& vertex : mesh.vertices) vertex.position = Mirror(flip_x, flip_y).Apply(vertex.position);
    solid = Mirror(flip_x, flip_y).ApplyBox(solid);
  }
  Add(list, mesh, sprite->texture.get(), solid);
}

}  // namespace engine
