/*
 * Hands the tween's value to the named number of the Renderer's material on the same object.
 */
#include "engine/graphics/EffectTween.h"

#include "engine/core/SceneObject.h"
#include "engine/graphics/Renderer.h"

namespace engine {

REGISTER_COMPONENT(EffectTween);

void EffectTween::ListFields(FieldList& fields) {
  ValuePlayer::ListFields(fields);
  fields.Add("number", number);
}

void EffectTween::Write(const float& value) {
  // Without a Renderer nothing happens.
  if (Renderer* renderer = GetComponent<Renderer>()) renderer->material.Set(number, value);
}

}  // namespace engine
