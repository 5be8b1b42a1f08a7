#pragma once
#include "ui/framework/UIPanel_Base.h"

class ItemInfoEx;

// Opens a gift box: the box rattles until the server has said what is in it, and then shows that.
class UIPanel_UsingBox final : public UIPanel_Base {
 public:
  int32_t _box_item_key = 0;                        // set before Show
  std::vector<std::shared_ptr<ItemInfoEx>> _items;  // set with the reply; none when the box stayed shut

  // Lets the opening go on: the reply is there.
  void DoProgress();
};
