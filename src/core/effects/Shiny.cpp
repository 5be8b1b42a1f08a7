/*
 * Moves the `shine` of a material to 1 and then sets it back to 0. The material is looked up at
 * each read and write, on a widget first and then on a renderer, and without one a run changes
 * nothing.
 */
#include "core/effects/Shiny.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Renderer.h"
#include "engine/ui/Widget.h"

REGISTER_COMPONENT(ShinyEffect);
REGISTER_COMPONENT(ShinyEffectLoop);
REGISTER_COMPONENT(ShinyEffectOnce);

engine::Material* ShinyEffect::_effect() {
  if (auto* widget = GetComponent<engine::Graphic>()) return &widget->effects;
  auto* renderer = GetComponent<engine::Renderer>();
  return renderer ? &renderer->material : nullptr;
}

engine::Tween ShinyEffect::TweenEffect() {
  const auto shine = [](ShinyEffect& self) { return self._effect() ? self._effect()->shine : 0; };
  const auto set_shine = [](ShinyEffect& self, float shine) {
    if (self._effect()) self._effect()->shine = shine;
  };
  // The 0 at the end also prepares the next run, which would otherwise find the value at 1
  // already.
  return engine::TweenTo(*this, shine, set_shine, 1, 1).OnEnd([this, set_shine] { set_shine(*this, 0); });
}

void ShinyEffectLoop::ListFields(engine::FieldList& fields) { fields.Add("duration", _duration); }
void ShinyEffectLoop::OnStarted() {
  TweenEffect();
  // The first run starts at once, the others by this timer: with a duration of 5 they start after
  // 0, 5, 10 seconds.
  engine().scheduler.CallLater(
      this, _duration, [this] { TweenEffect(); }, _duration);
}

void ShinyEffectOnce::ListFields(engine::FieldList& fields) { fields.Add("delay", delay); }
void ShinyEffectOnce::OnStarted() { TweenEffect().Delay(delay); }
