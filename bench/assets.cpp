/*
 * Sends a prefab's object out of the pool and back a hundred times, against creating and
 * destroying a hundred, with both sides ending in an engine step of no time.
 */
#include "app/assets/ResourceManager.h"
#include "bench/Figure.h"
#include "tables/Resource.h"

using namespace engine;

FIGURE("taking pooled objects out and back, against constructing them", 0.1) {
  Engine engine;
  TableFolder::ReadAll();
  ResourceManager& resources = ResourceManager::Instance();
  const SceneObject& source = **resources.LoadAddressable(prefab::StrongHit_Yellow).Result();
  SceneObject& room = engine.Create("Room");
  return bench::Ratio(
      [&] {
        // Each goes back before the next is taken.
        for (int i = 0; i < 100; ++i) resources.DespawnGbj(&resources.SpawnGbj(source, &room));
        engine.Advance(0);
      },
      [&] {
        for (int i = 0; i < 100; ++i) resources.InstantiatePrefab(source, &room, true).Destroy(true);
        engine.Advance(0);
      });
}
