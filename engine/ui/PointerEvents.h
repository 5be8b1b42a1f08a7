#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Ref.h"

namespace engine {

class SceneObject;

// What a finger does. The left mouse button is finger 0.
struct PointerEvent {
  int32_t id = 0;
  Vec2 position;         // on the screen, in pixels
  Vec2 pressed_at;       // where the finger came down
  Vec2 moved;            // since the last frame
  Ref<SceneObject> hit;  // the front-most object under it that takes the pointer; none: no UI there
};

// Components that listen to fingers on their object and all below it also derive from one or more of these.
// Of several one above the other, the nearest to the finger is told. Where no UI is under the finger, presses and
// drags go to the world in the same way: to the front-most object with a BoxCollider.

// A press belongs to the widget on which it began: that one is told of the release, wherever the finger is
// then, and of a click if it is still there and nothing was dragged.
class PressListener {
 public:
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}
  virtual void OnPointerClick(const PointerEvent&) {}

 protected:
  ~PressListener() = default;
};

// Begins when the finger has moved a little way. The click is off then, unless the same object listens to
// both.
class DragListener {
 public:
  // A finger came down that may drag it.
  virtual void OnDragReady(const PointerEvent&) {}
  // Whether it follows a drag that begins in this direction; else the next one above is asked.
  virtual bool WantsDrag(Vec2 /*direction*/) const { return true; }
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnEndDrag(const PointerEvent&) {}

 protected:
  ~DragListener() = default;
};

// Fingers that come over the object or leave it; also told to those above a nearer one.
class HoverListener {
 public:
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}

 protected:
  ~HoverListener() = default;
};

}  // namespace engine
