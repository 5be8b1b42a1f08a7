/*
 * Hands meshes to the draw list with the place and opacity of the brush, and keeps the list of
 * running widgets in each RectTransform up to date as they are enabled and disabled. Both changes
 * mark the layout, since a widget may ask for a size.
 */
#include "engine/ui/Widget.h"

#include "engine/graphics/DrawList.h"

namespace engine {

REGISTER_COMPONENT(TouchArea);

void Brush::Draw(const Mesh& mesh, const Texture* texture, const Material* material, const Rect& solid) const {
  if (mesh.indices.empty()) return;
  list.Add({.vertices = mesh.vertices,
            .indices = mesh.indices,
            .texture = texture,
            .material = material,
            .transform = to_screen,
            .color = Color{1, 1, 1, alpha},
            .solid = solid});
}

void Brush::ClipTo(const Rect& area) {
  // The area sinks with the shifted content, and an inner clip can only narrow the outer one.
  clip = Rect{area.x + shift.x, area.y + shift.y, area.width, area.height}.Within(clip);
}

void Widget::OnEnabled() {
  RectTransform& own = rect();
  // In the order of the components, whichever was enabled first.
  auto& widgets = own._widgets;
  widgets.clear();
  for (const auto& component : object().Components()) {
    auto* widget = dynamic_cast<Widget*>(component.get());
    if (widget && widget->IsRunning()) widgets.push_back(widget);
  }
  own.MarkLayout();
}

void Widget::OnDisabled() {
  // The object may have no RectTransform here, and then there is no list to leave.
  if (RectTransform* own = RectTransform::Of(object())) {
    std::erase(own->_widgets, this);
    own->MarkLayout();
  }
}

void Graphic::ListFields(FieldList& fields) {
  fields.Add("color", color);
  fields.Add("takes_pointer", takes_pointer);
  fields.Add("effects", effects);
}

const Material* Graphic::UsedEffects() const {
  static const Material none;
  // Null means that every effect has its default value.
  return effects == none ? nullptr : &effects;
}

}  // namespace engine
