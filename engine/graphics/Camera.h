#pragma once
#include "engine/core/Component.h"
#include "engine/graphics/Sprite.h"

namespace engine {

// Sees a rectangle of the world around its object, and draws it on the screen or into a texture. All cameras
// are orthographic: what is farther away is not smaller.
class Camera final : public Component {
 public:
  float size = 5;                            // half the height of what it sees, in world units
  float near_clip = -1000, far_clip = 1000;  // how far behind and before it (along z) things still show
  uint32_t layers = 0xFFFFFFFF;              // bit n shows objects of layer n
  Ref<SceneObject> subtree;                  // if set, only this object and all below it show
  int32_t order = 0;                         // higher ones draw over lower ones
  std::shared_ptr<Texture> target;           // none: the screen
  Rect viewport{0, 0, 1, 1};                 // the part of the target, from its lower left corner
  bool clears = true;                        // to `background` first
  Color background{0, 0, 0, 1};
  float block = 0;  // from 2 on, the picture is coarsened to squares of so many pixels

  // Whether it shows the object, if that is within its view.
  bool Shows(const SceneObject& object) const;
  float Aspect() const;  // width over height
  // The box around what it sees, in the world.
  Rect Seen() const;

  // The viewport runs 0..1 from its lower left corner, the screen (or target) in pixels.
  Vec2 WorldToViewport(Vec2 world) const;
  Vec2 ViewportToWorld(Vec2 point) const;
  Vec2 WorldToScreen(Vec2 world) const;
  Vec2 ScreenToWorld(Vec2 pixels) const;

  // For whoever draws: from the world to -1..1 across the viewport.
  Affine ToClip() const;

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  Vec2 TargetSize() const;
};

// Passes from one camera to another: the picture falls apart into ever larger squares, and the other one
// comes together from them. Runs in real time.
class CameraTransition final : public Component {
 public:
  float duration = 1;  // seconds
  float delay = 0;     // seconds before it begins
  float block = 64;    // the largest squares, in pixels

  std::function<void()> on_end;

  // In the end only the object of `to` is active. Another transition that still runs is ended at once.
  void Run(Camera& from, Camera& to);
  bool IsPassing() const { return static_cast<bool>(_to); }

  void OnFrame() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  void End();

  Ref<Camera> _from, _to;
  float _passed = 0;
};

}  // namespace engine
