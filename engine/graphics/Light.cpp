#include "engine/graphics/Light.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"

namespace engine {

REGISTER_COMPONENT(Light);

void Light::OnEnabled() { engine().Get<Screen>().Add(*this); }
void Light::OnDisabled() { engine().Get<Screen>().Remove(*this); }

void Light::ListFields(FieldList& fields) {
  fields.Add("range", range);
  fields.Add("intensity", intensity);
  fields.Add("color", color);
  fields.Add("cone", cone);
  fields.Add("height", height);
}

}  // namespace engine
