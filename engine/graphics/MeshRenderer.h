#pragma once
#include "engine/graphics/Renderer.h"

namespace engine {

// Shows any triangles over a texture, or over none: a plain colour.
class MeshRenderer final : public Renderer {
 public:
  Mesh mesh;  // in the object's units; may change in every frame
  std::shared_ptr<const Texture> texture;

  Rect Bounds() const override;
  void Draw(DrawList& list) override { Add(list, mesh, texture.get()); }
};

}  // namespace engine
