/*
 * Keeps a value within its limits and sets the anchors of fill and handle by its share of the way.
 * Press and drag both go through Pull to SetValue, which tells listeners only if the limited value
 * differs from before.
 */
#include "engine/ui/Slider.h"

namespace engine {

REGISTER_COMPONENT(Slider);
OPERATION(Slider, SetValue);

void Slider::ListFields(FieldList& fields) {
  Control::ListFields(fields);
  fields.Add("value", _value);
  fields.Add("min", _min);
  fields.Add("max", _max);
  fields.Add("whole", whole);
  fields.Add("changed", changed);
  fields.Add("fill", fill);
  fields.Add("handle", handle);
}

void Slider::SetValue(float value) {
  const float before = _value;
  SetValueSilently(value);
  if (_value != before) changed.Tell(object(), _value);
}

void Slider::SetValueSilently(float value) {
  // The inner max keeps the upper limit from falling below the lower one, which clamp requires.
  _value = std::clamp(whole ? std::nearbyint(value) : value, _min, std::max(_min, _max));
  Show();
}

void Slider::Show() {
  const float part = Part();
  if (fill) fill->SetAnchors({0, 0}, {part, 1});
  if (handle) handle->SetAnchors({part, 0.5f}, {part, 0.5f});
}

void Slider::OnPointerDown(const PointerEvent& event) {
  Control::OnPointerDown(event);
  Pull(event);
}

void Slider::Pull(const PointerEvent& event) {
  if (!IsInteractable()) return;
  const RectTransform* way = handle ? handle->ParentRect() : &rect();
  if (!way || way->Width() <= 0) return;
  // Local x counts from the pivot: with pivot 0.5 and width 200, x = 50 is 0.75 of the way.
  const float at = way->object().ToLocal(event.position).x / way->Width() + way->Pivot().x;
  SetValue(_min + std::clamp(at, 0.0f, 1.0f) * (_max - _min));
}

}  // namespace engine
