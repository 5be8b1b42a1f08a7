/*
 * Keeps one page in the middle of the view and moves to another after a swipe or a call. `_page`
 * is the target: GoTo sets it, FindRest gives its offset as the place of rest, and OnEndDrag picks
 * it from the nearest page and the speed. Page numbers count active children only, so hiding one
 * renumbers those after it.
 */
#include "engine/ui/PageView.h"

namespace engine {

REGISTER_COMPONENT(PageView);
OPERATION(PageView, GoTo);
OPERATION(PageView, Next);
OPERATION(PageView, Previous);

void PageView::ListFields(FieldList& fields) {
  ScrollView::ListFields(fields);
  fields.Add("page", _page);
  fields.Add("changed", changed);
}

std::vector<RectTransform*> PageView::Pages() const {
  std::vector<RectTransform*> pages;
  if (!content) return pages;
  content->ForChildren([&](RectTransform& child) {
    if (child.object().IsActive()) pages.push_back(&child);
  });
  return pages;
}

// Works from the page's lower left corner in the content: in a view 400 wide, a page as wide whose
// corner is at 800 needs -800.
Vec2 PageView::OffsetOf(const RectTransform& page) const {
  const Vec2 corner =
      page.object().LocalPosition().xy() - page.Pivot() * page.Size() + content->Pivot() * content->Size();
  const Vec2 middle = rect().Size() / 2 - corner - page.Size() / 2;
  const Vec2 now = Offset();
  return {horizontal ? middle.x : now.x, vertical ? middle.y : now.y};
}

void PageView::GoTo(int32_t page, bool at_once) {
  const int32_t before = _page;
  if (at_once)
    GoToSilently(page);
  else
    _page = Existing(page);
  if (_page != before) changed.Tell(object(), _page);
}

void PageView::GoToSilently(int32_t page) {
  _page = Existing(page);
  if (PageCount() == 0) return;
  // OffsetOf reads places and sizes, which must be up to date first.
  content->LayoutNow();
  Stop();
  PutContent(OffsetOf(*Pages()[static_cast<size_t>(_page)]));
}

void PageView::OnEndDrag(const PointerEvent& event) {
  if (!IsDragged()) return;
  ScrollView::OnEndDrag(event);
  const auto pages = Pages();
  if (pages.empty()) return;
  const Vec2 now = Offset();
  size_t nearest = 0;
  for (size_t i = 1; i < pages.size(); ++i) {
    if ((OffsetOf(*pages[i]) - now).Length() < (OffsetOf(*pages[nearest]) - now).Length()) nearest = i;
  }
  // A quick swipe is enough, however short.
  auto page = static_cast<int32_t>(nearest);
  const float speed = horizontal ? -velocity.x : velocity.y;
  // Only if the drag has not already reached another page, so that a swipe does not turn one too
  // many; GoTo clamps at both ends.
  if (page == _page && std::abs(speed) > 300) page += speed > 0 ? 1 : -1;
  GoTo(page);
}

std::optional<ScrollView::Rest> PageView::FindRest(Vec2 offset) const {
  const auto pages = Pages();
  if (pages.empty()) return std::nullopt;
  const Vec2 place = OffsetOf(*pages[std::min(static_cast<size_t>(_page), pages.size() - 1)]);
  if (place == offset) return std::nullopt;
  return Rest{place, 0.12f};
}

}  // namespace engine
