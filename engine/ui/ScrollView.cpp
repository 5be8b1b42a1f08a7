/*
 * Moves a content rectangle inside a clipped view by finger, wheel or given position. Offsets run
 * from the view's lower left corner to the content's, and PutContent applies them. During a drag
 * OnDrag moves the content and sums up the way covered, which OnLateFrame smooths into a speed.
 * After release that speed glides on under friction, or a spring leads content that hangs over an
 * end back to its rest.
 */
#include "engine/ui/ScrollView.h"

#include "engine/core/Engine.h"

namespace engine {

REGISTER_COMPONENT(ScrollView);

void ScrollView::ListFields(FieldList& fields) {
  fields.Add("content", content);
  fields.Add("horizontal", horizontal);
  fields.Add("vertical", vertical);
  fields.Add("locked", locked);
  fields.Add("elasticity", elasticity);
  fields.Add("friction", friction);
  fields.Add("bar", bar);
  fields.Add("drag_ended", drag_ended);
  fields.Add("touched", touched);
}

void ScrollView::OnEnabled() {
  Widget::OnEnabled();
  rect()._clips = true;
}

void ScrollView::OnDisabled() {
  Widget::OnDisabled();
  rect()._clips = false;
  _drag_id.reset();
  velocity = {};
}

void ScrollView::PrepareContent(Brush& brush) { brush.ClipTo(rect().ScreenRect()); }

// ---- Where the content is ----

Vec2 ScrollView::Offset() const {
  // The local position is that of the content's pivot, seen from the view's pivot. Each pivot
  // times its size leads from there to the lower left corner.
  const Vec2 pivot = content->object().LocalPosition().xy() + rect().Pivot() * rect().Size();
  return pivot - content->Pivot() * content->Size();
}

void ScrollView::PutContent(Vec2 offset) {
  const Vec2 step = offset - Offset();
  if (step != Vec2{}) content->SetAnchoredPosition(content->AnchoredPosition() + step);
}

Vec2 ScrollView::Limited(Vec2 offset) const {
  // A view 400 high over content 1000 high has room.y = -600: offset -600 aligns the upper edges,
  // 0 the lower ones. Content that fits has just one place, and clamp is reached only with a
  // negative lower limit.
  const Vec2 room = rect().Size() - content->Size();
  return {room.x >= 0 ? 0 : std::clamp(offset.x, room.x, 0.0f),
          room.y >= 0 ? room.y : std::clamp(offset.y, room.y, 0.0f)};
}

Vec2 ScrollView::Position() const {
  if (!content) return {};
  const Vec2 hidden = content->Size() - rect().Size(), offset = Offset();
  // With 600 hidden, offset -600 is position 1 and offset 0 is position 0. An axis with nothing
  // hidden is not divided by.
  return {hidden.x > 0 ? -offset.x / hidden.x : 0, hidden.y > 0 ? -offset.y / hidden.y : 1};
}

void ScrollView::SetPosition(Vec2 position) {
  if (!content) return;
  const Vec2 hidden = content->Size() - rect().Size(), now = Offset();
  // Not limited here: a position outside 0..1 puts the content over its end, and OnLateFrame
  // brings it back.
  PutContent({horizontal && hidden.x > 0 ? -position.x * hidden.x : now.x,
              vertical && hidden.y > 0 ? -position.y * hidden.y : now.y});
}

// ---- Movement ----

bool ScrollView::WantsDrag(Vec2 direction) const {
  // A refusal lets the search for a drag listener go on to the parents, so an outer view can take
  // the other direction.
  return !locked && (std::abs(direction.x) > std::abs(direction.y) ? horizontal : vertical);
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  // One finger drags at a time; others are ignored until the id is freed.
  if (_drag_id || !content) return;
  _drag_id = event.id;
  _pulled = velocity = {};
}

// Of a pull by `step`, the part that is followed by content that hangs over its end by `over`.
static float Followed(float step, float over, float view) {
  // Hanging over by a quarter of the view, the content follows 0.55 * 0.75 * 0.75, about 0.31 of
  // the step.
  if (over == 0 || view <= 0) return step;
  const float left = std::max(0.0f, 1 - std::abs(over) / view);
  return step * 0.55f * left * left;
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (_drag_id != event.id || !content) return;
  const Vec2 step = object().ToWorldMatrix().Inverse().ApplyVector(event.moved);
  const Vec2 offset = Offset(), over = offset - Limited(offset), view = rect().Size();
  const Vec2 wanted =
      offset + Vec2{horizontal ? Followed(step.x, over.x, view.x) : 0, vertical ? Followed(step.y, over.y, view.y) : 0};
  PutContent(elasticity > 0 ? wanted : Limited(wanted));
  // Counts the way really moved, so pulling against a hard end builds up no speed.
  _pulled += Offset() - offset;
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
  if (_drag_id != event.id) return;
  _drag_id.reset();
  drag_ended.Tell(object());
}

void ScrollView::Turn(Vec2 turns) {
  if (locked || !content) return;
  const float step = turns.y * 80;
  PutContent(Limited(Offset() + (vertical ? Vec2{0, -step} : Vec2{step, 0})));
}

std::optional<ScrollView::Rest> ScrollView::FindRest(Vec2 offset) const {
  const Vec2 limited = Limited(offset);
  if (limited == offset) return std::nullopt;
  return Rest{limited, elasticity};
}

void ScrollView::OnLateFrame() {
  if (!content) return;
  const float seconds = engine().clock.real_frame_time;
  Vec2 offset = Offset();
  if (seconds > 0) {
    if (_drag_id) {
      const Vec2 speed = std::exchange(_pulled, {}) / seconds;
      // At 0.02 s a frame, a fifth of the difference is taken over, so one jerky frame does not
      // decide the throw and a finger that pauses lets the speed fade.
      velocity += (speed - velocity) * std::min(1.0f, seconds * 10);
    } else {
      const std::optional<Rest> rest = FindRest(offset);
      const auto step = [&](float& at, float& speed, float goal, float time, bool moves) {
        if (!moves) return;
        if (rest && at != goal) {
          at = time > 0 ? SmoothDamp(at, goal, speed, time, seconds) : goal;
          // Ends the spring's long tail, so that the next FindRest finds the content in place.
          if (std::abs(at - goal) < 0.1f && std::abs(speed) < 5) at = goal, speed = 0;
        } else if (speed != 0) {
          // The power makes the loss independent of the frame rate: at 0.865, a speed of 1000 is
          // 135 after a second.
          speed *= std::pow(1 - friction, seconds);
          if (std::abs(speed) < 1) speed = 0;
          at += speed * seconds;
        }
      };
      const Rest goal = rest.value_or(Rest{offset, 0});
      step(offset.x, velocity.x, goal.offset.x, goal.time, horizontal);
      step(offset.y, velocity.y, goal.offset.y, goal.time, vertical);
      if (elasticity <= 0) offset = Limited(offset);
      PutContent(offset);
    }
  }
  ShowBar();
}

void ScrollView::ShowBar() {
  if (!bar) return;
  const float all = content->Height(), seen = rect().Height();
  const bool is_needed = all > seen + 1;
  if (bar->object().IsActive() != is_needed) bar->object().SetActive(is_needed);
  if (!is_needed) return;
  // With 400 of 1000 seen, part is 0.4, and at position 0.5 the bar spans 0.3 to 0.7. The clamp
  // keeps it within its parent while the content is pulled over an end.
  const float part = std::max(seen / all, 0.08f), from = std::clamp(Position().y, 0.0f, 1.0f) * (1 - part);
  if (bar->AnchorMin().y != from) bar->SetAnchors({0, from}, {1, from + part});
}

float SmoothDamp(float current, float target, float& velocity, float time, float seconds) {
  const float omega = 2 / std::max(time, 0.0001f), x = omega * seconds;
  // Approximates exp(-x) and stays between 0 and 1 for any frame length, so a long frame cannot
  // make the spring blow up.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float distance = current - target, pull = (velocity + omega * distance) * seconds;
  velocity = (velocity - omega * pull) * decay;
  const float next = target + (distance + pull) * decay;
  if ((target > current) != (next > target)) return next;
  velocity = 0;  // it would have shot past
  return target;
}

}  // namespace engine
