/*
 * Measures and places the children of a rectangle in columns, rows and grids. The components enter
 * themselves in the RectTransform of their object when enabled, and the groups read the wishes of
 * their children from there. Measuring goes from width to height, because a height can depend on
 * the width that a child gets. Arrange then settles the sizes and hands each child to Put, which
 * places it and lets it arrange its own content, so the layout runs from the outside inwards.
 */
#include "engine/ui/Layouts.h"

namespace engine {

REGISTER_COMPONENT(LayoutElement);
REGISTER_COMPONENT(ContentFitter);
REGISTER_COMPONENT(VerticalLayout);
REGISTER_COMPONENT(HorizontalLayout);
REGISTER_COMPONENT(GridLayout);

// ---- LayoutElement ----

void LayoutElement::Mark() { RectTransform::Need(object()).MarkLayout(); }

void LayoutElement::SetWidth(float width) {
  // exchange stores the new value and returns the old one, so setting the same width again does
  // not mark the layout.
  if (std::exchange(_width, width) != width) Mark();
}
void LayoutElement::SetHeight(float height) {
  if (std::exchange(_height, height) != height) Mark();
}

void LayoutElement::OnEnabled() {
  RectTransform::Need(object())._element = this;
  Mark();
}
void LayoutElement::OnDisabled() {
  // The rectangle holds a bare pointer, which must not stay behind when the component is no longer
  // in force.
  RectTransform::Need(object())._element = nullptr;
  Mark();
}

void LayoutElement::ListFields(FieldList& fields) {
  fields.Add("width", _width);
  fields.Add("height", _height);
  fields.Add("flexible", _flexible);
  fields.Add("ignored", _ignored);
}

// ---- ContentFitter ----

void ContentFitter::OnEnabled() {
  RectTransform& rect = RectTransform::Need(object());
  rect._fitter = this;
  rect.MarkLayout();
}
void ContentFitter::OnDisabled() { RectTransform::Need(object())._fitter = nullptr; }

void ContentFitter::ListFields(FieldList& fields) {
  fields.Add("horizontal", horizontal);
  fields.Add("vertical", vertical);
}

// ---- LayoutGroup ----

void LayoutGroup::OnEnabled() {
  rect()._group = this;
  rect().MarkLayout();
}
void LayoutGroup::OnDisabled() {
  // Another group on the same object may have entered itself since; its entry is left alone.
  if (rect()._group == this) rect()._group = nullptr;
}

void LayoutGroup::ListFields(FieldList& fields) {
  fields.Add("padding", padding);
  fields.Add("spacing", spacing);
  fields.Add("align", align);
}

// Gathered anew at each call, so a child that was switched off or set to ignored takes neither
// room nor a gap.
std::vector<RectTransform*> LayoutGroup::Members() const {
  std::vector<RectTransform*> members;
  rect().ForChildren([&](RectTransform& child) {
    if (child.object().IsActive() && !(child._element && child._element->IsIgnored())) members.push_back(&child);
  });
  return members;
}

// Axis 0 is the width, 1 the height. A wish of 0 counts as a size, since only values below 0 mean
// none, whereas a given size of 0 does not.
bool LayoutGroup::HasOwnSize(const RectTransform& child, int axis) {
  if (child._element && (axis == 0 ? child._element->Width() : child._element->Height()) >= 0) return true;
  if (child._fitter && (axis == 0 ? child._fitter->horizontal : child._fitter->vertical)) return true;
  return child.OwnSize(axis) > 0;
}

float LayoutGroup::FlexibleOf(const RectTransform& child) { return child._element ? child._element->Flexible() : 0; }

float LayoutGroup::WidthOf(const RectTransform& child) {
  const bool asks_content =
      (child._fitter && child._fitter->horizontal) || (child._element && child._element->Width() >= 0);
  const float own = child.OwnSize(0);
  // A given size holds only if it is above 0 and neither a fitter nor an element asks otherwise. A
  // child 120 wide keeps 120; with a horizontal fitter its PreferredWidth decides.
  return own > 0 && !asks_content ? own : child.PreferredWidth();
}

float LayoutGroup::HeightOf(const RectTransform& child, float width) {
  const bool asks_content =
      (child._fitter && child._fitter->vertical) || (child._element && child._element->Height() >= 0);
  const float own = child.OwnSize(1);
  return own > 0 && !asks_content ? own : child.PreferredHeight(width);
}

Vec2 LayoutGroup::Aligned(Vec2 room, Vec2 used) const {
  // Counts on TextAnchor being numbered row by row, three to a row. Value 5 gives the factors 1
  // and 0.5: 40 x 20 in a room of 100 x 50 begins at (60, 15). Where `used` is larger than the
  // room the result can be negative, and the content sticks out.
  const int place = static_cast<int>(align);
  return (room - used) * Vec2{static_cast<float>(place % 3) / 2, static_cast<float>(place / 3) / 2};
}

void LayoutGroup::Put(RectTransform& child, Vec2 corner, Vec2 size) const {
  // Turns the downward count into the upward one of the rectangle. With height 200, padding 10
  // above, corner 30 and size 40, the top is at 160 and the child begins at 120.
  const float top = rect().Height() - padding.top - corner.y;
  child.PutInto({padding.left + corner.x, top - size.y, size.x, size.y});
  // Only now, as the child's own content is arranged by the size just given.
  child.Arrange();
}

// ---- VerticalLayout ----

// Shares out what is left of `room`, or missing, among those who are flexible.
static void Share(std::vector<float>& sizes, const std::vector<float>& flexible, float room) {
  float left = room, parts = 0;
  for (size_t i = 0; i < sizes.size(); ++i) left -= sizes[i], parts += flexible[i];
  if (parts <= 0) return;
  // Sizes 50 and 50 with parts 1 and 3 in a room of 180 have 80 left over and become 70 and 110;
  // in a room of 60 they lack 40 and become 40 and 20. No size falls below 0, and what such a
  // child could not give up is not taken from the others.
  for (size_t i = 0; i < sizes.size(); ++i) sizes[i] = std::max(0.0f, sizes[i] + left * flexible[i] / parts);
}

// The test also keeps count - 1 from wrapping around at 0, as the count is unsigned.
static float Gaps(size_t count, float spacing) { return count > 1 ? static_cast<float>(count - 1) * spacing : 0; }
static float Sum(const std::vector<float>& sizes) { return std::accumulate(sizes.begin(), sizes.end(), 0.0f); }

float VerticalLayout::PreferredWidth() const {
  float width = 0;
  for (const RectTransform* child : Members()) width = std::max(width, WidthOf(*child));
  return width + padding.Sum().x;
}

float VerticalLayout::PreferredHeight(float width) const {
  const float room = width - padding.Sum().x;
  float height = padding.Sum().y;
  const auto members = Members();
  for (const RectTransform* child : members) {
    // Uses the same width as Arrange does, or the height asked for would not suit the one needed.
    height += HeightOf(*child, HasOwnSize(*child, 0) ? WidthOf(*child) : room);
  }
  return height + Gaps(members.size(), spacing.y);
}

void VerticalLayout::Arrange() {
  const auto members = Members();
  const Vec2 room = rect().Size() - padding.Sum();
  std::vector<float> widths, heights, flexible;
  for (const RectTransform* child : members) {
    widths.push_back(HasOwnSize(*child, 0) ? WidthOf(*child) : room.x);
    heights.push_back(HeightOf(*child, widths.back()));
    flexible.push_back(FlexibleOf(*child));
  }
  const float gaps = Gaps(members.size(), spacing.y);
  Share(heights, flexible, room.y - gaps);
  // Taken after Share: if flexible children have filled the room, nothing is left to align and the
  // column begins at the top.
  float top = Aligned(room, {0, Sum(heights) + gaps}).y;
  for (size_t i = 0; i < members.size(); ++i) {
    Put(*members[i], {Aligned(room, {widths[i], 0}).x, top}, {widths[i], heights[i]});
    top += heights[i] + spacing.y;
  }
}

// ---- HorizontalLayout ----

std::vector<float> HorizontalLayout::Widths(const std::vector<RectTransform*>& members, float room) const {
  std::vector<float> widths, flexible;
  for (const RectTransform* child : members) {
    widths.push_back(WidthOf(*child));
    flexible.push_back(FlexibleOf(*child));
  }
  // The gaps are taken off first, so that the widths and gaps together fill the room.
  // PreferredHeight and Arrange both come through here and so measure heights at the same widths.
  Share(widths, flexible, room - Gaps(members.size(), spacing.x));
  return widths;
}

float HorizontalLayout::PreferredWidth() const {
  const auto members = Members();
  float width = padding.Sum().x + Gaps(members.size(), spacing.x);
  for (const RectTransform* child : members) width += WidthOf(*child);
  return width;
}

float HorizontalLayout::PreferredHeight(float width) const {
  const auto members = Members();
  const std::vector<float> widths = Widths(members, width - padding.Sum().x);
  float height = 0;
  for (size_t i = 0; i < members.size(); ++i) height = std::max(height, HeightOf(*members[i], widths[i]));
  return height + padding.Sum().y;
}

void HorizontalLayout::Arrange() {
  const auto members = Members();
  const Vec2 room = rect().Size() - padding.Sum();
  const std::vector<float> widths = Widths(members, room.x);
  float left = Aligned(room, {Sum(widths) + Gaps(members.size(), spacing.x), 0}).x;
  for (size_t i = 0; i < members.size(); ++i) {
    // Across the row a child without a height of its own gets all of the room.
    const float height = HasOwnSize(*members[i], 1) ? HeightOf(*members[i], widths[i]) : room.y;
    Put(*members[i], {left, Aligned(room, {0, height}).y}, {widths[i], height});
    left += widths[i] + spacing.x;
  }
}

// ---- GridLayout ----

void GridLayout::ListFields(FieldList& fields) {
  // Without this call padding, spacing and align could not be set on a grid.
  LayoutGroup::ListFields(fields);
  fields.Add("cell", cell);
  fields.Add("columns", columns);
}

int GridLayout::ColumnsIn(float width) const {
  if (columns > 0) return columns;
  const float step = std::max(1.0f, cell.x + spacing.x);
  // n cells have n - 1 gaps, so one spacing is added to the width before dividing. Cells of 100
  // with gaps of 10 in 320 give 330.01 / 110, thus 3; the 0.01 makes up for rounding. The result
  // is at least 1, as the callers divide by it.
  return std::max(1, static_cast<int>((width - padding.Sum().x + spacing.x + 0.01f) / step));
}

float GridLayout::PreferredWidth() const {
  // With no fixed number of columns it asks for room for all members in one row.
  const size_t count = columns > 0 ? static_cast<size_t>(columns) : Members().size();
  return padding.Sum().x + static_cast<float>(count) * cell.x + Gaps(count, spacing.x);
}

float GridLayout::PreferredHeight(float width) const {
  const auto across = static_cast<size_t>(ColumnsIn(width));
  // Rounded up: 7 members at 3 across need (7 + 2) / 3 = 3 rows.
  const size_t rows = (Members().size() + across - 1) / across;
  return padding.Sum().y + static_cast<float>(rows) * cell.y + Gaps(rows, spacing.y);
}

void GridLayout::Arrange() {
  const auto members = Members();
  const auto across = static_cast<size_t>(ColumnsIn(rect().Width()));
  // With fewer members than columns only the filled ones count, so that 2 cells in a grid of 5 are
  // aligned as a block of 2.
  const size_t rows = (members.size() + across - 1) / across, full = std::min(across, members.size());
  const Vec2 used{static_cast<float>(full) * cell.x + Gaps(full, spacing.x),
                  static_cast<float>(rows) * cell.y + Gaps(rows, spacing.y)};
  const Vec2 corner = Aligned(rect().Size() - padding.Sum(), used);
  for (size_t i = 0; i < members.size(); ++i) {
    const Vec2 place{static_cast<float>(i % across), static_cast<float>(i / across)};
    // At 3 across, member 4 stands in column 1 of row 1. Each child gets the size of the cell,
    // whatever it asks for.
    Put(*members[i], corner + place * (cell + spacing), cell);
  }
}

}  // namespace engine
