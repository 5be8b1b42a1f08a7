#pragma once
#include "engine/graphics/Texture.h"

namespace engine {

// Puts many small pictures onto few textures, so that they are drawn together. Pictures can't be taken out
// again.
class TexturePacker {
 public:
  // Pages are square. There is nothing between the pictures.
  explicit TexturePacker(int page_side) : _side(page_side) {}

  struct Place {
    std::shared_ptr<Texture> page;  // none: the picture is larger than a page
    int x = 0, y = 0;               // of its upper left corner
  };
  // Takes the picture if there is a place for it.
  Place Add(Picture&& picture);
  // Whether a picture of this size would begin a new page.
  bool NeedsPage(int width, int height) const;
  size_t PageCount() const { return _pages.size(); }
  // The page that is used when the last one is full, for who wants it to be ready by then.
  const Texture& NextPage();
  // Begins anew; whoever still holds a page keeps it.
  void Clear();

 private:
  // A row of pictures of about the same height.
  struct Shelf {
    size_t page;
    int y, height, used;
  };
  // The index of the lowest one that has room; none if a new one is needed.
  std::optional<size_t> FindShelf(int width, int height) const;
  static int ShelfHeight(int height) { return (height + 3) / 4 * 4; }

  int _side;
  std::vector<std::shared_ptr<Texture>> _pages;
  std::shared_ptr<Texture> _next_page;
  std::vector<Shelf> _shelves;
  int _next_y = 0;  // on the last page, below its shelves
};

}  // namespace engine
