/*
 * Hands a renderer to whoever draws it, an Overlay above its object or else the Screen, and packs
 * its looks and place into a DrawItem. The choice is made when it is enabled and anew when a
 * parent changes.
 */
#include "engine/graphics/Renderer.h"

#include "engine/core/Engine.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Screen.h"

namespace engine {

bool ParseField(SortingLayer& field, std::string_view text) {
  field = SortingLayers::Find(text);
  // The field is set in either case; comparing the names tells whether the text was known.
  return SortingLayers::Name(field) == text;
}

void Renderer::OnEnabled() {
  _overlay = object().GetComponentInParent<Overlay>();
  if (_overlay) {
    _overlay->Add(*this);
  } else {
    engine().Get<Screen>().Add(*this);
  }
}

void Renderer::OnDisabled() {
  if (_overlay) _overlay->Remove(*this);
  // Screen::Remove passes over what it does not hold.
  engine().Get<Screen>().Remove(*this);
}

void Renderer::OnParentChanged(const SceneObject&, Keep) {
  if (!IsRunning()) return;
  // Called by class name, so that overrides of derived classes do not run again.
  Renderer::OnDisabled();
  Renderer::OnEnabled();
}

void Renderer::ListFields(FieldList& fields) {
  Component::ListFields(fields);
  fields.Add("color", color);
  fields.Add("sorting_layer", sorting_layer);
  fields.Add("sorting_order", sorting_order);
  fields.Add("material", material);
}

DrawItem Renderer::MakeItem() const {
  return {.material = &material,
          .layer = sorting_layer,
          .order = sorting_order,
          .transform = object().ToWorldMatrix(),
          .color = color};
}

void Renderer::Add(DrawList& list, const Mesh& mesh, const Texture* texture, const Rect& solid) const {
  DrawItem item = MakeItem();
  item.vertices = mesh.vertices;
  item.indices = mesh.indices;
  item.texture = texture;
  item.solid = solid;
  list.Add(item);
}

}  // namespace engine
