#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

class CanvasGroup;
class ContentFitter;
class LayoutElement;
class LayoutGroup;
class ScrollView;
class Widget;

// The rectangle of an object in the UI. It hangs on two anchors, points of the parent given as parts of its
// size: where they are the same point the rectangle has a size of its own, where they are apart it stretches
// with them.
//
// The object's place is the pivot's. UI space is the screen in pixels, from its lower left corner; lengths
// are in the units of the canvas. Whatever is changed here shows at once, except in a layout group: see
// LayoutNow.
class RectTransform final : public Component {
 public:
  // None for what does not stand in the UI.
  static RectTransform* Of(const SceneObject& object);
  // Adds it where it is missing.
  static RectTransform& Need(SceneObject& object);

  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  // Whatever the anchors. In a layout group 0 stands for "as large as the content asks for".
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }

  // From the anchors to the pivot.
  Vec2 AnchoredPosition() const;
  void SetAnchoredPosition(Vec2 position);

  Vec2 AnchorMin() const { return _anchor_min; }
  Vec2 AnchorMax() const { return _anchor_max; }
  Vec2 Pivot() const { return _pivot; }
  // These keep position and size as numbers, so the rectangle may move.
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 point) { SetAnchors(point, point); }
  void SetPivot(Vec2 pivot);
  // Fills the parent up to a margin.
  void Stretch(const Sides& margin = {});
  // The size beyond the distance of the anchors: where they are the same point, the size itself.
  void SetExtent(Vec2 extent);
  // The distances of the edges from the anchors, in the directions in which the anchors are apart.
  void SetMargin(const Sides& margin);

  // In the object's own units, around the pivot.
  Rect LocalRect() const { return {-_pivot.x * Size().x, -_pivot.y * Size().y, Size().x, Size().y}; }
  // The box around it on the screen, in pixels.
  Rect ScreenRect() const;
  bool Contains(Vec2 screen_point) const;

  // Its content, or its place among its siblings, asks for a new layout: it comes at the end of the frame.
  void MarkLayout();
  // Brings this and all that waits for a layout up to date within the call.
  void LayoutNow();
  // How large the content asks to be; the height is that for a given width.
  float PreferredWidth() const;
  float PreferredHeight(float width) const;

  // For events: "Popup.SetActive(false)".
  void SetActive(bool active) { object().SetActive(active); }

  RectTransform* ParentRect() const;
  // Calls `visit` for the rectangle of each child.
  template <class F>
  void ForChildren(F&& visit) const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged(const SceneObject& moved, Keep keep) override;
  void OnChildrenChanged() override;
  void ListFields(FieldList& fields) override;

 private:
  friend class CanvasGroup;
  friend class ContentFitter;
  friend class LayoutElement;
  friend class LayoutGroup;
  friend class ScrollView;
  friend class Ui;
  friend class Widget;

  Vec2 Room() const;           // the parent's size
  Vec2 AnchorPlace() const;    // of the pivot, from the parent's pivot, at position (0, 0)
  void TakeOverMoves() const;  // what was moved as a scene object since
  void Update();
  void Resize(Vec2 size);
  void PutInto(const Rect& box);  // of the parent, from its lower left corner; by its layout group
  bool DependsOnContent() const { return _group || _fitter; }
  float OwnSize(int axis) const;  // as authored; 0 if it stretches
  void QueueArrange();
  void Arrange();

  Vec2 _anchor_min{0.5f, 0.5f}, _anchor_max{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  mutable Vec2 _position;
  Vec2 _extent;  // the size beyond the distance of the anchors

  Vec2 _size;
  mutable Vec2 _placed_at;  // the object's place as it was last put here
  bool _is_placed = false;
  bool _in_group = false;  // its size and place come from the parent's layout group
  bool _waits_for_layout = false;
  mutable std::optional<float> _preferred_width;
  mutable std::optional<Vec2> _preferred_height;  // for the width x

  // Those of this object that are enabled.
  std::vector<Widget*> _widgets;
  LayoutGroup* _group = nullptr;
  LayoutElement* _element = nullptr;
  ContentFitter* _fitter = nullptr;
  CanvasGroup* _canvas_group = nullptr;
  bool _clips = false;
};

template <class F>
void RectTransform::ForChildren(F&& visit) const {
  for (size_t i = 0; i < object().ChildCount(); ++i)
    if (RectTransform* child = Of(*object().Child(i))) visit(*child);
}

}  // namespace engine
