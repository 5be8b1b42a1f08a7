#pragma once
#include "engine/ui/ScrollView.h"

namespace engine {

// Shows one page at a time; a swipe turns to the next. The pages are the active children of its content, in
// order.
class PageView final : public ScrollView {
 public:
  PageView() { horizontal = true, vertical = false; }

  Event<int32_t> changed;  // another page, by the player or by GoTo
  int32_t Page() const { return _page; }
  int32_t PageCount() const { return static_cast<int32_t>(Pages().size()); }
  // Turns there, or is there at once.
  void GoTo(int32_t page, bool at_once = false);
  void GoToSilently(int32_t page);  // at once
  void Next() { GoTo(_page + 1); }
  void Previous() { GoTo(_page - 1); }

  void OnEndDrag(const PointerEvent& event) override;
  void ListFields(FieldList& fields) override;

 protected:
  std::optional<Rest> FindRest(Vec2 offset) const override;

 private:
  std::vector<RectTransform*> Pages() const;
  int32_t Existing(int32_t page) const { return std::clamp(page, 0, std::max(0, PageCount() - 1)); }
  // The offset at which the page stands in the middle of the view.
  Vec2 OffsetOf(const RectTransform& page) const;
  int32_t _page = 0;
};

}  // namespace engine
