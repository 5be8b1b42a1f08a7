/*
 * Finds object templates by name and remembers the answer to each name, so that `Find` goes to the
 * layouts once for it. `Init` fills this memory ahead from the .xml files below content/objects.
 */
#include "app/assets/PrefabLoader.h"

#include <filesystem>

#include "core/EditorDebug.h"
#include "engine/core/Engine.h"
#include "engine/ui/LayoutFiles.h"

using namespace engine;

PrefabLoader& PrefabLoader::Instance() { return Engine::Current().Get<PrefabLoader>(); }

void PrefabLoader::Init() {
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/objects"))
    if (file.path().extension() == ".xml") GetPrefab(file.path().stem());
}

const SceneObject* PrefabLoader::GetPrefab(const std::string& name) {
  // A name without a template is kept too, as null, so it is logged once.
  const auto [found, is_new] = mDicPrefab.try_emplace(name);
  if (is_new) found->second = Find("GetPrefab", name);
  return found->second;
}

const SceneObject* PrefabLoader::Find(const char* who, const std::string& name) {
  LayoutFiles& layouts = Engine::Current().Get<LayoutFiles>();
  if (layouts.Has(name)) return layouts.Find(name);
  EditorDebug::LogError(std::string(who) + " ERROR : " + name);
  return nullptr;
}
