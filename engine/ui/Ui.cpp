#include "engine/ui/Ui.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widget.h"
#include "engine/window/Input.h"

namespace engine {

Ui::Ui() : _engine(Engine::Current()) {
  _engine.On(Phase::Input, [this] {
    FollowScreen();
    ReadFingers();
  });
  _engine.On(Phase::Layout, [this] { Layout(); });
  _engine.Get<Screen>().overlay = [this](DrawList& list) { Draw(list); };
}

Vec2 Ui::ScreenSize() const { return _engine.Get<Screen>().Size(); }

void Ui::FollowScreen() {
  if (std::exchange(_fitted_to, ScreenSize()) == ScreenSize()) return;
  for (const auto& canvas : std::vector(_canvases))
    if (canvas) canvas->Fit();
}

void Ui::Add(Canvas& canvas) {
  Remove(canvas);
  const auto above = std::find_if(_canvases.begin(), _canvases.end(),
                                  [&](const Ref<Canvas>& other) { return other && other->Order() > canvas.Order(); });
  _canvases.insert(above, &canvas);
}

void Ui::Remove(Canvas& canvas) {
  std::erase_if(_canvases, [&](const Ref<Canvas>& other) { return !other || other == &canvas; });
}

// ---- Layout ----

void Ui::WaitForLayout(RectTransform& rect) { _waiting.push_back(&rect); }

void Ui::Layout() {
  if (std::exchange(_is_laying_out, true)) return;
  // Arranging one may ask for others; a ring of wishes that never settles goes on in the next frame.
  const size_t limit = _waiting.size() * 20 + 1000;
  for (size_t i = 0; i < _waiting.size() && i < limit; ++i) {
    RectTransform* rect = _waiting[i].get();
    if (rect && rect->_waits_for_layout) rect->Arrange();
  }
  _waiting.erase(_waiting.begin(), _waiting.begin() + static_cast<ptrdiff_t>(std::min(limit, _waiting.size())));
  _is_laying_out = false;
}

// ---- Drawing ----

// Sets the brush up for the rectangle's own widgets.
void Ui::Prepare(const RectTransform& rect, Brush& brush) {
  if (const CanvasGroup* group = rect._canvas_group) {
    brush.alpha *= group->alpha;
    brush.interactable &= group->interactable;
  }
  brush.to_screen = rect.object().ToWorldMatrix();
  brush.to_screen.tx += brush.shift.x;
  brush.to_screen.ty += brush.shift.y;
  for (size_t i = 0; i < rect._widgets.size(); ++i) rect._widgets[i]->PrepareLook(brush);
}

// A text or a shadow may reach a little beyond its rectangle.
static bool IsSeen(const RectTransform& rect, const Brush& brush) {
  const Rect area = rect.ScreenRect();
  return brush.clip.Overlaps(Rect::Around(area.Center(), area.Size() * 2));
}

void Ui::DrawTree(const Canvas& canvas, const SceneObject& object, const Brush& outer) {
  const RectTransform* rect = RectTransform::Of(object);
  const auto* renderers = canvas.RenderersAt(object);
  const bool is_seen = rect && !rect->_widgets.empty() && IsSeen(*rect, outer);
  if (!is_seen && !renderers && object.ChildCount() == 0) return;

  Brush brush = outer;
  if (rect) {
    Prepare(*rect, brush);
    if (brush.alpha <= 0) return;
    for (size_t i = 0; is_seen && i < rect->_widgets.size(); ++i) rect->_widgets[i]->Draw(brush);
    for (size_t i = 0; i < rect->_widgets.size(); ++i) rect->_widgets[i]->PrepareContent(brush);
  }
  const bool clips = brush.clip != outer.clip;
  if (clips) brush.list.PushClip(brush.clip);
  if (renderers) {
    brush.list.BeginGroup({1, 1, 1, brush.alpha});
    for (const Ref<Renderer>& renderer : *renderers)
      if (renderer && renderer->IsRunning()) renderer->Draw(brush.list);
    brush.list.EndGroup();
  }
  for (const auto& child : object.Children())
    if (child->IsActive()) DrawTree(canvas, *child, brush);
  if (clips) brush.list.PopClip();
}

void Ui::Draw(DrawList& list) const {
  const Rect screen{0, 0, ScreenSize().x, ScreenSize().y};
  for (const auto& canvas : _canvases)
    if (canvas)
      DrawTree(*canvas, canvas->object(), {.list = list, .pixels_per_unit = canvas->ScaleFactor(), .clip = screen});
}

// ---- What lies under a point ----

bool Ui::VisitHits(const SceneObject& object, Vec2 point, const std::function<bool(SceneObject&)>& visit) {
  const RectTransform* rect = RectTransform::Of(object);
  const bool is_inside = rect && rect->Contains(point);
  if (rect && rect->_clips && !is_inside) return true;
  for (size_t i = object.ChildCount(); i-- > 0;) {
    const SceneObject& child = *object.Child(i);
    if (child.IsActive() && !VisitHits(child, point, visit)) return false;
  }
  if (!is_inside) return true;
  const auto& widgets = rect->_widgets;
  const bool takes = std::any_of(widgets.begin(), widgets.end(), [](const Widget* w) { return w->TakesPointer(); });
  return !takes || visit(rect->object());
}

SceneObject* Ui::Hit(Vec2 point) const {
  SceneObject* first = nullptr;
  for (size_t i = _canvases.size(); i-- > 0 && !first;) {
    if (!_canvases[i]) continue;
    VisitHits(_canvases[i]->object(), point, [&](SceneObject& hit) { return (first = &hit) == nullptr; });
  }
  return first;
}

std::vector<SceneObject*> Ui::HitAll(Vec2 point, const Canvas* only) const {
  std::vector<SceneObject*> all;
  for (size_t i = _canvases.size(); i-- > 0;) {
    if (!_canvases[i] || (only && _canvases[i] != only)) continue;
    VisitHits(_canvases[i]->object(), point, [&](SceneObject& hit) { return all.push_back(&hit), true; });
  }
  return all;
}

// ---- Fingers ----

// The component of class Listener on the object, or on the nearest one above it that has one.
template <class Listener>
static Component* FindListener(const SceneObject* object, const std::function<bool(const Listener&)>& fits = {}) {
  for (; object; object = object->Parent()) {
    for (const auto& component : object->Components()) {
      const auto* listener = component->IsRunning() ? dynamic_cast<const Listener*>(component.get()) : nullptr;
      if (listener && (!fits || fits(*listener))) return component.get();
    }
  }
  return nullptr;
}

template <class Listener>
static void Tell(const Ref<Component>& whom, void (Listener::*what)(const PointerEvent&), const PointerEvent& event) {
  Component* component = whom.get();
  if (!component || !component->IsRunning()) return;
  try {
    (dynamic_cast<Listener&>(*component).*what)(event);
  } catch (...) {
    LogException("pointer");
  }
}

void Ui::ReadFingers() {
  Input& input = _engine.Get<Input>();
  input.NextFrame();
  for (const Pointer& pointer : input.Pointers()) {
    Finger& finger = _fingers[pointer.id];
    finger.event.id = pointer.id;
    finger.event.moved = pointer.moved;
    finger.event.position = pointer.position;
    finger.event.hit = Hit(pointer.position);
    if (pointer.pressed) {
      Press(finger);
    } else if (pointer.moved != Vec2{}) {
      Move(finger);
    }
    if (pointer.released) {
      Release(finger);
      _fingers.erase(pointer.id);
    }
  }
  if (input.Wheel() != Vec2{}) {
    const SceneObject* under = Hit(input.PointerPosition());
    if (auto* view = under ? under->GetComponentInParent<ScrollView>() : nullptr) view->Turn(input.Wheel());
  }
}

SceneObject* Ui::Under(const PointerEvent& event) const {
  return event.hit ? event.hit.get() : _engine.Get<Screen>().Touched(event.position);
}

float Ui::Pixels(float units) const { return units * std::min(ScreenSize().x / 720, ScreenSize().y / 1280); }

// Who hears of a press there, or will once the spinner of a request no longer lies over it.
static Component* HearerAt(const Ui& ui, Vec2 place) {
  for (const SceneObject* hit : ui.HitAll(place))
    if (Component* listener = FindListener<PressListener>(hit)) return listener;
  return nullptr;
}

// Whether they are one button, or the same button of two rows of a list.
static bool AreAlike(const SceneObject* one, const SceneObject* other) {
  while (one && other && one != other && one->name == other->name) one = one->Parent(), other = other->Parent();
  return one && one == other;
}

// Whether it is a control that was not there when the last press hit another one. The next row of a list is no news.
bool Ui::HasJustComeUp(const Component* pressed) const {
  const Component* meant = _last_press.meant.get();
  if (!dynamic_cast<const Control*>(pressed)) return false;
  if (meant && AreAlike(&pressed->object(), &meant->object())) return false;
  return FindListener<PressListener>(Hit(_last_press.place)) != meant;  // else it lies beside that one
}

// Gives who hears of a press. A quick second one means what the first one hit, or nothing: a control that has just come
// up takes none yet. Who taps on is heard again soon, so that he gets through one box after another; only where the first
// press lies on the same page, which may come piece by piece, does he have to pause.
Component* Ui::TakePress(Component* pressed, Vec2 place) {
  constexpr double kPause = 0.75;  // taps twice a second are not even
  constexpr float kSlip = 40;      // of a finger that taps in one place
  const double now = _engine.clock.real_time;
  const bool is_second = now < _last_press.time + kPause && (place - _last_press.place).Length() < Pixels(kSlip);
  if (is_second && HasJustComeUp(pressed)) {
    const SceneObject* page = _last_press.meant ? _last_press.meant->object().Parent() : nullptr;
    if (page && pressed->object().IsBelow(*page)) _last_press.time = now;
    return nullptr;
  }
  _last_press.time = now;
  if (pressed || !is_second) {  // else it hit the spinner of a request, and still means what the first one did
    _last_press.place = place;
    _last_press.meant = HearerAt(*this, place);
  }
  return pressed;
}

void Ui::Press(Finger& finger) {
  finger.event.pressed_at = finger.event.position;
  UpdateHover(finger, true);
  SceneObject* hit = Under(finger.event);
  finger.pressed_hit = hit;
  finger.pressed = TakePress(FindListener<PressListener>(hit), finger.event.position);
  Tell(finger.pressed, &PressListener::OnPointerDown, finger.event);
  Tell(FindListener<DragListener>(hit), &DragListener::OnDragReady, finger.event);
}

void Ui::Move(Finger& finger) {
  UpdateHover(finger, true);
  const Vec2 way = finger.event.position - finger.event.pressed_at;
  constexpr float kSlack = 10;  // of a finger that only taps
  if (!finger.has_left && way.Length() > Pixels(kSlack)) {
    finger.has_left = true;
    finger.dragged =
        FindListener<DragListener>(finger.pressed_hit.get(), [&](const DragListener& l) { return l.WantsDrag(way); });
    if (finger.dragged && finger.pressed && &finger.pressed->object() != &finger.dragged->object()) {
      Tell(std::exchange(finger.pressed, nullptr), &PressListener::OnPointerUp, finger.event);
    }
    if (finger.dragged) ForgetLastPress();  // it was no tap
    Tell(finger.dragged, &DragListener::OnBeginDrag, finger.event);
  }
  Tell(finger.dragged, &DragListener::OnDrag, finger.event);
}

void Ui::Release(Finger& finger) {
  Tell(finger.pressed, &PressListener::OnPointerUp, finger.event);
  if (finger.pressed && FindListener<PressListener>(Under(finger.event)) == finger.pressed.get()) {
    Tell(finger.pressed, &PressListener::OnPointerClick, finger.event);
  }
  Tell(finger.dragged, &DragListener::OnEndDrag, finger.event);
  UpdateHover(finger, false);
}

void Ui::UpdateHover(Finger& finger, bool is_down) {
  std::vector<Ref<Component>> now;
  for (const SceneObject* at = is_down ? finger.event.hit.get() : nullptr; at; at = at->Parent())
    for (const auto& component : at->Components())
      if (component->IsRunning() && dynamic_cast<HoverListener*>(component.get())) now.push_back(component.get());

  const auto before = std::exchange(finger.entered, now);
  const auto has = [](const auto& list, const auto& one) {
    return std::find(list.begin(), list.end(), one) != list.end();
  };
  for (const auto& left : before)
    if (!has(now, left)) Tell(left, &HoverListener::OnPointerExit, finger.event);
  for (const auto& entered : now)
    if (!has(before, entered)) Tell(entered, &HoverListener::OnPointerEnter, finger.event);
}

}  // namespace engine
