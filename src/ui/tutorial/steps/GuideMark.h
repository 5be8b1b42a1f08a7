#pragma once
#include "ui/framework/Widgets.h"

// Keeps its object on a widget of another screen, and is not seen while that widget is not. Layouts have it as <Hand>,
// <Spot> and <Keyhole>.
class GuideMark final : public Component {
 public:
  // Finds a widget that shows now, by its name after those of some of its parents: "Panel_QuestLog/Close". Of several
  // such paths, parted by '|', the first that leads somewhere counts.
  static RectTransform* FindOnScreen(std::string_view paths);

  // Puts it on its widget at once if that is one of the HUD, shown or not. The log says when the HUD has none such.
  void PlaceInHud();

  void OnEnabled() override;
  void OnLateFrame() override;
  FIELDS(Component, at, fits, _shown, _finger)

 private:
  std::string at;     // empty: it stays where it is put
  bool fits = false;  // it takes the widget's size too
  Ref<SceneObject> _shown, _finger;
};

// Shows where along the screen a thing of the world is, and with an arrow at the edge when it is beyond. Layouts have it as
// <MapPointer>.
class GuidePointer final : public Component {
 public:
  enum class Side { None, Left, Right };
  static constexpr float kMargin = 50;

  // Stays `margin` units within its panel, and tells on which side the thing is out of sight.
  Side Follow(Vec2 place, float margin);
  void ShowArrow(Side side);

  FIELDS(Component, _cursors, _left, _right, _down)

 private:
  Ref<RectTransform> _cursors, _down;
  Ref<SceneObject> _left, _right;
};
