#pragma once
#include "engine/core/Component.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// What its object asks of the layout group around it, in place of what its content would ask.
class LayoutElement final : public Component {
 public:
  // Below 0: no wish.
  float Width() const { return _width; }
  float Height() const { return _height; }
  void SetWidth(float width);
  void SetHeight(float height);
  // Its part of the room that is left over, or missing, along the group; 0: it keeps its size.
  float Flexible() const { return _flexible; }
  // Placed by its anchors, as if there were no group.
  bool IsIgnored() const { return _ignored; }

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  void Mark();
  float _width = -1, _height = -1, _flexible = 0;
  bool _ignored = false;
};

// Makes its object as large as the content asks for.
class ContentFitter final : public Component {
 public:
  bool horizontal = false, vertical = true;

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;
};

// Places the active children of its object. A child keeps the size that it was given; where that is 0 it gets
// what its content asks for, and across a row or column all the room there is.
class LayoutGroup : public Component {
 public:
  Sides padding;
  Vec2 spacing;
  TextAnchor align = TextAnchor::UpperLeft;  // where the children stand in room that none of them takes
  // After a change of the above.
  void Refresh() { rect().MarkLayout(); }

  virtual float PreferredWidth() const = 0;
  virtual float PreferredHeight(float width) const = 0;
  virtual void Arrange() = 0;

  void OnEnabled() override;
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 protected:
  RectTransform& rect() const { return RectTransform::Need(object()); }
  std::vector<RectTransform*> Members() const;
  // Whether it was given a size, or asks for one, that holds across the group.
  static bool HasOwnSize(const RectTransform& child, int axis);
  static float FlexibleOf(const RectTransform& child);
  static float WidthOf(const RectTransform& child);
  static float HeightOf(const RectTransform& child, float width);
  // Where a thing of the size `used` begins in `room`, from the left or from above.
  Vec2 Aligned(Vec2 room, Vec2 used) const;
  // Puts the child with its upper left corner at `corner`, counted from that of the padded room, downwards.
  void Put(RectTransform& child, Vec2 corner, Vec2 size) const;
};

// One below the other.
class VerticalLayout final : public LayoutGroup {
 public:
  float PreferredWidth() const override;
  float PreferredHeight(float width) const override;
  void Arrange() override;
};

// One beside the other.
class HorizontalLayout final : public LayoutGroup {
 public:
  float PreferredWidth() const override;
  float PreferredHeight(float width) const override;
  void Arrange() override;

 private:
  std::vector<float> Widths(const std::vector<RectTransform*>& members, float room) const;
};

// In rows of cells of one size.
class GridLayout final : public LayoutGroup {
 public:
  Vec2 cell{100, 100};
  int columns = 0;  // 0: as many as fit

  float PreferredWidth() const override;
  float PreferredHeight(float width) const override;
  void Arrange() override;
  void ListFields(FieldList& fields) override;

 private:
  int ColumnsIn(float width) const;
};

}  // namespace engine
