#pragma once
#include "ui/framework/Widgets.h"

// Hands what fingers do on an object to callbacks that its owner sets, together with `Sender`. Drags pass by to
// a scroll view around it unless somebody wants them.
template <class Sender>
class PointerRelay : public Component,
                     public engine::PressListener,
                     public engine::DragListener,
                     public engine::HoverListener {
 public:
  using Event = engine::PointerEvent;
  using Callback = std::function<void(Sender&, const Event&)>;
  Callback onPointerClick, onPointerEnter, onPointerDown, onPointerUp, onPointerExit;
  Callback onBeginDrag, onDrag, onEndDrag;

  void OnPointerClick(const Event& event) override { Tell(onPointerClick, event); }
  void OnPointerEnter(const Event& event) override { Tell(onPointerEnter, event); }
  void OnPointerDown(const Event& event) override { Tell(onPointerDown, event); }
  void OnPointerUp(const Event& event) override { Tell(onPointerUp, event); }
  void OnPointerExit(const Event& event) override { Tell(onPointerExit, event); }
  bool WantsDrag(Vec2) const override { return onBeginDrag || onDrag || onEndDrag; }
  void OnBeginDrag(const Event& event) override { Tell(onBeginDrag, event); }
  void OnDrag(const Event& event) override { Tell(onDrag, event); }
  void OnEndDrag(const Event& event) override { Tell(onEndDrag, event); }

 protected:
  virtual Sender* sender() = 0;

 private:
  void Tell(Callback callback, const Event& event) {
    if (Sender* from = sender(); from && callback) callback(*from, event);
  }
};

class UIEvent final : public PointerRelay<SceneObject> {
  SceneObject* sender() override { return &object(); }
};

// The same for the button on its object.
class UIButtonEvent final : public PointerRelay<Button> {
  Button* sender() override { return GetComponent<Button>(); }
};
