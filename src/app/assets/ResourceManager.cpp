/*
 * Gives the game its tables, sprites, templates and pooled objects. Most requests start a routine
 * that waits for the template in `LoadAddressable` and then works on it; spawning goes on to
 * `SpawnGbj`, which takes a copy from the pool, places it and activates it. Despawning only
 * deactivates an object and hangs it below `_trans_pool`, and being inactive is what makes a copy
 * free for the next spawn. `OnCreated` has to run before anything else here, since it makes the
 * pool and the container that the other methods use.
 */
#include "app/assets/ResourceManager.h"

#include "app/camera/SpriteOrderLayer.h"
#include "core/GameOption.h"
#include "data/tables/TableLoaderList.h"
#include "data/tables/TableManager.h"
#include "engine/core/BoxCollider.h"
#include "engine/core/Finisher.h"
#include "engine/core/Log.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Renderer.h"
#include "engine/storage/Settings.h"
#include "tables/Resource.h"
#include "ui/framework/UIManager.h"

using engine::BoxCollider;
using engine::Job;
using engine::LogError;
using engine::SceneObject;
using engine::Task;
using engine::Vec2;
using engine::Vec3;

ResourceManager& ResourceManager::Instance() { return LastingInstance<ResourceManager>("ResourceManger"); }

// `_trans_pool` comes first, as the pool is built on it. The pool gets `ModifyQuality`, so each
// copy is fitted once, when it is made.
void ResourceManager::OnCreated() {
  _trans_pool = &object().AddChild("Pool");
  _trans_pool->SetPosition({9999, 9999, 9999});
  _pool = std::make_unique<SpawnPool>(*_trans_pool, &ModifyQuality);
  _assetref_container = std::make_unique<::AssetRefContainer>();
  SpriteOrderLayer::NameLayers();
}

// ---- Start-up ----

void ResourceManager::LoadAssetRefContainer() {
  // Loads that are already listed mean that an earlier call has begun.
  if (_assetref_container->Table->Files().loads.empty()) _assetref_container->LoadAssetRef();
}

void ResourceManager::LoadTables() {
  // The flag is set before the routine starts, so calls in the meantime do nothing. It is cleared
  // when the tables are read, but stays set if the player leaves.
  if (!std::exchange(_is_loading_tables, true)) Start(CoLoadTables());
}

// True if the player wants to try again. The texts cannot come from the tables.
static Task<bool> AskToTryAgain(engine::Unowned, std::vector<std::string> files) {
  constexpr size_t kMostNames = 5;
  std::string text = "Some files of the game can't be read:\n";
  // With seven files this lists five names, and the line below adds "and 2 more".
  for (size_t i = 0; i < std::min(kMostNames, files.size()); ++i) text += "\n" + files[i];
  if (files.size() > kMostNames) text += "\nand " + std::to_string(files.size() - kMostNames) + " more";
  // The box may vanish with its scene before it is answered. Then `panels` is null, and the
  // question is asked again as soon as there is another UIManager.
  for (;;) {
    co_await engine::Until([] { return UIManager::Instance() != nullptr; });
    const engine::Ref<UIManager> panels = UIManager::Instance();
    Job<bool> answer;
    panels->ShowMessageBox(text, EMessageBoxType::ConfirmCancel, engine::Finisher(answer), "Try again", "Leave");
    co_await engine::Until([&] { return answer.Done() || !panels; });  // a question ends with its scene
    // Looked at before the loss of the scene, so an answer given in the last moment still counts.
    if (answer.Done()) co_return co_await answer;
  }
}

Task<> ResourceManager::CoLoadTables() {
  for (;;) {
    // Taken anew in each round. The shared pointer keeps these tables alive while the groups read
    // them.
    const std::shared_ptr<TableAssets> tables = _assetref_container->Table;
    const std::string& key = engine().Get<engine::Settings>().Text("table_key");
    // A key in the settings goes before the one that comes with the tables.
    TableLoaderList::Instance().SetKey(key.empty() ? _assetref_container->Table->Key() : key);
    // With files missing, nothing is read at all and the player is asked at once.
    std::vector<std::string> unread = _assetref_container->Table->MissingFiles();
    if (unread.empty()) {
      std::vector<Job<>> groups;
      for (auto load :
           {&TableManager::CoLoad_StringTable, &TableManager::CoLoad_ResourceTable, &TableManager::CoLoadAllTable})
        groups.push_back(Start(load(tables)));
      // All three groups were started before the first is waited for, so they overlap. Failed
      // files are asked for only after the last has ended, when the list is complete.
      for (const Job<>& group : groups) co_await group;
      unread = TableManager::pFailedFiles();
    }
    if (unread.empty()) break;
    if (!co_await AskToTryAgain({}, std::move(unread))) co_return engine().Quit();
    _assetref_container->LoadTablesAnew();
    // The next round asks for missing files, which has an answer only after the download has
    // ended.
    co_await engine::Until([this] { return !_assetref_container->IsDownloading(); });
  }
  _is_loading_tables = false;
}

