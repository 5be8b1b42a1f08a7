#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/core/Engine.h"

namespace engine {

REGISTER_COMPONENT(SkeletonRenderer);
REGISTER_COMPONENT(SkeletonPart);

// ---- SkeletonRenderer ----

void SkeletonRenderer::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  ListSkeletonFields(fields);
}

void SkeletonRenderer::OnPose() { MoveOn(engine().clock); }

Rect SkeletonRenderer::Bounds() const { return object().ToWorldMatrix().ApplyBox(skeleton().Box()); }

void SkeletonRenderer::Draw(DrawList& list) {
  for (const SkeletonMesh& mesh : skeleton().Meshes())
    if (mesh.part == 0) Add(list, mesh.mesh, mesh.texture.get());
}

void SkeletonRenderer::SplitAt(std::vector<std::string> slots, int32_t order_step) {
  for (const SkeletonPart* part : object().GetComponentsInChildren<SkeletonPart>(true))
    if (part->Whole() == this) part->object().Destroy();
  skeleton().SetSeparators(std::move(slots));
  int32_t count = 0;
  for (const int slot : skeleton().DrawOrder()) {
    const std::string& name = skeleton().Data().slots[static_cast<size_t>(slot)].name;
    if (std::ranges::find(skeleton().Separators(), name) == skeleton().Separators().end()) continue;
    SceneObject& child = object().AddChild(name);
    child.layer = object().layer;
    SkeletonPart& part = child.AddComponent<SkeletonPart>();
    part.part = ++count;
    part.sorting_layer = sorting_layer;
    part.sorting_order = sorting_order + count * order_step;
  }
}

// ---- SkeletonPart ----

void SkeletonPart::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("part", part);
}

const SkeletonRenderer* SkeletonPart::Whole() const {
  const SceneObject* parent = object().Parent();
  return parent ? parent->GetComponent<SkeletonRenderer>() : nullptr;
}

Rect SkeletonPart::Bounds() const {
  const SkeletonRenderer* whole = Whole();
  return whole ? object().ToWorldMatrix().ApplyBox(whole->skeleton().Box(part)) : Rect();
}

void SkeletonPart::Draw(DrawList& list) {
  const SkeletonRenderer* whole = Whole();
  if (!whole) return;
  color = whole->color;
  material = whole->material;
  for (const SkeletonMesh& mesh : whole->skeleton().Meshes())
    if (mesh.part == part) Add(list, mesh.mesh, mesh.texture.get());
}

}  // namespace engine
