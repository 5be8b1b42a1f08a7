/*
 * Feeds made-up fingers and keys to the Input and advances the engine after each step, so that the
 * UI meets every press, move and release in a frame of its own. Tap, Drag and Type look their
 * widget up first, then go through the calls for single fingers.
 */
#include "engine/ui/UiDriver.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"

namespace engine {

RectTransform* UiDriver::Find(std::string_view name) const {
  const size_t slash = name.rfind('/');
  const std::string_view last = slash == name.npos ? name : name.substr(slash + 1);
  RectTransform* found = nullptr;
  _engine.Visit<RectTransform>(false, [&](RectTransform& rect) {
    if (rect.object().name != last) return true;
    const SceneObject* top = &rect.object();
    // "A/B" climbs two levels from B, to the parent of A, because the whole path is looked up from
    // there. If that leads past the root, top is null and the engine searches instead.
    for (auto i = std::count(name.begin(), name.end(), '/'); i >= 0 && top; --i) top = top->Parent();
    const bool is_it = slash == name.npos || (top ? top->Find(name) : _engine.Find(name)) == &rect.object();
    if (is_it) found = &rect;
    return !is_it;
  });
  if (!found) LogError("driver", "no widget \"" + std::string(name) + "\" shows");
  return found;
}

void UiDriver::Press(Vec2 point, int finger) {
  _fingers[finger] = point;
  _engine.Get<Input>().Press(finger, point);
  _engine.Advance(_frame);
}

void UiDriver::MoveTo(Vec2 point, int finger) {
  _fingers[finger] = point;
  _engine.Get<Input>().Move(finger, point);
  _engine.Advance(_frame);
}

void UiDriver::Release(int finger) {
  _engine.Get<Input>().Release(finger, _fingers[finger]);
  _engine.Advance(_frame);
}

bool UiDriver::Tap(std::string_view name) {
  const RectTransform* rect = Find(name);
  if (!rect) return false;
  // Without this, a tap soon after another one might not count.
  _engine.Get<Ui>().ForgetLastPress();
  Press(rect->ScreenRect().Center());
  Release();
  return true;
}

bool UiDriver::Drag(std::string_view name, Vec2 way, int frames) {
  const RectTransform* rect = Find(name);
  if (!rect) return false;
  // Taken before the press, which runs a frame and may move the widget.
  const Vec2 from = rect->ScreenRect().Center();
  Press(from);
  for (int i = 1; i <= frames; ++i) MoveTo(from + way * (static_cast<float>(i) / static_cast<float>(frames)));
  Release();
  return true;
}

bool UiDriver::Type(std::string_view field, std::string text) {
  if (!Tap(field)) return false;
  _engine.Get<Input>().Type(std::move(text));
  _engine.Advance(_frame);
  return true;
}

void UiDriver::PressEnter() {
  _engine.Get<Input>().Press(Key::Enter);
  _engine.Advance(_frame);
  _engine.Get<Input>().Release(Key::Enter);
  _engine.Advance(_frame);
}

void UiDriver::Wait(double seconds) {
  // With frames of 1/60, 0.04 seconds take two whole frames and a last one of about 0.0067; zero
  // or less runs none.
  for (double left = seconds; left > 0; left -= _frame) _engine.Advance(std::min(left, _frame));
}

}  // namespace engine