Task<> ResourceManager::LoadAtlas() {
  co_await engine().Get<engine::Drawings>().Load("atlases");
  // Set after the wait, so `LoadedAtlas` is true only when the drawings are there.
  _loaded_atlas = true;
}

// Each key is looked up once and then answered from `_map_sprites`, even if no drawing was found
// for its row. A key without a row is not remembered, so it is logged at every call.
engine::SpritePointer ResourceManager::LoadSprite(texture textureKey) {
  if (const auto known = _map_sprites.find(textureKey); known != _map_sprites.end()) return known->second;
  const auto* row = Table_Resource_Texture::GetItem(textureKey);
  if (!row) {
    LogError("assets", "WRONG textureKey = " + EnumName(textureKey));
    return nullptr;
  }
  // The atlas "icons" and the path "sword" give "atlases/icons/sword". If no family is found for
  // it, the full name is asked for.
  const std::string name = "atlases/" + row->_atlas + "/" + row->_path;
  const auto& assets = engine().Get<engine::Assets>();
  const auto family = FindFamily(name, [&](std::string_view part) { return assets.Has(std::string(part)); });
  return _map_sprites[textureKey] = engine().Get<engine::Drawings>().Find(family.empty() ? name : family);
}

// ---- Templates ----

Job<const SceneObject*> ResourceManager::LoadAddressable(prefab id) {
  return _assetref_container->Prefab.TryGetPrefab(id);
}

void ResourceManager::Unload(const std::function<bool(const std::string&)>& is_unwanted) {
  // The templates taken out live until the loop ends, so `root()` can still tell the pool whose
  // copies to destroy.
  for (const engine::Template& gone : _assetref_container->Prefab.TakeOut(is_unwanted)) _pool->Forget(gone.root());
}

Job<const BoxCollider*> ResourceManager::GetCollider(prefab id, std::string name) {
  return Start(CoGetCollider(id, std::move(name)));
}

// The collider belongs to the template, not to a copy, so it is good for reading sizes but stands
// in no scene.
Task<const BoxCollider*> ResourceManager::CoGetCollider(prefab id, std::string name) {
  const SceneObject* source = co_await LoadAddressable(id);
  const BoxCollider* found = nullptr;
  if (source) {
    source->Visit<BoxCollider>(true, [&](const BoxCollider& box) {
      if (box.object().name == name) found = &box;
      // Returning false ends the visit, so the first box with that name wins.
      return !found;
    });
  }
  co_return found;
}

Job<Vec2> ResourceManager::GetScale(prefab id) { return Start(CoGetScale(id)); }

Task<Vec2> ResourceManager::CoGetScale(prefab id) {
  const SceneObject* source = co_await LoadAddressable(id);
  co_return source ? source->LocalScale().xy() : Vec2();
}

// ---- Pooled objects ----

Job<ResourceManager::Object> ResourceManager::SpawnAddressable(prefab id, Object parent, int32_t capacity,
                                                               bool initScale) {
  return Start(CoSpawn(id, parent, capacity, initScale));
}

// Loading may take many frames, and `parent` may be destroyed meanwhile. Its Ref is then null, and
// the object hangs in the pool's own place.
Task<ResourceManager::Object> ResourceManager::CoSpawn(prefab id, Object parent, int32_t capacity, bool initScale) {
  const SceneObject* source = co_await LoadAddressable(id);
  co_return source ? &SpawnGbj(*source, parent.get(), capacity, initScale) : nullptr;
}

SceneObject* ResourceManager::SpawnNow(prefab id, SceneObject* parent, int32_t capacity) {
  const SceneObject* source = _assetref_container->Prefab.Find(id);
  return source ? &SpawnGbj(*source, parent, capacity) : nullptr;
}

