/*
 * Turns the movement of two fingers into a new scale and a way to go. Each frame FollowFingers
 * measures the pinch and Pinch applies the scale at once, but it leaves the shift in
 * remainingScale, which OnFrame then works off bit by bit. ZoomTo skips that and moves the sheet
 * directly. With a sheet it is the sheet that moves, while the scale still goes to the object
 * itself.
 */
#include "ui/stages/map/Panel_MyDungeonMapPinchScaler.h"

#include "core/EditorDebug.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"

REGISTER_COMPONENT(Panel_MyDungeonMapPinchScaler);

float Panel_MyDungeonMapPinchScaler::SetScale(float scale) {
  scale = std::clamp(scale, 0.4f, 1.0f);
  // Taken after the clamp, so that callers shift by what really happens: from 0.8, a wish for 1.2
  // ends at 1 and gives 1.25, not 1.5.
  const float ratio = scale / object().LocalScale().x;
  object().SetLocalScale({scale, scale, 1});
  if (!_sheet) return ratio;
  const Vec2 size = RectTransform::Need(object()).Size() * scale, view = _sheet->ParentRect()->Size();
  // The sheet is never smaller than its view, even when the zoomed map is.
  _sheet->SetSize({std::max(size.x, view.x), std::max(size.y, view.y)});
  return ratio;
}

void Panel_MyDungeonMapPinchScaler::ZoomTo(float scale) {
  const float ratio = SetScale(scale);
  if (_sheet) _sheet->SetAnchoredPosition(_sheet->AnchoredPosition() * ratio);
}

void Panel_MyDungeonMapPinchScaler::Pinch(float ratio, Vec2 center) {
  ratio = SetScale(object().LocalScale().x * ratio);
  if (!Relative) return;
  const Vec2 place = RectTransform::Of(object()) ? TranslateUI(ratio, center) : Translate(ratio, center);
  // Replaces the old rest instead of adding to it, because Destination already counts that rest
  // in.
  remainingScale = place - Moved().Position().xy();
}

Vec2 Panel_MyDungeonMapPinchScaler::TranslateUI(float ratio, Vec2 center) const {
  // With the center at 100, the destination at 40 and a ratio of 1.25, the object goes to 100 - 60
  // * 1.25 = 25.
  return center + (Destination() - center) * ratio;
}

Vec2 Panel_MyDungeonMapPinchScaler::Translate(float ratio, Vec2 center) const {
  const Vec2 place = Destination();
  const engine::Camera* eye = Camera ? Camera.get() : engine().FindFirst<engine::Camera>();
  // The same sum as in TranslateUI, but done on the screen, where the fingers are, and then taken
  // back to the world.
  if (eye) return eye->ScreenToWorld(center + (eye->WorldToScreen(place) - center) * ratio);
  EditorDebug::LogError("no camera was found for a pinch");
  return place;
}

void Panel_MyDungeonMapPinchScaler::FollowFingers() {
  std::vector<const engine::Pointer*> down;
  for (const engine::Pointer& finger : engine().Get<engine::Input>().Pointers()) {
    if (finger.pressed) {
      const SceneObject* under = engine().Get<engine::Ui>().Hit(finger.position);
      if (!under || under->IsBelow(Moved()) || under == Moved().Parent()) AddFinger(finger.id);
    }
    if (finger.released) RemoveFinger(finger.id);
    // A finger joins the pinch only in a frame after its press, and only if AddFinger has accepted
    // it.
    if (!finger.pressed && _fingers.contains(finger.id)) down.push_back(&finger);
  }
  if (auto* view = _sheet ? _sheet->object().GetComponentInParent<ScrollView>() : nullptr)
    view->horizontal = view->vertical = _fingers.size() < 2;  // the fingers of a pinch do not drag
  if (down.size() < 2) return;
  const Vec2 spread = down[0]->position - down[1]->position;
  // Takes this frame's movement back out: fingers now 300 apart that have parted by 60 were at
  // 240, a ratio of 1.25. At zero there is nothing to divide by, and the frame is skipped.
  const float before = (spread - (down[0]->moved - down[1]->moved)).Length();
  if (before > 0) Pinch(spread.Length() / before, (down[0]->position + down[1]->position) / 2);
}

void Panel_MyDungeonMapPinchScaler::OnFrame() {
  FollowFingers();
  if (remainingScale == Vec2{}) return;
  const bool is_done = Dampening < 0 || remainingScale.Length() < 0.001f;
  // The exponential makes the speed independent of the frame rate. The last step takes the whole
  // rest, so remainingScale becomes exactly zero and later frames return early.
  const Vec2 step = remainingScale * (is_done ? 1 : 1 - std::exp(-Dampening * engine().clock.real_frame_time));
  Moved().SetPosition(Moved().Position() + engine::Vec3(step));
  remainingScale -= step;
}
