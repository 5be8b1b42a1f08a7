#pragma once
#include "ui/framework/Widgets.h"

// Keeps a widget over a place in the world.
class UIFollowTarget final : public Component {
 public:
  Ref<SceneObject> target;
  Vec2 offset;                      // in units of the UI
  bool destroy_gameobject = false;  // goes together with its target

  void UpdatePosition();
  void OnEnabled() override { UpdatePosition(); }
  void OnLateFrame() override;  // once the camera has moved
  FIELDS(Component, offset, destroy_gameobject)
};