SceneObject& ResourceManager::SpawnGbj(const SceneObject& source, SceneObject* parent, int32_t capacity,
                                       bool initScale) {
  // `capacity` counts only in the first call for a template. Afterwards the pool grows by one
  // whenever no copy is free.
  if (!_pool->IsPooled(source)) _pool->Preload(source, capacity);
  SceneObject& object = _pool->Take(source);
  if (!parent) parent = _trans_pool.get();  // one that has burnt out still hangs where it was last used
  // Position and angles are zeroed below in any case, so what is kept here matters for the scale:
  // without `initScale` the object keeps the size it had in the world.
  if (object.Parent() != parent)
    object.SetParent(parent, initScale ? engine::Keep::Nothing : engine::Keep::WorldPlacement);
  object.SetLocalPosition({});
  object.SetLocalAngles({});
  object.SetRotation(0);
  if (initScale) object.SetLocalScale({1, 1, 1});
  // Comes last, so the object is in its place when it wakes. From here on the pool counts it as in
  // use.
  object.SetActive(true);
  return object;
}

Job<ResourceManager::Object> ResourceManager::SpawnInGameEffect(prefab id, Vec3 position, Object parent,
                                                                int32_t capacity) {
  return Start(CoSpawnEffect(id, position, parent, capacity));
}

Task<ResourceManager::Object> ResourceManager::CoSpawnEffect(prefab id, Vec3 position, Object parent,
                                                             int32_t capacity) {
  // Asked before loading, so at the lowest quality the template is not even read.
  if (GameOption::Instance()._quality == GameOption::GraphicQuality::Fastest) co_return nullptr;
  const SceneObject* source = co_await LoadAddressable(id);
  if (!source) co_return nullptr;
  SceneObject& effect = SpawnGbj(*source, parent.get(), capacity);
  // `SpawnGbj` has put the effect at the place of its parent, so the position in the world is set
  // after it.
  effect.SetPosition(position);
  effect.Visit<engine::Renderer>(true, [](engine::Renderer& renderer) {
    renderer.sorting_layer = SpriteOrderLayer::ParticleInGame;
    return true;
  });
  co_return &effect;
}

void ResourceManager::DespawnLooseGbj() {
  // Gathered first, because despawning sets parents and ends spawns, which may change the children
  // being walked. The Refs turn null for objects destroyed on the way, and `DespawnGbj` passes
  // over those.
  std::vector<Object> loose;
  for (const auto& child : _trans_pool->Children())
    if (child->IsActive()) loose.push_back(child.get());
  for (const Object& object : loose) DespawnGbj(object);
}

void ResourceManager::DespawnGbj(Object object) {
  if (!object || object->IsDestroyed()) return;
  // The spawn ends while the object is still active and in its place. Once inactive, the copy may
  // be handed out again.
  object->EndSpawns();
  object->SetActive(false);
  object->SetParent(_trans_pool.get(), engine::Keep::Nothing);
}

Job<bool> ResourceManager::IsPool(prefab id) { return Start(CoIsPool(id)); }

// Pools are kept by the id of the template, so this has to load it first. Without a template the
// answer is false.
Task<bool> ResourceManager::CoIsPool(prefab id) {
  const SceneObject* source = co_await LoadAddressable(id);
  co_return source && _pool->IsPooled(*source);
}

// ---- Others ----

SceneObject& ResourceManager::InstantiatePrefab(const SceneObject& source, SceneObject* parent, bool reset_transform) {
  SceneObject& copy = Instantiate(source, parent);
  if (reset_transform) {
    copy.SetLocalPosition({});
    copy.SetLocalAngles({});
    copy.SetLocalScale({1, 1, 1});
  }
  // The pool fits only its own copies, so this one is fitted here.
  ModifyQuality(copy);
  return copy;
}

// The quality is the index into `kShares` and has to be from 0 to 4; the third level, for example,
// shows 0.8 of the particles. The share is set, not multiplied, so a second call changes nothing.
// Lights are removed at every quality.
void ResourceManager::ModifyQuality(SceneObject& object) {
  // By quality, from the fastest to the most beautiful.
  static constexpr float kShares[] = {0, 0.5f, 0.8f, 1, 1};
  const float share = kShares[static_cast<size_t>(GameOption::Instance()._quality)];
  for (auto* particles : object.GetComponentsInChildren<engine::ParticleSystem>(true)) particles->share = share;
  for (engine::Light* light : object.GetComponentsInChildren<engine::Light>(true))
    SceneObject::DestroyComponent(*light, true);
}
