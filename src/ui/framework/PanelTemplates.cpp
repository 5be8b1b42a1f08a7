/*
 * Looks a panel's layout up by its enumerator's name and returns a job already finished with the
 * result.
 */
#include "ui/framework/PanelTemplates.h"

#include "core/EnumName.h"
#include "engine/core/Engine.h"
#include "engine/ui/LayoutFiles.h"

engine::Job<const engine::SceneObject*> PanelTemplates::TryGetPrefab(EUIPanelType type) {
  engine::Job<const engine::SceneObject*> job;
  job.Finish(engine::Engine::Current().Get<engine::LayoutFiles>().Find(EnumName(type)));
  return job;
}
