/*
 * Lets the player pick how many of a slot's item to use, and passes the amount on through
 * eventSetCount at OK; closing passes nothing on.
 */
#include "ui/items/trade/UIPanel_SetBoostItemCount.h"

#include "data/tables/TableManager.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_SetBoostItemCount);
OPERATIONS(UIPanel_SetBoostItemCount, SetItemCount, OnClick_OK, OnBtnClose);

void UIPanel_SetBoostItemCount::Init(const Slot& slot) {
  _item_slot->SetItem(slot.ItemKey());
  _item_name->SetText(TableManager::GetItemName(slot.ItemKey()));
  _amount->wording = "{0} <size=24>/ {1}</size>";
  _amount->Begin(slot._item_count);
}

void UIPanel_SetBoostItemCount::OnClick_OK() {
  // Emptied before the call, so one OK runs it once and it must be set again for another use.
  if (const auto use = std::exchange(eventSetCount, nullptr)) use(_amount->Amount());
  Hide();
}

void UIPanel_SetBoostItemCount::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}
