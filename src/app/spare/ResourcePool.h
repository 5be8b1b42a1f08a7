#pragma once
#include "app/assets/SpawnPool.h"
#include "core/Singleton.h"

// A pool of the scene's own, which ends with the scene. What should outlive it is spawned by the ResourceManager.
class ResourcePool final : public Singleton<ResourcePool> {
 public:
  using Singleton<ResourcePool>::Instance;
  SpawnPool& pSpawnPool() { return *_spawnPool; }

  void OnCreated() override {
    Singleton<ResourcePool>::OnCreated();
    _spawnPool = std::make_unique<SpawnPool>(object().AddChild("Resources"), [](engine::SceneObject&) {});
  }

 private:
  std::unique_ptr<SpawnPool> _spawnPool;
};
