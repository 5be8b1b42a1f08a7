/*
 * Asks for a part of a stack by showing the item with a chooser that runs up to the stack's size,
 * and hands the answer to eventOK.
 */
#include "ui/items/trade/UIItemAmount.h"

#include "data/tables/TableManager.h"
#include "game/items/ItemTool.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIItemAmount);
OPERATIONS(UIItemAmount, OnClick_OK, OnClick_Close);

void UIItemAmount::Init(const Slot& slot) {
  object().SetActive(true);
  _item_slot->SetItem(slot.ItemKey());
  ItemTool::SetItemText(*_item_name, TableManager::GetItemName(slot.ItemKey()), slot._itemInfo.get());
  _amount->Begin(slot._item_count);
}

void UIItemAmount::OnClick_OK() {
  // Closing also plays the sound, and the chosen amount stays readable afterwards.
  OnClick_Close();
  if (_amount->Amount() > 0 && eventOK) eventOK(_amount->Amount());
}

void UIItemAmount::OnClick_Close() {
  PlayButtonSound();
  object().SetActive(false);
}
