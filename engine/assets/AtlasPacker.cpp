/*
 * Packs pictures in rows, the tallest first, and writes an index of where each one went. Pictures
 * are added first, then Pack chooses all places before it makes the pages and copies the pixels,
 * and Index describes the result.
 */
#include "engine/assets/AtlasPacker.h"

#include "engine/value/Json.h"

namespace engine {

static constexpr int kGap = 2;

// The gap is needed on both sides: a page of 2048 takes pictures up to 2044. Pack relies on this,
// as whatever is let in fits on an empty page.
bool AtlasPacker::Add(std::string name, Picture picture) {
  if (picture.Empty() || std::max(picture.width, picture.height) + 2 * kGap > _side) return false;
  _items.push_back({std::move(name), std::move(picture)});
  return true;
}

void AtlasPacker::Pack() {
  std::stable_sort(_items.begin(), _items.end(),
                   [](const Item& a, const Item& b) { return a.picture.height > b.picture.height; });
  // Rows from top to bottom: sorted by height, each row wastes little.
  int page = 0, x = kGap, y = kGap, row = 0, lowest = 0;
  std::vector<int> heights;
  for (Item& item : _items) {
    if (x + item.picture.width + kGap > _side) {
      x = kGap;
      // A row at y 2 whose tallest picture is 100 high puts the next one at 104.
      y += row + kGap;
      row = 0;
    }
    if (y + item.picture.height + kGap > _side) {
      // Pages keep their full width but end below their lowest picture, gap included.
      heights.push_back(lowest);
      ++page;
      x = y = kGap;
      row = lowest = 0;
    }
    item.page = page;
    item.x = x;
    item.y = y;
    x += item.picture.width + kGap;
    row = std::max(row, item.picture.height);
    lowest = std::max(lowest, y + item.picture.height + kGap);
  }
  heights.push_back(lowest);

  _pages.clear();
  for (const int height : heights) {
    const size_t size = static_cast<size_t>(_side) * static_cast<size_t>(height) * 4;
    // The pixels start as zeros, so the gaps stay fully transparent.
    _pages.push_back({_side, height, std::vector<uint8_t>(size)});
  }
  for (const Item& item : _items) {
    Picture& to = _pages[static_cast<size_t>(item.page)];
    // Lines are copied one by one, four bytes a pixel, as picture and page differ in width.
    const ptrdiff_t width = item.picture.width * 4;
    for (int line = 0; line < item.picture.height; ++line)
      std::copy_n(item.picture.pixels.begin() + line * width, width,
                  to.pixels.begin() + (static_cast<ptrdiff_t>(item.y + line) * _side + item.x) * 4);
  }
}

std::string AtlasPacker::Index(std::string_view page_prefix) const {
  ValueList pages, sprites;
  for (size_t i = 0; i < _pages.size(); ++i) pages.push_back(std::string(page_prefix) + "-" + std::to_string(i) + ".png");
  for (const Item& item : _items)
    sprites.push_back(ValueList{item.name, item.page, item.x, item.y, item.picture.width, item.picture.height});
  return WriteJson(ValueMap{{"pages", std::move(pages)}, {"sprites", std::move(sprites)}});
}

}  // namespace engine
