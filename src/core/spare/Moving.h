#pragma once
#include "engine/core/Component.h"

namespace engine {
class Camera;
}

// The sprite's picture runs through its box and comes in again on the other side.
class UVScrollHelper final : public engine::Component {
 public:
  engine::Vec2 scrollSpeed;  // in pictures a second
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;
};

// Faces the camera.
class Billboard final : public engine::Component {
 public:
  engine::Ref<engine::Camera> _camera;  // none: the first one of the scene
  void OnStarted() override;
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;
};

// Goes to and fro along its own forward axis.
class Balls_Moving_SC final : public engine::Component {
 public:
  float minMaxDistance = 3.5f;
  float distPerSec = 2.5f;
  void OnStarted() override;
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  float mult = 1;
  engine::Vec3 stPos;
};

// Stays at the height at which it started, wherever its parent goes.
class Shadow final : public engine::Component {
 public:
  void OnStarted() override;
  void OnFrame() override;

 private:
  float y_ = 0;
};
