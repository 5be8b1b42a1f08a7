/*
 * Starts a countdown at each activation, which ends by deactivating or destroying the object.
 */
#include "core/effects/AutoDestroy.h"

#include "core/EditorDebug.h"
#include "engine/core/SceneObject.h"

REGISTER_COMPONENT(AutoDestroy);

void AutoDestroy::ListFields(engine::FieldList& fields) {
  fields.Add("only_deactivate", OnlyDeactivate);
  fields.Add("time", _time);
}
void AutoDestroy::OnEnabled() {
  // Otherwise a countdown left from an earlier activation could cut the new one short.
  StopRoutines();
  CallLater("end", _time, [this] {
    if (OnlyDeactivate) return object().SetActive(false);
    EditorDebug::Log("AutoDestroy call Destroy " + object().name);
    object().Destroy();
  });
}
