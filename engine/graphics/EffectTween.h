#pragma once
#include "engine/tween/TweenPlayer.h"

namespace engine {

// Moves a number of the material that the renderer on its object has: "shine", "dissolve", "blink_color.a".
class EffectTween final : public ValuePlayer<float> {
 public:
  std::string number;

  void ListFields(FieldList& fields) override;

 private:
  void Write(const float& value) override;
};

}  // namespace engine
