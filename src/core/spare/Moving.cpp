/*
 * Moves things a little in each frame: a sprite's scroll offset follows the clock, an object's
 * angles follow the camera, and positions are measured against a place or height stored in
 * OnStarted. Angles are kept in degrees and turned into radians only for the sines.
 */
#include "core/spare/Moving.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/SpriteRenderer.h"

using engine::FieldList;
using engine::Vec2;
using engine::Vec3;

REGISTER_COMPONENT(UVScrollHelper);
REGISTER_COMPONENT(Billboard);
REGISTER_COMPONENT(Balls_Moving_SC);
REGISTER_COMPONENT(Shadow);

void UVScrollHelper::ListFields(FieldList& fields) { fields.Add("scroll_speed", scrollSpeed); }
void UVScrollHelper::OnFrame() {
  auto* renderer = GetComponent<engine::SpriteRenderer>();
  if (!renderer) return;
  const double time = engine().clock.time;
  // The product is a double and only its remainder becomes a float, so a long running time costs
  // no smoothness. Speed 0.3 at second 5 gives 1.5, thus 0.5.
  const auto scrolled = [time](float speed) { return static_cast<float>(std::fmod(speed * time, 1)); };
  renderer->scroll = {scrolled(scrollSpeed.x), scrolled(scrollSpeed.y)};
}

constexpr float kDegrees = 57.29578f;

void Billboard::ListFields(FieldList& fields) { fields.Add("camera", _camera); }
void Billboard::OnStarted() {
  if (!_camera) _camera = engine().FindFirst<engine::Camera>();
}
void Billboard::OnFrame() {
  if (!_camera) return;
  const Vec3 way = _camera->object().Position() - object().Position();
  const float flat = std::hypot(way.x, way.z);
  // With the camera in the same place there is no direction, and the old angles stay.
  if (flat == 0 && way.y == 0) return;
  // The pitch is negative because a positive one looks down: a camera one up and one ahead gives
  // -45.
  object().SetLocalAngles({-std::atan2(way.y, flat) * kDegrees, std::atan2(way.x, way.z) * kDegrees, 0});
}

void Balls_Moving_SC::ListFields(FieldList& fields) {
  fields.Add("max_distance", minMaxDistance);
  fields.Add("speed", distPerSec);
}
void Balls_Moving_SC::OnStarted() { stPos = object().Position(); }
void Balls_Moving_SC::OnFrame() {
  // Measured from the start to either side, so 3.5 makes a path of about 7.
  if ((object().Position() - stPos).Length() > minMaxDistance) mult = mult > 0 ? -1 : 1;
  const Vec3 angles = object().LocalAngles() * (1 / kDegrees);
  const Vec3 forward{std::sin(angles.y) * std::cos(angles.x), -std::sin(angles.x),
                     std::cos(angles.y) * std::cos(angles.x)};
  object().SetPosition(object().Position() + forward * (mult * engine().clock.frame_time * distPerSec));
}

void Shadow::OnStarted() { y_ = object().Position().y; }
void Shadow::OnFrame() {
  const Vec3 place = object().Position();
  if (place.y != y_) object().SetPosition({place.x, y_, place.z});
}
