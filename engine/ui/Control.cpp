/*
 * Records presses and hands them to the brush when the control is drawn. Whether a control may
 * react is not stored but worked out afresh from the groups above it.
 */
#include "engine/ui/Control.h"

#include "engine/ui/CanvasGroup.h"

namespace engine {

REGISTER_COMPONENT(Button);
OPERATION(Button, Click);

void Control::ListFields(FieldList& fields) {
  fields.Add("interactable", interactable);
  fields.Add("press_shift", press_shift);
}

bool Control::IsInteractable() const {
  if (!interactable || !IsRunning()) return false;
  // Begins at the control itself, so a group on the same object counts too; a disabled group does
  // not.
  for (const SceneObject* at = &object(); at; at = at->Parent()) {
    const auto* group = at->GetComponent<CanvasGroup>();
    if (group && group->IsEnabled() && !group->interactable) return false;
  }
  return true;
}

void Control::OnDisabled() {
  _is_pressed = false;
  Widget::OnDisabled();
}

void Control::PrepareLook(Brush& brush) {
  // Only ever switches off: what the brush brings as off stays so.
  brush.interactable &= interactable;
  brush.pressed = _is_pressed;
}

void Control::PrepareContent(Brush& brush) {
  if (_is_pressed) brush.shift += brush.to_screen.ApplyVector(press_shift);
}

// ---- Button ----

void Button::ListFields(FieldList& fields) {
  Control::ListFields(fields);
  fields.Add("click", clicked);
}

void Button::Click() {
  // Asked here because code and layouts reach Click as well as touches.
  if (IsInteractable()) clicked.Tell(object());
}

void SetButtonsInteractable(const SceneObject& object, bool interactable, bool also_inactive) {
  object.Visit<Button>(also_inactive, [&](Button& button) {
    button.interactable = interactable;
    return true;
  });
}

}  // namespace engine
