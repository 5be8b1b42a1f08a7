/*
 * Lays out a scrolling list of which only the rows in view exist as active objects. Prepare hides
 * the templates and fixes the content to the list's beginning; Init and SetCount then start a
 * Fill. Fill repeats FillNext until the view is covered: rows out of view go to `_spare`, the
 * provider fills one for a missing index, and its length is measured. Unmeasured lengths are
 * guessed, so places may shift as rows appear. `_starts` is derived from `_lengths` and must be
 * cleared when those change.
 */
#include "engine/ui/ListView.h"

#include "engine/core/Log.h"

namespace engine {

REGISTER_COMPONENT(ListView);

bool FromText(std::string_view text, ListView::Direction& direction) {
  static constexpr std::array<std::string_view, 4> names{"down", "up", "right", "left"};
  // The names stand in the order of the enum, since the index found becomes the value: "right" is
  // 2, Direction::Right. An unknown text leaves `direction` as it was.
  const auto found = std::find(names.begin(), names.end(), text);
  if (found == names.end()) return false;
  direction = static_cast<ListView::Direction>(found - names.begin());
  return true;
}

void ListView::ListFields(FieldList& fields) {
  ScrollView::ListFields(fields);
  fields.Add("direction", direction);
  fields.Add("spacing", spacing);
  fields.Add("snaps", snaps);
  fields.Add("snap_time", snap_time);
  fields.Add("snap_speed", snap_speed);
}

void ListView::Prepare() {
  // Without content the flag stays unset, so that a later Init can still prepare. Once it is set,
  // no more children are taken for templates: the rows are made under the same content.
  if (!content || std::exchange(_is_prepared, true)) return;
  horizontal = !IsUpright();
  vertical = IsUpright();
  for (const auto& child : content->object().Children()) {
    _templates.push_back(child.get());
    child->SetActive(false);
    // One without a size across the list is as wide as that.
    RectTransform& row = RectTransform::Need(*child);
    const Vec2 min = row.AnchorMin(), max = row.AnchorMax();
    if (vertical && row.Width() == 0) row.SetAnchors({0, min.y}, {1, max.y});
    if (horizontal && row.Height() == 0) row.SetAnchors({min.x, 0}, {max.x, 1});
  }
  // The content grows away from the first row. Across, it keeps the margin that it was given.
  const float begin = BeginsHigh() ? 1 : 0;
  const Vec2 stretch = content->AnchorMax() - content->AnchorMin(), place = content->AnchoredPosition();
  const bool has_margin = (IsUpright() ? stretch.x : stretch.y) > 0;
  const Vec2 corner = IsUpright() ? Vec2{0, begin} : Vec2{begin, 0};
  content->SetPivot(IsUpright() ? Vec2{0.5f, begin} : Vec2{begin, 0.5f});
  content->SetAnchors(corner, IsUpright() ? Vec2{1, begin} : Vec2{begin, 1});
  if (!has_margin) content->SetMargin({});
  content->SetAnchoredPosition(!has_margin ? Vec2{} : IsUpright() ? Vec2{place.x, 0} : Vec2{0, place.y});
}

// ---- Places ----

float ListView::Scrolled() const {
  const float position = Along(content->AnchoredPosition());
  return BeginsHigh() ? position : -position;
}

void ListView::ScrollTo(float place) {
  const float position = BeginsHigh() ? place : -place;
  const Vec2 now = content->AnchoredPosition();
  content->SetAnchoredPosition(IsUpright() ? Vec2{now.x, position} : Vec2{position, now.y});
}

// Lengths 100, unknown and 50 with a usual length of 100 and a spacing of 10 give 0, 110, 220,
// 280. The last entry includes a trailing spacing, which LastPlace takes off again. It is there
// even for an empty list, so back() is valid.
const std::vector<float>& ListView::Starts() const {
  if (_starts.empty()) {
    float at = 0;
    for (const float length : _lengths) {
      _starts.push_back(at);
      at += (length < 0 ? _usual_length : length) + spacing;
    }
    _starts.push_back(at);
  }
  return _starts;
}

// The end entry is left out of the search, so a place behind the end gives the last row. With
// starts 0, 110, 220, 280, place 115 gives row 1 and 999 gives row 2. A place before the beginning
// gives 0, as does an empty list.
int32_t ListView::RowAt(float place) const {
  const auto& starts = Starts();
  const auto after = std::upper_bound(starts.begin(), starts.end() - 1, place);
  return std::max(0, static_cast<int32_t>(after - starts.begin()) - 1);
}

int32_t ListView::FirstShown() const { return content ? RowAt(Scrolled()) : 0; }

// ---- Rows ----

void ListView::Init(int32_t count, Provider provider) {
  Prepare();
  _provider = std::move(provider);
  SetCount(count);
}

void ListView::SetCount(int32_t count, bool to_start) {
  if (!content) return;
  // Refresh passes the present count, which keeps an open list open; another number closes it.
  _is_open = count == kOpen || (_is_open && count == _count);
  _may_grow = _is_open;
  if (count != kOpen) _count = count;
  _lengths.resize(static_cast<size_t>(_count), -1);
  _starts.clear();
  // Backwards, because NewRow takes spare rows from the end: if the same rows are shown again,
  // they can get their old objects back.
  for (size_t i = _rows.size(); i-- > 0;) Recycle(_rows[i]);
  _rows.clear();
  if (to_start) ScrollTo(0), Stop();
  Fill();
  // What is now behind the end comes back at once.
  if (!IsDragged() && Scrolled() > LastPlace()) ScrollTo(LastPlace()), Fill();
}

void ListView::MoveTo(int32_t index, float offset) {
  if (!content || _lengths.empty()) return;
  Stop();
  const auto row = static_cast<size_t>(std::clamp(index, 0, _count - 1));
  // Ten rows of 100 with spacing 10 in a view of 300 end at place 790: index 9 asks for 990 and is
  // brought back to 790 below.
  ScrollTo(Starts()[row] - offset);
  Fill();
  // The rows on the way to the end may turn out longer or shorter than thought.
  for (int turn = 0; turn < 5 && (Scrolled() > LastPlace() || Scrolled() < 0); ++turn) {
    ScrollTo(std::clamp(Scrolled(), 0.0f, LastPlace()));
    Fill();
  }
}

SceneObject* ListView::NewRow(std::string_view name) {
  const auto original = std::find_if(_templates.begin(), _templates.end(), [&](const Ref<SceneObject>& row) {
    return row && (name.empty() || row->name == name);
  });
  if (original == _templates.end()) {
    LogError("list", "\"" + object().name + "\" has no row \"" + std::string(name) + "\"");
    return nullptr;
  }
  auto& spare = _spare[(*original)->name];
  while (!spare.empty()) {
    const Ref<SceneObject> row = spare.back();
    spare.pop_back();
    if (!row) continue;
    row->SetActive(true);
    return row.get();
  }
  SceneObject& made = Instantiate(**original, &content->object());
  made.SetActive(true);
  return &made;
}

SceneObject* ListView::ShownRow(int32_t index) const {
  const auto row = std::find_if(_rows.begin(), _rows.end(), [index](const Row& r) { return r.index == index; });
  return row == _rows.end() ? nullptr : row->object.get();
}

// Leaves the object active, so that one taken again in the same Fill is not switched off and on.
// Fill hides what remains.
void ListView::Recycle(const Row& row) {
  if (row.object) _spare[row.object->name].push_back(row.object);
}

void ListView::Show(int32_t index) {
  SceneObject* object = nullptr;
  try {
    object = _provider(*this, index);
  } catch (...) {
    LogException("list");
  }
  // No row marks the end of an open list, and an exception counts as none too. A list of fixed
  // length keeps an entry without an object, of length 0.
  if (!object && _is_open) {
    _count = index;
    _may_grow = false;
    _lengths.resize(static_cast<size_t>(_count));
    _starts.clear();
    return;
  }
  if (index >= _count) return Recycle({index, object});  // the provider has made the list shorter
  const auto after = std::find_if(_rows.begin(), _rows.end(), [index](const Row& row) { return row.index > index; });
  const Row row = *_rows.insert(after, {index, object});
  // The provider may have changed what the row holds, so NoteLength needs a layout first.
  if (object) RectTransform::Need(*object).LayoutNow();
  NoteLength(row);
}

// A row in front of the view that proves longer than thought would push the visible ones away. If
// 100 was assumed and 140 is measured, the view moves on by 40 with them. The row's start is
// looked up before its length changes.
void ListView::NoteLength(const Row& row) {
  const float length = row.object ? Along(RectTransform::Need(*row.object).Size()) : 0;
  float& known = _lengths[static_cast<size_t>(row.index)];
  if (known == length) return;
  const float change = length - (known < 0 ? _usual_length : known);
  const bool is_before_view = Starts()[static_cast<size_t>(row.index)] < Scrolled() - 0.5f;
  if (known < 0 && length > 0) _usual_length = length;
  known = length;
  _starts.clear();
  if (is_before_view) ScrollTo(Scrolled() + change);  // what is in view stays where it is
}

// Makes one row at most, because Show may change the count, the lengths and the scroll position;
// the next call works out the range anew. False means that nothing is missing.
bool ListView::FillNext() {
  const float from = Scrolled(), to = from + ViewLength();
  if (_may_grow && Starts().back() <= to) {
    _lengths.push_back(-1);
    _starts.clear();
    Show(_count++);
    return true;
  }
  if (_count == 0) return false;
  const int32_t first = RowAt(from), last = RowAt(to);
  std::erase_if(_rows, [&](const Row& row) {
    const bool is_out = row.index < first || row.index > last;
    if (is_out) Recycle(row);
    return is_out;
  });
  for (int32_t index = first; index <= last; ++index) {
    const bool is_there =
        std::any_of(_rows.begin(), _rows.end(), [index](const Row& row) { return row.index == index; });
    if (is_there) continue;
    Show(index);
    return true;
  }
  return false;
}

void ListView::Fill() {
  // A provider may change the count: then the running call goes on with the new one.
  if (!_provider || !content || std::exchange(_is_filling, true)) return;
  // The limit ends the loop for an open list whose rows have no length and would never cover the
  // view.
  for (int made = 0; made < 1000 && FillNext(); ++made) {
  }
  _is_filling = false;
  PlaceRows();
  for (auto& [name, rows] : _spare)
    for (const Ref<SceneObject>& row : rows)
      if (row && row->IsActive()) row->SetActive(false);
}

void ListView::PlaceRows() {
  const float length = std::max(ViewLength(), Starts().back() - spacing);
  const Vec2 size = content->Size();
  if (Along(size) != length) content->SetSize(IsUpright() ? Vec2{size.x, length} : Vec2{length, size.y});
  const float begin = BeginsHigh() ? 1 : 0;
  for (const Row& row : _rows) {
    if (!row.object) continue;
    RectTransform& rect = RectTransform::Need(*row.object);
    // Places count down from a high beginning: a start of 220 becomes -220 in a Down list and
    // stays 220 in an Up list.
    const float start = Starts()[static_cast<size_t>(row.index)], at = BeginsHigh() ? -start : start;
    const Vec2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot(), place = rect.AnchoredPosition();
    if (IsUpright()) {
      if (min.y != begin || max.y != begin) rect.SetAnchors({min.x, begin}, {max.x, begin});
      if (pivot.y != begin) rect.SetPivot({pivot.x, begin});
      if (place.y != at) rect.SetAnchoredPosition({place.x, at});
    } else {
      if (min.x != begin || max.x != begin) rect.SetAnchors({begin, min.y}, {begin, max.y});
      if (pivot.x != begin) rect.SetPivot({begin, pivot.y});
      if (place.x != at) rect.SetAnchoredPosition({at, place.y});
    }
  }
}

void ListView::OnLateFrame() {
  ScrollView::OnLateFrame();
  if (!content) return;
  for (const Row& row : _rows) NoteLength(row);
  Fill();
}

// ---- Snapping ----

std::optional<ScrollView::Rest> ListView::FindRest(Vec2 offset) const {
  const auto outside = ScrollView::FindRest(offset);
  if (outside || !snaps || _count == 0 || std::abs(Along(velocity)) > snap_speed) return outside;
  const float now = Scrolled();
  const auto& starts = Starts();
  const int32_t row = RowAt(now);
  // At 150 between starts 110 and 220 the nearer one is 110. The end entry makes `row + 1` valid
  // for the last row, and LastPlace keeps the snap from going past the end.
  const float before = starts[static_cast<size_t>(row)], after = starts[static_cast<size_t>(row) + 1];
  const float place = std::min(now - before <= after - now ? before : after, LastPlace());
  if (std::abs(place - now) < 0.01f) return std::nullopt;
  const float step = BeginsHigh() ? place - now : now - place;
  return Rest{offset + (IsUpright() ? Vec2{0, step} : Vec2{step, 0}), snap_time};
}

}  // namespace engine
