/*
 * Sorts, restarts and stops the renderers and particle systems below an effect's root object, with
 * the authored sorting orders kept in a shared table in GlobalData.
 */
#include "game/combat/Effects.h"

#include "app/camera/SpriteOrderLayer.h"
#include "data/GlobalData.h"
#include "engine/graphics/ParticleSystem.h"

using engine::ParticleSystem;
using engine::SceneObject;

void PutOnLayer(const SceneObject& root, int32_t layer, int32_t order) {
  auto& authored_orders = GlobalData::Instance()._components_sortingorder;
  root.Visit<engine::Renderer>(true, [&](engine::Renderer& renderer) {
    // The first visit records the renderer's order and later ones read that record. An authored 3
    // becomes 103 at order 100 and then 203 at order 200, not 303. Changing sorting_order
    // elsewhere before the first visit would record the wrong base.
    const int32_t authored = authored_orders.try_emplace(renderer.Id(), renderer.sorting_order).first->second;
    renderer.sorting_layer = layer;
    renderer.sorting_order = order + authored;
    return true;
  });
}

void SortAsEffect(const SceneObject& effect) {
  PutOnLayer(effect, SpriteOrderLayer::ParticleInGame, SpriteOrderLayer::ParticleOrder());
}

void Rekindle(const SceneObject& effect) {
  effect.Visit<ParticleSystem>(true,
                               [](ParticleSystem& particles) { return particles.object().SetActive(true), true; });
}

void PlayEffect(const SceneObject& effect) {
  // Must come before Play, so that the parts are active when they are started.
  Rekindle(effect);
  SortAsEffect(effect);
  effect.Visit<ParticleSystem>(true, [](ParticleSystem& particles) { return particles.Play(false), true; });
}

void StopEffect(const SceneObject& effect) {
  effect.Visit<ParticleSystem>(true, [](ParticleSystem& particles) { return particles.Stop(false), true; });
}
