#include "ui/hero/portraits/Figures.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"

namespace Figures {

using engine::SkeletonRenderer;

Task<Ref<SceneObject>> Spawn(Ref<SceneObject> stage, prefab id) {
  const Ref<SceneObject> figure = co_await ResourceManager::Instance().SpawnAddressable(id, stage, 1);
  auto* anim = figure ? figure->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
  if (!anim) co_return figure;
  figure->SetLocalPosition({});
  figure->SetLocalRotation(0);
  figure->SetLocalScale({1, 1, 1});
  for (auto* renderer : figure->GetComponentsInChildren<engine::Renderer>(true)) renderer->SetEnabled(true);
  anim->real_time = true;
  anim->sorting_layer = SpriteOrderLayer::Default;
  anim->sorting_order = 0;
  anim->skeleton().speed = anim->skeleton().scale.x = anim->skeleton().color.a = 1;
  anim->skeleton().Play("idle", true);
  anim->skeleton().Advance(1);  // past the blend: its last user may have fallen, and this one may hold it still at once
  co_return figure;
}

}  // namespace Figures
