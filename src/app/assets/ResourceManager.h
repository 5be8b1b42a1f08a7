#pragma once
#include "app/assets/AssetRefContainer.h"
#include "app/assets/SpawnPool.h"
#include "engine/graphics/Sprite.h"

enum class texture : int32_t;
namespace engine {
class BoxCollider;
}

// The game's way to its assets: tables, sprites, and every object that is made from a template. Those are taken from
// pools and given back instead of being destroyed.
//
// What returns a Job runs by itself, and is done at once for what was loaded before.
class ResourceManager final : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;

  // Made when first wanted; it outlives scenes.
  static ResourceManager& Instance();

  // ---- Start-up ----
  void LoadAssetRefContainer();  // begins, and only once
  ::AssetRefContainer& AssetRefContainer() { return *_assetref_container; }
  // Begins: TableManager tells when they are there. Until then the player may try again, or leave.
  void LoadTables();
  // Reads all sprites that have ids ahead, so that none of them has to be waited for.
  engine::Task<> LoadAtlas();
  void InitIconContainer() { StartRoutine(LoadAtlas()); }  // the same, for whoever does not wait
  bool LoadedAtlas() const { return _loaded_atlas; }

  // The drawing of content/atlases, or its family's. None, and a line in the log, when there is neither.
  engine::SpritePointer LoadSprite(texture textureKey);

  // ---- Templates. None when there is no such thing. ----
  engine::Job<const engine::SceneObject*> LoadAddressable(prefab id);
  engine::Job<const engine::BoxCollider*> GetCollider(prefab id, std::string name);
  engine::Job<engine::Vec2> GetScale(prefab id);

  // Lets go of those whose names `is_unwanted` picks, and destroys their pooled copies.
  void Unload(const std::function<bool(const std::string& name)>& is_unwanted);

  // ---- Pooled objects ----

  // An active one at the place of `parent`; without one it hangs in the pool's own place. The first call for a template
  // makes `capacity` of them.
  engine::Job<Object> SpawnAddressable(prefab id, Object parent = {}, int32_t capacity = 3, bool initScale = true);
  // The same within the call, and without any allocation once the pool has enough: for what a fight needs often.
  engine::SceneObject* SpawnNow(prefab id, engine::SceneObject* parent = nullptr, int32_t capacity = 3);
  engine::SceneObject& SpawnGbj(const engine::SceneObject& source, engine::SceneObject* parent = nullptr,
                                int32_t capacity = 3, bool initScale = true);
  // In front of all figures. None at the lowest graphics quality.
  engine::Job<Object> SpawnInGameEffect(prefab id, engine::Vec3 position, Object parent = {}, int32_t capacity = 3);
  void SpawnInGameEffectWithoutReturn(prefab id, engine::Vec3 position, Object parent = {}) {
    SpawnInGameEffect(id, position, parent);
  }
  // Any object may be given; none is fine.
  void DespawnGbj(Object object);
  void DespawnAllGbj() { _pool->TakeBackAll(); }
  // Takes back only those that hang on nothing: effects that were left to burn out.
  void DespawnLooseGbj();
  engine::Job<bool> IsPool(prefab id);
  // Destroys all pooled objects, also those in use.
  void ClearPool() { _pool->Clear(); }
  void Clear() { ClearPool(); }

  engine::SceneObject& pTransPool() const { return *_trans_pool; }

  // ---- Others ----

  // A copy that belongs to no pool.
  engine::SceneObject& InstantiatePrefab(const engine::SceneObject& source, engine::SceneObject* parent = nullptr,
                                         bool reset_transform = false);
  // Fits an object to the player's graphics quality. It need be called only for what was built by hand.
  static void ModifyQuality(engine::SceneObject& object);

  void OnCreated() override;

 private:
  engine::Task<> CoLoadTables();
  engine::Task<Object> CoSpawn(prefab id, Object parent, int32_t capacity, bool initScale);
  engine::Task<Object> CoSpawnEffect(prefab id, engine::Vec3 position, Object parent, int32_t capacity);
  engine::Task<const engine::BoxCollider*> CoGetCollider(prefab id, std::string name);
  engine::Task<engine::Vec2> CoGetScale(prefab id);
  engine::Task<bool> CoIsPool(prefab id);

  engine::Ref<engine::SceneObject> _trans_pool;
  std::unique_ptr<SpawnPool> _pool;
  std::unique_ptr<::AssetRefContainer> _assetref_container;
  std::unordered_map<texture, engine::SpritePointer> _map_sprites;
  bool _loaded_atlas = false;
  bool _is_loading_tables = false;
};
