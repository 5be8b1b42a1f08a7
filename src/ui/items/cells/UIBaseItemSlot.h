#pragma once
#include <any>

#include "ui/framework/Widgets.h"

struct DBGame_tb_item_option;

// Shows an item by its key, in lists of rewards and materials. A tap tells what it is. Layouts have it as the widget
// <ItemIcon>.
class UIBaseItemSlot : public Component {
 public:
  void SetItem(int32_t itemKey);
  // A count of 1 is not written, unless the layout says `_show_count_force`.
  void SetItem(int32_t itemKey, int32_t count);
  void SetItem(int32_t itemKey, int32_t count, std::shared_ptr<DBGame_tb_item_option> options);
  // Forgets the key; the picture stays.
  void Empty() { _itemKey = 0; }
  void OnBtn();
  // Hangs the icon on its frame, so that it moves with it.
  void IconInsertIntoBack() { _icon->object().SetParent(&_iconBack->object()); }

  Image* Icon() const { return _icon.get(); }
  Image* IconBack() const { return _iconBack.get(); }
  Text* Count() const { return _count.get(); }
  int32_t pItemKey() const { return _itemKey; }
  int32_t pItemCount() const { return _itemCount; }
  const std::shared_ptr<DBGame_tb_item_option>& ItemOptions() const { return _item_options; }
  void ItemOptions(std::shared_ptr<DBGame_tb_item_option> options) { _item_options = std::move(options); }

  std::function<void(UIBaseItemSlot&)> eventOnClick;  // in place of the usual answer to a tap
  std::any _custom_data;                              // the owner's

  FIELDS(Component, _iconBack, _icon, _text_name, _grades, _count, _hide_icon_back, _show_count_force)

 protected:
  Ref<Image> _iconBack, _icon;
  Ref<Text> _text_name, _count;
  std::vector<Ref<SceneObject>> _grades;
  bool _hide_icon_back = false, _show_count_force = false;
  int32_t _itemKey = 0, _itemCount = 0;
  std::shared_ptr<DBGame_tb_item_option> _item_options;
};
