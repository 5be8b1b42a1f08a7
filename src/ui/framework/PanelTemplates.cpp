#include "ui/framework/PanelTemplates.h"

#include "core/EnumName.h"
#include "core/ToCome.h"
#include "engine/core/Engine.h"
#include "engine/ui/LayoutFiles.h"

engine::Job<const engine::SceneObject*> PanelTemplates::TryGetPrefab(EUIPanelType type) {
  engine::Job<const engine::SceneObject*> job;
  auto& layouts = engine::Engine::Current().Get<engine::LayoutFiles>();
  const std::string name = EnumName(type);
  if (!layouts.Has(name)) ToCome("the panel " + name);
  job.Finish(layouts.Has(name) ? layouts.Find(name) : nullptr);
  return job;
}
