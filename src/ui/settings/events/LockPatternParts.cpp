/*
 * Passes pointer events on a dot to its owner, and stretches a stroke between two points of the
 * screen. A dot remembers just its number and whether it has been entered; the trace is the
 * owner's. A stroke follows new points until EndDrawLine freezes it.
 */
#include "ui/settings/events/LockPatternParts.h"

REGISTER_COMPONENT(UILockPatternGridItem);
REGISTER_COMPONENT(UILineImage);

// ---- A dot ----

void UILockPatternGridItem::Initializing(int32_t number, const Handlers& handlers) {
  gridItemNumber = number;
  // A pressed dot counts as entered, so it is not reported a second time through `enter`. The
  // lambdas copy the handlers, so the caller's may go after this call.
  _btnDrag->onPointerDown = [this, down = handlers.down](auto&, auto&) {
    down(*this, pGridItemNumber());
    dragItem = true;
  };
  _btnDrag->onPointerEnter = [this, enter = handlers.enter](auto&, auto&) {
    if (!std::exchange(dragItem, true)) enter(*this, pGridItemNumber());
  };
  _btnDrag->onPointerExit = [this, exit = handlers.exit](auto&, auto&) { exit(*this, pGridItemNumber()); };
  _btnDrag->onPointerUp = [this, up = handlers.up](auto&, auto&) { up(*this, pGridItemNumber()); };
  _btnDrag->onDrag = [drag = handlers.drag](auto&, const engine::PointerEvent& event) { drag(event.position); };
  EndDragPattern();
}

void UILockPatternGridItem::EndDragPattern() {
  ResetItem();
  ShowPatternOff();
}

void UILockPatternGridItem::Light(bool on) {
  patternOn->SetActive(on);
  patternOff->SetActive(!on);
}

// ---- A stroke ----

void UILineImage::ResetLine() { imageRectTransform().SetSize({1, lineWidth}); }

void UILineImage::DrawLine() {
  constexpr float kDegreesOfRadian = 57.29578f;
  const SceneObject& grid = *object().Parent();
  // Measured in the parent's space, because the size and local rotation are relative to it. A way
  // of (30, 40) gives a length of 50 and about 53 degrees.
  const Vec2 way = grid.ToLocal(endPoint) - grid.ToLocal(startPoint);
  imageRectTransform().SetSize({way.Length(), lineWidth});
  ChangeLinePosition(startPoint);
  object().SetLocalRotation(std::atan2(way.y, way.x) * kDegreesOfRadian);
}

void UILineImage::DrawLine(Vec2 start, Vec2 end) {
  if (!drawLine) return;
  SetStartPoint(start);
  SetEndPoint(end);
  DrawLine();
}

void UILineImage::ChangeLinePosition(Vec2 start) {
  if (drawLine) object().SetPosition({start.x, start.y, object().Position().z});
}
