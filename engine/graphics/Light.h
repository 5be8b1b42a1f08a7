#pragma once
#include "engine/core/Component.h"

namespace engine {

// Brightens everything around its object whose material is lit. A cone points where the object's x axis does.
class Light final : public Component {
 public:
  float range = 3;      // world units, before the object's scale
  float intensity = 1;  // 1 shows things as they are drawn; more makes them brighter
  Color color;
  float cone = 360;  // opening in degrees

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;
};

}  // namespace engine
