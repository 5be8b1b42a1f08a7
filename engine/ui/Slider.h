#pragma once
#include "engine/ui/Control.h"

namespace engine {

// A value between two limits, pulled with the finger or only shown, as a bar of progress.
class Slider final : public Control, public DragListener {
 public:
  Event<float> changed;
  // What grows with the value, and what sits at its end; both within parents that are as long as the way is.
  Ref<RectTransform> fill, handle;

  float Value() const { return _value; }
  void SetValue(float value);
  void SetValueSilently(float value);
  // 0..1 between the limits.
  float Part() const { return _max > _min ? (_value - _min) / (_max - _min) : 0; }
  float Min() const { return _min; }
  float Max() const { return _max; }
  bool whole = false;  // only whole numbers

  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override { Pull(event); }
  void OnDrag(const PointerEvent& event) override { Pull(event); }
  void OnCreated() override { Show(); }
  void ListFields(FieldList& fields) override;

 private:
  void Pull(const PointerEvent& event);
  void Show();
  float _value = 0, _min = 0, _max = 1;
};

}  // namespace engine
