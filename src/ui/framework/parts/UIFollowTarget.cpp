/*
 * Moves the widget to its target late in each frame, turning the world position into a share of
 * the view and that into units of the UI root.
 */
#include "ui/framework/parts/UIFollowTarget.h"

#include "app/camera/CameraManager.h"
#include "engine/graphics/Camera.h"
#include "engine/value/Numbers.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIFollowTarget);

void UIFollowTarget::UpdatePosition() {
  const CameraManager* cameras = CameraManager::Instance();
  if (!target || !cameras || !UIManager::GO()) return;
  const Vec2 size = RectTransform::Need(*UIManager::GO()).Size();
  const Vec2 view = cameras->pMainCamera().WorldToViewport({target->Position().x, target->Position().y});
  // Counts from the middle: a part of 0.75, a length of 720 and a shift of 10 give 540 - 360 + 10
  // = 190.
  const auto place = [](float part, float length, float shift) {
    return static_cast<float>(engine::RoundToEven(part * length - length / 2 + shift));
  };
  RectTransform::Need(object()).SetAnchoredPosition({place(view.x, size.x, offset.x), place(view.y, size.y, offset.y)});
}

void UIFollowTarget::OnLateFrame() {
  if (target) {
    UpdatePosition();
  } else if (destroy_gameobject) {
    object().Destroy();
  }
}
