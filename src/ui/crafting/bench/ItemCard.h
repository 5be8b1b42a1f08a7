#pragma once
#include "ui/framework/Widgets.h"
#include "ui/items/ItemButton.h"

// The card that opens over a bench: all about an item, what the work on it takes, and the button that begins it. What it
// tells stands in three areas, one below the other, which are scrolled once they are too long. Layouts have it as the
// widget <DetailCard>.
class ItemCard : public Component {
 public:
  bool IsOpen() const { return object().IsActive(); }
  virtual void HideByBackButton() { OnBtnClose(false); }
  virtual void OnBtnClose(bool isSound = true);

  Ref<Text> _text_percent;

  FIELDS(Component, _text_percent, _percent_wrapper, _text_item_name, _text_item_type, _text_item_rarity,
         _text_item_vested, _rawimage_item_icon_back, _rawimage_item_icon, _icon_rune, _icon_class, _grades,
         _need_item_level_wrapper, _need_item_level_title, _need_item_level, _need_item_stat_wrapper,
         _need_equip_available, _need_item_stats, _scroll, _scroll_wrapper_options, _scroll_wrapper_legend,
         _scroll_wrapper_etc, _scroll_wrapper_needItem, _row_title, _row_line, _row_price, _row_set_icons, _set_icon)

 protected:
  void ClearItemContents();
  // Writes the head: name, icon with its marks, kind, rarity, and the text about its binding.
  void UpdateHead(const ItemInfo& item, int32_t vested_text);
  // Tells what the hero lacks to use the item, if anything.
  void UpdateNeedAvailable(const Table_Item_Base::Values& row);
  void UpdateLegendOption(const EquipInfo& equip, bool is_sealed);
  void UpdateLegendSet(const EquipInfo& equip);
  void UpdateDescription(int32_t itemKey);
  void UpdatePrice(int32_t price);
  // Shows the chance of the work in its colour; an empty text hides it.
  void ShowChance(std::string text, float percent);
  // Makes the card as high as what it tells; call it after the last row.
  void FitContents();

  // Each adds a row at the end of its area.
  void AddTitle(int32_t title);
  void AddMainOption(std::string text) { AddRow(*_scroll_wrapper_options, *_row_line, std::move(text)); }
  void AddMainOption_Legend(std::string text) { AddRow(*_scroll_wrapper_legend, *_row_line, std::move(text)); }
  void AddDesc(std::string text) { AddRow(*_scroll_wrapper_etc, *_row_line, std::move(text)); }

  Ref<Image> _rawimage_item_icon;
  Ref<SceneObject> _scroll_wrapper_needItem;  // the costs

 private:
  void SetIconUpdate(const ItemInfo& item);
  void UpdateNeededStats(const Table_Item_Base::Values& row, int32_t title);
  void AddRow(SceneObject& area, const Text& kind, std::string text);

  Ref<Text> _text_item_name, _text_item_type, _text_item_rarity, _text_item_vested;
  Ref<Image> _rawimage_item_icon_back, _icon_rune, _icon_class;
  std::vector<Ref<SceneObject>> _grades;
  Ref<SceneObject> _percent_wrapper;

  Ref<SceneObject> _need_item_level_wrapper, _need_item_stat_wrapper;
  Ref<Text> _need_item_level_title, _need_item_level, _need_equip_available;
  std::vector<Ref<Text>> _need_item_stats;

  Ref<ScrollView> _scroll;
  Ref<SceneObject> _scroll_wrapper_options, _scroll_wrapper_legend, _scroll_wrapper_etc;
  Ref<Text> _row_title, _row_line, _row_price;  // templates,
  Ref<SceneObject> _row_set_icons, _set_icon;   // like these
};
