/*
 * Enters the group in its object's RectTransform while it is enabled, and takes it out again when
 * it is disabled.
 */
#include "engine/ui/CanvasGroup.h"

#include "engine/ui/RectTransform.h"

namespace engine {

REGISTER_COMPONENT(CanvasGroup);

void CanvasGroup::OnEnabled() { RectTransform::Need(object())._canvas_group = this; }
void CanvasGroup::OnDisabled() { RectTransform::Need(object())._canvas_group = nullptr; }

void CanvasGroup::ListFields(FieldList& fields) {
  fields.Add("alpha", alpha);
  fields.Add("interactable", interactable);
}

}  // namespace engine
