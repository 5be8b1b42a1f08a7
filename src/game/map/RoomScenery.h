#pragma once
#include "engine/core/SceneObject.h"

namespace Duskmere {

// The measures of a room's template. Layouts call it RoomInfo.
class RoomInfo final : public engine::Component {
 public:
  float height = 1.06f;
  float padding_width = 0.2f;   // from each side of the room to its cells
  float padding_height = 0.3f;  // from its lower edge to the floor

  // The children of these names, which the room stretches or moves to its width; none if it has no such part.
  engine::SceneObject* wall() const { return object().Find("wall"); }
  engine::SceneObject* top() const { return object().Find("top"); }
  engine::SceneObject* bottom() const { return object().Find("bottom"); }
  engine::SceneObject* right() const { return object().Find("right"); }

  FIELDS(engine::Component, height, padding_width, padding_height)
};

}  // namespace Duskmere

// Lets a decoration follow the camera a part of its way, so that it seems far off.
class RoomScroller final : public engine::Component {
 public:
  static constexpr int16_t kOrder = 100;  // after whoever moves the camera

  float _scroll_ratio = 0;  // 0 stays in the world, 1 on the screen
  bool _fixed_x = false, _fixed_y = false;
  // It was composed for a camera at its parent's place. Else it is for wherever the camera is when it is enabled.
  bool _seen_from_parent = false;

  // Pauses it, or lets it go on from where the camera is now.
  void pIsStop(bool stop);
  void UpdatePosition();

  void OnCreated() override;
  void OnEnabled() override;
  void OnLateFrame() override;
  FIELDS(engine::Component, _scroll_ratio, _fixed_x, _fixed_y, _seen_from_parent)

 private:
  engine::Ref<engine::SceneObject> _camTrans;
  engine::Vec3 _origin_local_position, _last_cam_position;
  bool _isStop = false;
};

// Remembers the sorting order that the renderer on its object was authored with, so that offsets never add up.
class SpriteSortingOrderHelper final : public engine::Component {
 public:
  // The one on the object, added where it is missing.
  static SpriteSortingOrderHelper& Need(engine::SceneObject& object);
  void SetOrderOffset(int32_t offset);

 private:
  std::optional<int32_t> _sorting_order_origin;
};
