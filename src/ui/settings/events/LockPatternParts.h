#pragma once
#include "ui/framework/Widgets.h"
#include "ui/framework/parts/UIEvent.h"

// A dot of the lock pattern. It tells its owner what a finger does on it.
class UILockPatternGridItem final : public Component {
 public:
  using Handler = std::function<void(UILockPatternGridItem& dot, int32_t number)>;
  struct Handlers {
    Handler down, up, enter, exit;
    std::function<void(Vec2 on_screen)> drag;
  };

  // Once entered, it tells of no further entering until it is reset.
  void Initializing(int32_t number, const Handlers& handlers);
  int32_t pGridItemNumber() const { return gridItemNumber; }
  Vec2 Center() const { return object().Position().xy(); }

  void ResetItem() { dragItem = false; }
  // Also puts it out.
  void EndDragPattern();
  void ShowPatternOn() { Light(true); }
  void ShowPatternOff() { Light(false); }

  FIELDS(Component, _btnDrag, patternOn, patternOff)

 private:
  void Light(bool on);

  Ref<UIEvent> _btnDrag;
  Ref<SceneObject> patternOn, patternOff;
  int32_t gridItemNumber = -1;
  bool dragItem = false;  // a finger has entered it
};

// A straight stroke between two points of the screen.
class UILineImage final : public Component {
 public:
  // Shrinks it to a point.
  void ResetLine();
  void DrawLine();
  // These three do nothing between EndDrawLine and StartDrawLine.
  void DrawLine(Vec2 end) { DrawLine(startPoint, end); }
  void DrawLine(Vec2 start, Vec2 end);
  void ChangeLinePosition(Vec2 start);

  void StartDrawLine() { drawLine = true; }
  void EndDrawLine() { drawLine = false; }
  void SetStartPoint(Vec2 point) { startPoint = point; }
  void SetEndPoint(Vec2 point) { endPoint = point; }
  void SetLineWidth(float width) { lineWidth = width; }

  FIELDS(Component, lineWidth)

 private:
  RectTransform& imageRectTransform() const { return *RectTransform::Of(object()); }

  float lineWidth = 12;
  Vec2 startPoint, endPoint;
  bool drawLine = true;
};
