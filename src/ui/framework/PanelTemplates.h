#pragma once
#include "engine/core/SceneObject.h"
#include "ui/framework/EUIPanelType.h"

// Where panels come from: the layouts of their names. Tests may hold one back.
class PanelTemplates {
 public:
  virtual ~PanelTemplates() = default;
  // Done at once for what was read before. None, and a log line, if there is no such panel.
  virtual engine::Job<const engine::SceneObject*> TryGetPrefab(EUIPanelType type);
};
