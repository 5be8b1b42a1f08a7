#pragma once
#include "engine/core/SceneObject.h"

// Templates by the names of their layouts, for whoever has no id. What was not found once is not looked for again.
class PrefabLoader {
 public:
  static PrefabLoader& Instance();

  void Init();  // reads all of content/objects ahead
  // Each gives none, and a line in the log, when there is no such template.
  const engine::SceneObject* GetPrefab(const std::string& name);
  const engine::SceneObject* GetParticle(const std::string& name) { return Find("GetParticle", name); }
  const engine::SceneObject* GetUI(const std::string& name) { return Find("GetUI", name); }

 private:
  static const engine::SceneObject* Find(const char* who, const std::string& name);
  std::map<std::string, const engine::SceneObject*> mDicPrefab;
};
