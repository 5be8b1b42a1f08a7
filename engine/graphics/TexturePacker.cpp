/*
 * Lines pictures up from left to right on shelves, which are stacked downwards on square pages.
 * Add takes a fitting shelf, else opens one on the last page, else begins a page.
 */
#include "engine/graphics/TexturePacker.h"

namespace engine {

static constexpr int kGap = 2;  // so that none bleeds into its neighbour when it is scaled

std::optional<size_t> TexturePacker::FindShelf(int width, int height) const {
  std::optional<size_t> best;
  for (size_t i = 0; i < _shelves.size(); ++i) {
    const Shelf& shelf = _shelves[i];
    // A shelf may be a quarter and 4 pixels taller than needed: height 20 goes onto shelves of 20
    // to 29, so low pictures don't waste high shelves.
    const bool fits = shelf.used + width <= _side && height <= shelf.height && shelf.height <= height * 5 / 4 + 4;
    if (fits && (!best || shelf.height < _shelves[*best].height)) best = i;
  }
  return best;
}

bool TexturePacker::NeedsPage(int width, int height) const {
  if (FindShelf(width + kGap, height + kGap)) return false;
  return _pages.empty() || _next_y + ShelfHeight(height + kGap) > _side;
}

const Texture& TexturePacker::NextPage() {
  if (!_next_page) _next_page = std::make_shared<Texture>(Picture{_side, _side, {}});
  return *_next_page;
}

TexturePacker::Place TexturePacker::Add(Picture&& picture) {
  const int width = picture.width + kGap, height = picture.height + kGap;
  // Counts the gap on both sides: a page of 256 takes pictures up to 252 wide.
  if (picture.Empty() || width + kGap > _side || ShelfHeight(height) + kGap > _side) return {};
  std::optional<size_t> found = FindShelf(width, height);
  if (!found) {
    if (NeedsPage(picture.width, picture.height)) {
      NextPage();
      _pages.push_back(std::move(_next_page));
      _next_y = kGap;
    }
    _shelves.push_back({_pages.size() - 1, _next_y, ShelfHeight(height), kGap});
    _next_y += ShelfHeight(height);
    found = _shelves.size() - 1;
  }
  Shelf& shelf = _shelves[*found];
  const Place place{_pages[shelf.page], shelf.used, shelf.y};
  place.page->Write(place.x, place.y, std::move(picture));
  shelf.used += width;
  return place;
}

void TexturePacker::Clear() {
  _pages.clear();
  // `_next_y` may keep its old value: without pages, the next Add begins one and sets it.
  _shelves.clear();
}

}  // namespace engine
