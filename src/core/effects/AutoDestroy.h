#pragma once
#include "engine/core/Component.h"

// Takes its object away after a time, which starts anew whenever the object is activated and counts game time.
class AutoDestroy final : public engine::Component {
 public:
  bool OnlyDeactivate = false;
  float _time = 1;
  void OnEnabled() override;
  void ListFields(engine::FieldList& fields) override;
};
