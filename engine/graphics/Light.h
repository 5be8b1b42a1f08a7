#pragma once
#include "engine/core/Component.h"

namespace engine {

// Brightens everything around its object whose material is lit. A cone points where the object's x axis does, or
// straight at the scene if the light hangs before it: then it is a round spot.
class Light final : public Component {
 public:
  float range = 3;      // world units, before the object's scale
  float intensity = 1;  // 1 shows things as they are drawn; more makes them brighter
  Color color;
  float cone = 360;  // opening in degrees
  float height = 0;  // how far before the scene it hangs, in world units

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;
};

// How lit things look where no light falls, for as long as this is there.
class AmbientLight final : public Component {
 public:
  Color color;

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  Color _before;
};

}  // namespace engine
