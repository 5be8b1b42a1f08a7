/*
 * Works out the size and place of a UI rectangle from its anchors, pivot, position and extent, and
 * passes changes on to its children. Moves made directly on the scene object are taken over before
 * Update places it again. A layout group instead places its children with PutInto. Changes that
 * affect the layout climb through MarkLayout to the highest ancestor that depends on them, which
 * then waits in Ui to be arranged.
 */
#include "engine/ui/RectTransform.h"

#include "engine/core/Engine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Event.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widget.h"

namespace engine {

REGISTER_COMPONENT(RectTransform);
OPERATION(RectTransform, SetActive);

RectTransform* RectTransform::Of(const SceneObject& object) {
  static const ClassInfo& info = ClassOf<RectTransform>();
  for (const auto& component : object.Components())  // nearly always the first
    if (&component->Class() == &info) return static_cast<RectTransform*>(component.get());
  return nullptr;
}

RectTransform& RectTransform::Need(SceneObject& object) {
  RectTransform* there = Of(object);
  return there ? *there : object.AddComponent<RectTransform>();
}

RectTransform* RectTransform::ParentRect() const {
  const SceneObject* parent = object().Parent();
  return parent ? Of(*parent) : nullptr;
}

void RectTransform::ListFields(FieldList& fields) {
  fields.Add("anchor_min", _anchor_min);
  fields.Add("anchor_max", _anchor_max);
  fields.Add("pivot", _pivot);
  fields.Add("position", _position);
  fields.Add("extent", _extent);
}

// ---- Size and place ----

Vec2 RectTransform::Room() const {
  const RectTransform* parent = ParentRect();
  return parent ? parent->Size() : Vec2{};
}

// Takes the point at the pivot's share of the way between the anchors: in a parent 200 wide with
// pivot 0.5, anchors 0 and 1 and a pivot of 0.25 give (0.25 - 0.5) * 200 = -50.
Vec2 RectTransform::AnchorPlace() const {
  const RectTransform* parent = ParentRect();
  const Vec2 anchor = _anchor_min + (_anchor_max - _anchor_min) * _pivot;
  return parent ? (anchor - parent->_pivot) * parent->Size() : Vec2{};
}

Vec2 RectTransform::Size() const {
  // Templates are never placed, yet their sizes can be read.
  return _is_placed ? _size : (_anchor_max - _anchor_min) * Room() + _extent;
}

// If the object was put at 50 and now stands at 60, a position of 10 becomes 20. Without this, the
// next Update would undo such a move.
void RectTransform::TakeOverMoves() const {
  const Vec2 now = object().LocalPosition().xy();
  if (!_is_placed || now == _placed_at) return;
  _position += now - _placed_at;
  _placed_at = now;
}

void RectTransform::Update() {
  TakeOverMoves();
  _is_placed = true;
  _placed_at = AnchorPlace() + _position;
  object().SetLocalPosition({_placed_at, object().LocalPosition().z});
  // In a group the size is the group's, set by PutInto, and the extent keeps its own value.
  if (!_in_group) Resize((_anchor_max - _anchor_min) * Room() + _extent);
}

void RectTransform::Resize(Vec2 size) {
  // An unchanged size ends the walk down the tree here.
  if (size == _size) return;
  _size = size;
  ForChildren([](RectTransform& child) { child.Update(); });
  if (_group) QueueArrange();
}

// Needs a parent rectangle. The box counts from the parent's corner, the object from its pivot: x
// 20, width 60 and pivot 0.5 in a parent 200 wide with pivot 0.5 give 20 + 30 - 100 = -50.
void RectTransform::PutInto(const Rect& box) {
  TakeOverMoves();
  _in_group = true;
  _is_placed = true;
  _placed_at = box.Min() + _pivot * box.Size() - ParentRect()->_pivot * Room();
  _position = _placed_at - AnchorPlace();
  object().SetLocalPosition({_placed_at, object().LocalPosition().z});
  Resize(box.Size());
}

void RectTransform::SetSize(Vec2 size) { SetExtent(size - (_anchor_max - _anchor_min) * Room()); }

void RectTransform::SetExtent(Vec2 extent) {
  // In a group an equal extent is still applied, since the size there may differ from it.
  if (extent == _extent && _is_placed && !_in_group) return;
  _extent = extent;
  _in_group = false;
  Update();
  MarkLayout();
}

Vec2 RectTransform::AnchoredPosition() const {
  TakeOverMoves();
  return _position;
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  TakeOverMoves();
  _position = position;
  Update();
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  TakeOverMoves();
  _anchor_min = min;
  _anchor_max = max;
  Update();
}

void RectTransform::SetPivot(Vec2 pivot) {
  TakeOverMoves();
  _pivot = pivot;
  Update();
  // Children are placed from this pivot, so they must be placed again even though the size is the
  // same.
  ForChildren([](RectTransform& child) { child.Update(); });
}

void RectTransform::Stretch(const Sides& margin) {
  SetAnchors({0, 0}, {1, 1});
  SetMargin(margin);
}

void RectTransform::SetMargin(const Sides& margin) {
  TakeOverMoves();
  const Vec2 low{margin.left, margin.bottom}, sum = margin.Sum();
  // With margins of 10 left and 30 right and a pivot of 0.5, the extent is -40 and the position 10
  // - 20 = -10.
  if (_anchor_min.x != _anchor_max.x) _extent.x = -sum.x, _position.x = low.x - _pivot.x * sum.x;
  if (_anchor_min.y != _anchor_max.y) _extent.y = -sum.y, _position.y = low.y - _pivot.y * sum.y;
  _in_group = false;
  Update();
  MarkLayout();
}

Rect RectTransform::ScreenRect() const { return object().ToWorldMatrix().ApplyBox(LocalRect()); }

bool RectTransform::Contains(Vec2 screen_point) const { return LocalRect().Contains(object().ToLocal(screen_point)); }

// ---- Life ----

void RectTransform::OnCreated() {
  if (!_is_placed) Update();
}

void RectTransform::OnEnabled() {
  if (RectTransform* parent = ParentRect(); parent && parent->DependsOnContent()) parent->MarkLayout();
}

void RectTransform::OnDisabled() { OnEnabled(); }

void RectTransform::OnParentChanged(const SceneObject& moved, Keep keep) {
  if (&moved != &object()) return;
  _in_group = false;
  if (keep == Keep::WorldPlacement) {
    // The place in the world stays, so position and extent are worked back from the local position
    // and the old size under the new parent.
    _placed_at = object().LocalPosition().xy();
    _position = _placed_at - AnchorPlace();
    _extent = _size - (_anchor_max - _anchor_min) * Room();
  } else {
    if (keep == Keep::Nothing) _position = {};
    // Keeps TakeOverMoves in Update from taking the change of parent for a move.
    _placed_at = object().LocalPosition().xy();
    Update();
  }
}

void RectTransform::OnChildrenChanged() {
  if (DependsOnContent()) MarkLayout();
}

// ---- Layout ----

void RectTransform::MarkLayout() {
  // Each ancestor on the way whose size or layout follows from its content loses its cached sizes;
  // only the highest is queued.
  RectTransform* top = this;
  top->_preferred_width.reset();
  top->_preferred_height.reset();
  for (RectTransform* parent = ParentRect(); parent && parent->DependsOnContent(); parent = parent->ParentRect()) {
    top = parent;
    top->_preferred_width.reset();
    top->_preferred_height.reset();
  }
  if (top->DependsOnContent()) top->QueueArrange();
}

void RectTransform::QueueArrange() {
  if (!std::exchange(_waits_for_layout, true)) engine().Get<Ui>().WaitForLayout(*this);
}

void RectTransform::LayoutNow() {
  MarkLayout();
  engine().Get<Ui>().Layout();
}

float RectTransform::OwnSize(int axis) const {
  if (axis == 0) return _anchor_min.x == _anchor_max.x ? _extent.x : 0;
  return _anchor_min.y == _anchor_max.y ? _extent.y : 0;
}

float RectTransform::PreferredWidth() const {
  if (_preferred_width) return *_preferred_width;
  float width = 0;
  if (_element && _element->Width() >= 0) {
    width = _element->Width();
  } else {
    for (const Widget* widget : _widgets) width = std::max(width, widget->PreferredWidth());
    if (_group) width = std::max(width, _group->PreferredWidth());
  }
  _preferred_width = width;
  return width;
}

float RectTransform::PreferredHeight(float width) const {
  // Holds the height for the last width asked only, since another width may give another height,
  // as with wrapped text.
  if (_preferred_height && _preferred_height->x == width) return _preferred_height->y;
  float height = 0;
  if (_element && _element->Height() >= 0) {
    height = _element->Height();
  } else {
    for (const Widget* widget : _widgets) height = std::max(height, widget->PreferredHeight(width));
    if (_group) height = std::max(height, _group->PreferredHeight(width));
  }
  _preferred_height = {width, height};
  return height;
}

void RectTransform::Arrange() {
  // Width comes first, because the preferred height depends on it.
  if (_fitter) {
    const float width = _fitter->horizontal ? PreferredWidth() : _size.x;
    const Vec2 size{width, _fitter->vertical ? PreferredHeight(width) : _size.y};
    if (!_in_group) _extent = size - (_anchor_max - _anchor_min) * Room();
    Resize(size);
  }
  // Cleared only after Resize, whose QueueArrange then does nothing: the group is arranged right
  // below anyway.
  _waits_for_layout = false;
  if (_group) _group->Arrange();
}

}  // namespace engine
