#pragma once
#include "engine/graphics/Camera.h"
#include "ui/framework/Widgets.h"

// Zooms its object with two fingers, between 0.4 and 1. Among widgets only fingers that came down on it count.
class Panel_MyDungeonMapPinchScaler final : public Component {
 public:
  bool Relative = false;       // zooms about the fingers; else about the object's own place
  float Dampening = 0.1f;      // how fast it moves to stay under them; below 0 at once
  Ref<engine::Camera> Camera;  // that sees an object of the world; without one, the first of the scene

  // Keeps what is in the middle of the view there.
  void ZoomTo(float scale);
  // Takes one frame's pinch: by how much the fingers have spread, and their middle on the screen.
  void Pinch(float ratio, Vec2 center);

  void AddFinger(int32_t id) { _fingers.insert(id); }
  void RemoveFinger(int32_t id) { _fingers.erase(id); }
  void RemoveAllFingers() { _fingers.clear(); }

  void OnStarted() override { SetScale(object().LocalScale().x); }
  void OnFrame() override;
  void OnDisabled() override { RemoveAllFingers(); }
  FIELDS(Component, Relative, Dampening, Camera, _sheet)

 private:
  void FollowFingers();
  // Gives by how much the scale has really changed.
  float SetScale(float scale);
  // Where the object must stand in the world for the point under `center` to stay put.
  Vec2 TranslateUI(float ratio, Vec2 center) const;
  Vec2 Translate(float ratio, Vec2 center) const;
  Vec2 Destination() const { return Moved().Position().xy() + remainingScale; }
  SceneObject& Moved() const { return _sheet ? _sheet->object() : object(); }

  Ref<RectTransform> _sheet;  // the content of a ScrollView that carries it, if any: that one moves, and grows with it
  std::set<int32_t> _fingers;
  Vec2 remainingScale;  // of the way that is still to be moved
};
