#pragma once
#include "engine/ui/Event.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/Widget.h"

namespace engine {

// Something that the player presses or pulls. Its picture is an Image on the same object, which has looks of
// its own for a control that is pressed or off.
class Control : public Widget, public PressListener {
 public:
  bool interactable = true;
  // How far its content sinks while it is pressed, in units.
  Vec2 press_shift;

  // On, and all groups above are.
  bool IsInteractable() const;
  bool IsPressed() const { return _is_pressed; }

  void OnPointerDown(const PointerEvent&) override { _is_pressed = IsInteractable(); }
  void OnPointerUp(const PointerEvent&) override { _is_pressed = false; }
  void PrepareLook(Brush& brush) override;
  void PrepareContent(Brush& brush) override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  bool _is_pressed = false;
};

class Button final : public Control {
 public:
  Event<> clicked;
  // As if the player had.
  void Click();

  void OnPointerClick(const PointerEvent&) override { Click(); }
  void ListFields(FieldList& fields) override;
};

// All buttons on an object and below it, on or off.
void SetButtonsInteractable(const SceneObject& object, bool interactable, bool also_inactive = false);

}  // namespace engine
