/*
 * Draws an item from its key alone, with the longer forms of SetItem building on the shorter ones.
 * A tap goes to the owner's function if there is one, and otherwise opens a box with name and
 * description.
 */
#include "ui/items/cells/UIBaseItemSlot.h"

#include "game/items/ItemTool.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIBaseItemSlot);
OPERATIONS(UIBaseItemSlot, OnBtn);

void UIBaseItemSlot::SetItem(int32_t itemKey) {
  _itemKey = itemKey;
  ItemTool::SetItemIcon(_iconBack.get(), _icon.get(), itemKey);
  if (_hide_icon_back) ShowPart(_iconBack, false);
  ShowPart(_count, false);
  if (_text_name) _text_name->SetText(TableManager::GetItemName(itemKey));
  ShowGradeMarks(_grades, Table_Item_Base::GetItem(itemKey));
}

void UIBaseItemSlot::SetItem(int32_t itemKey, int32_t count) {
  // Has to come first, because it hides the count that may be shown again below.
  SetItem(itemKey);
  _itemCount = count;
  if (count > 1 || _show_count_force) ShowLabel(_count, engine::Format("{0:N0}", count));
}

void UIBaseItemSlot::SetItem(int32_t itemKey, int32_t count, std::shared_ptr<DBGame_tb_item_option> options) {
  SetItem(itemKey, count);
  _item_options = std::move(options);
}

void UIBaseItemSlot::OnBtn() {
  // Calls a copy, so the function may replace `eventOnClick` while it runs.
  if (const auto own_answer = eventOnClick) return own_answer(*this);
  PlayButtonSound();
  TellInBox("<color=#ffcc00>" + TableManager::GetItemName(_itemKey) + "</color>\n\n" +
            TableManager::GetItemDesc(_itemKey));
}
