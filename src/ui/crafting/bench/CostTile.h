#pragma once
#include "data/lookups/ItemCount.h"
#include "ui/framework/Widgets.h"

// One thing that a piece of work takes, in red while the hero lacks it. Layouts have it as the widget <Cost>.
class CostTile final : public Component {
 public:
  // `amount` is the text below the item's name.
  void Show(int32_t itemKey, std::string amount, bool is_short);
  // Shows a line that names the price in words of its own, below how much of the item the hero has.
  void ShowLine(int32_t itemKey, std::string line, int64_t need);
  void ShowGold(int64_t gold);
  // Reads "X 3 / 12": so many are needed of so many in the bags. A need of nothing hides the tile.
  void ShowItems(ItemCount need);

  FIELDS(Component, _iconBack, _icon, _name, _amount, _alert)

 private:
  Ref<Image> _iconBack, _icon;
  Ref<Text> _name, _amount;
  Ref<SceneObject> _alert;
};
