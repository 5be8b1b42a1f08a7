/*
 * Draws the skeleton's meshes through the UI's brush, enlarged by `unit` from the skeleton's
 * lengths to those of the UI. Posing moves the skeleton on by the engine's clock.
 */
#include "engine/skeleton/SkeletonImage.h"

#include "engine/core/Engine.h"
#include "engine/graphics/DrawList.h"

namespace engine {

REGISTER_COMPONENT(SkeletonImage);

void SkeletonImage::ListFields(FieldList& fields) {
  Graphic::ListFields(fields);
  ListSkeletonFields(fields);
  fields.Add("unit", unit);
}

// The tighter side decides: a body of 2 by 4 in a room of 300 by 400 gives min(150, 100) = 100. A
// body without width or height leaves `unit` alone.
void SkeletonImage::FitInto(Vec2 room) {
  const Rect body = skeleton().Box();
  if (body.width > 0 && body.height > 0) unit = std::min(room.x / body.width, room.y / body.height);
}

void SkeletonImage::OnPose() { MoveOn(engine().clock); }

void SkeletonImage::Draw(const Brush& brush) {
  for (const SkeletonMesh& mesh : skeleton().Meshes())
    brush.list.Add({.vertices = mesh.mesh.vertices,
                    .indices = mesh.mesh.indices,
                    .texture = mesh.texture.get(),
                    .material = UsedEffects(),
                    .transform = brush.to_screen * Affine{unit, 0, 0, unit, 0, 0},
                    .color = color.WithAlpha(color.a * brush.alpha)});
}

}  // namespace engine
