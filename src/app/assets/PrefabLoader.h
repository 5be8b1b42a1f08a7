#pragma once
#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"

// Object templates for whoever knows a name and no id. With an id, ask ResourceManager::LoadAddressable.
class PrefabLoader {
 public:
  // Each gives none, and a line in the log, when there is no such template.
  static const engine::SceneObject* GetPrefab(const std::string& name) { return Find("GetPrefab", name); }
  static const engine::SceneObject* GetParticle(const std::string& name) { return Find("GetParticle", name); }
  static const engine::SceneObject* GetUI(const std::string& name) { return Find("GetUI", name); }

 private:
  static const engine::SceneObject* Find(const char* who, const std::string& name) {
    const auto* found = ResourceManager::Instance().AssetRefContainer().Prefab.Find(name);
    if (!found) EditorDebug::LogError(std::string(who) + " ERROR : " + name);
    return found;
  }
};
