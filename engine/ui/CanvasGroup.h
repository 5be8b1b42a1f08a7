#pragma once
#include "engine/core/Component.h"

namespace engine {

// Fades all below its object together, and switches all controls below off.
class CanvasGroup final : public Component {
 public:
  float alpha = 1;
  bool interactable = true;

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
