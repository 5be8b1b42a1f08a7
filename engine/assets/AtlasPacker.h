#pragma once
#include "engine/graphics/Picture.h"

namespace engine {

// Lays drawings out on as few square pages as they need, with a gap that keeps neighbours from bleeding.
class AtlasPacker {
 public:
  explicit AtlasPacker(int page_side = 2048) : _side(page_side) {}

  // False when the drawing is empty or larger than a page.
  bool Add(std::string name, Picture picture);
  // All that was added, the largest first.
  void Pack();

  const std::vector<Picture>& Pages() const { return _pages; }
  // What AssetTraits<SpriteAtlas> reads; the pages are called `page_prefix`-0.png and so on.
  std::string Index(std::string_view page_prefix) const;

 private:
  struct Item {
    std::string name;
    Picture picture;
    int page = 0, x = 0, y = 0;
  };
  int _side;
  std::vector<Item> _items;
  std::vector<Picture> _pages;
};

}  // namespace engine
