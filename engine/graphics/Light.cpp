/*
 * Signs lights on and off at the Screen while they are enabled, and lends it an ambient colour.
 */
#include "engine/graphics/Light.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"

namespace engine {

REGISTER_COMPONENT(Light);
REGISTER_COMPONENT(AmbientLight);

void Light::OnEnabled() { engine().Get<Screen>().Add(*this); }
void Light::OnDisabled() { engine().Get<Screen>().Remove(*this); }

void Light::ListFields(FieldList& fields) {
  fields.Add("range", range);
  fields.Add("intensity", intensity);
  fields.Add("color", color);
  fields.Add("cone", cone);
  fields.Add("height", height);
}

// Keeps the colour it replaces, so nested ones must end in reverse order to bring back the first.
void AmbientLight::OnEnabled() { _before = std::exchange(engine().Get<Screen>().ambient, color); }
void AmbientLight::OnDisabled() { engine().Get<Screen>().ambient = _before; }
void AmbientLight::ListFields(FieldList& fields) { fields.Add("color", color); }

}  // namespace engine
