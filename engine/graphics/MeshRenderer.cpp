/*
 * Finds the world box of a mesh from its own box.
 */
#include "engine/graphics/MeshRenderer.h"

#include "engine/core/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(MeshRenderer);

Rect MeshRenderer::Bounds() const { return object().ToWorldMatrix().ApplyBox(mesh.Box()); }

}  // namespace engine
