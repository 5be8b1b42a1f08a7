#include "ui/framework/parts/UIFollowTarget.h"

#include "engine/graphics/Camera.h"
#include "engine/value/Numbers.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIFollowTarget);

// The one that draws the game on the screen.
static const engine::Camera* MainCamera(const engine::Engine& engine) {
  const engine::Camera* main = nullptr;
  engine.Visit<engine::Camera>(false, [&](engine::Camera& camera) {
    if (!camera.target && camera.IsRunning()) main = &camera;
    return !main;
  });
  return main;
}

void UIFollowTarget::UpdatePosition() {
  const engine::Camera* camera = MainCamera(engine());
  if (!target || !camera || !UIManager::GO()) return;
  const Vec2 size = RectTransform::Need(*UIManager::GO()).Size();
  const Vec2 view = camera->WorldToViewport({target->Position().x, target->Position().y});
  const auto place = [](float part, float length, float shift) {
    return static_cast<float>(engine::RoundToEven(part * length - length / 2 + shift));
  };
  RectTransform::Need(object()).SetAnchoredPosition({place(view.x, size.x, offset.x), place(view.y, size.y, offset.y)});
}

void UIFollowTarget::OnFrame() {
  if (target) {
    UpdatePosition();
  } else if (destroy_gameobject) {
    object().Destroy();
  }
}
