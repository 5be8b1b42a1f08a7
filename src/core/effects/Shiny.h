#pragma once
#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
struct Material;
}

// Lets a band of light run over the sprite or widget of its object.
class ShinyEffect : public engine::Component {
 public:
  // One run: a second from the left to the right, then the band is gone.
  engine::Tween TweenEffect();

 private:
  engine::Material* _effect();  // none if there is nothing to shine on
};

class ShinyEffectLoop final : public ShinyEffect {
 public:
  float _duration = 5;  // from one run to the next
  void OnStarted() override;
  void ListFields(engine::FieldList& fields) override;
};

class ShinyEffectOnce final : public ShinyEffect {
 public:
  float delay = 0;
  void OnStarted() override;
  void ListFields(engine::FieldList& fields) override;
};
