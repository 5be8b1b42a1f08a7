/*
 * Turns a camera's place, size and viewport into the mappings between world, viewport and pixels,
 * and fades from one camera to another through growing squares. ToClip is the root of the
 * mappings: the others apply it or its inverse. A camera is listed with the Screen only while
 * enabled, which the transition uses to let one of its two cameras draw at a time. Run starts a
 * transition, OnFrame moves it on, and End restores both cameras.
 */
#include "engine/graphics/Camera.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"

namespace engine {

REGISTER_COMPONENT(Camera);
REGISTER_COMPONENT(CameraTransition);

// ---- Camera ----

void Camera::OnEnabled() { engine().Get<Screen>().Add(*this); }
void Camera::OnDisabled() { engine().Get<Screen>().Remove(*this); }

void Camera::ListFields(FieldList& fields) {
  fields.Add("size", size);
  fields.Add("near_clip", near_clip);
  fields.Add("far_clip", far_clip);
  fields.Add("layers", layers);
  fields.Add("subtree", subtree);
  fields.Add("order", order);
  fields.Add("viewport", viewport);
  fields.Add("clears", clears);
  fields.Add("background", background);
}

Vec2 Camera::TargetSize() const {
  if (!target) return engine().Get<Screen>().Size();
  return {static_cast<float>(target->Width()), static_cast<float>(target->Height())};
}

bool Camera::Shows(const SceneObject& object) const {
  // A subtree takes the place of the layer mask, it does not narrow it. Layers wrap at 32, so
  // layer 33 tests bit 1.
  if (subtree ? !object.IsBelow(*subtree) : !(layers >> (object.layer & 31) & 1)) return false;
  const float away = object.Position().z - this->object().Position().z;
  return away >= near_clip && away <= far_clip;
}

float Camera::Aspect() const {
  const Vec2 pixels = TargetSize() * viewport.Size();
  return pixels.y > 0 ? pixels.x / pixels.y : 1;
}

Affine Camera::ToClip() const {
  const Vec2 half{std::max(size, 1e-6f) * Aspect(), std::max(size, 1e-6f)};
  // The object's scale is left out, so it does not zoom. With size 5 and aspect 2, half is 10 by
  // 5, and a point 10 units to the camera's right lands on x = 1.
  const Affine place = Affine::From(object().Position().xy(), object().Rotation(), {1, 1});
  return Affine{1 / half.x, 0, 0, 1 / half.y, 0, 0} * place.Inverse();
}

// For a turned camera this box is larger than the view itself.
Rect Camera::Seen() const { return ToClip().Inverse().ApplyBox({-1, -1, 2, 2}); }

Vec2 Camera::WorldToViewport(Vec2 world) const { return (ToClip().Apply(world) + Vec2{1, 1}) / 2; }
Vec2 Camera::ViewportToWorld(Vec2 point) const { return ToClip().Inverse().Apply(point * 2 - Vec2{1, 1}); }
Vec2 Camera::WorldToScreen(Vec2 world) const {
  return (viewport.Min() + WorldToViewport(world) * viewport.Size()) * TargetSize();
}
Vec2 Camera::ScreenToWorld(Vec2 pixels) const {
  // Undoes WorldToScreen step by step, so target and viewport must not be empty.
  const Vec2 share{pixels.x / TargetSize().x, pixels.y / TargetSize().y};
  const Vec2 inside = share - viewport.Min();
  return ViewportToWorld({inside.x / viewport.width, inside.y / viewport.height});
}

// ---- CameraTransition ----

void CameraTransition::ListFields(FieldList& fields) {
  fields.Add("duration", duration);
  fields.Add("delay", delay);
  fields.Add("block", block);
}

void CameraTransition::Run(Camera& from, Camera& to) {
  if (IsPassing()) End();
  _from = &from;
  _to = &to;
  _passed = 0;
  from.object().SetActive(true);
  to.object().SetActive(true);
  to.SetEnabled(false);
}

void CameraTransition::OnFrame() {
  if (!IsPassing()) return;
  _passed += engine().clock.real_frame_time;
  const float share = duration > 0 ? (_passed - delay) / duration : 1;
  // Until the delay is over the share is negative, so nothing may be derived from it yet.
  if (_passed < delay) return;
  if (share >= 1 || !_from) return End();
  const bool second_half = share >= 0.5f;
  _from->SetEnabled(!second_half);
  _to->SetEnabled(second_half);
  // Doubling at an even pace looks steady; the squares are largest in the middle.
  const float height = 1 - std::abs(share * 2 - 1);
  // With block 64, a quarter of the way gives height 0.5 and squares of 2^3 = 8 pixels; halfway
  // gives 64.
  _from->block = _to->block = std::exp2(height * std::log2(std::max(block, 1.0f)));
}

void CameraTransition::End() {
  // Both are emptied first, so that IsPassing is already false if switching objects off disables
  // this component, or if on_end calls Run.
  const Ref<Camera> from = std::exchange(_from, nullptr), to = std::exchange(_to, nullptr);
  for (const Ref<Camera>& camera : {from, to}) {
    if (!camera) continue;
    camera->block = 0;
    camera->SetEnabled(true);
    camera->object().SetActive(camera == to);
  }
  if (on_end) on_end();
}

void CameraTransition::OnDisabled() {
  if (IsPassing()) End();
}

}  // namespace engine
