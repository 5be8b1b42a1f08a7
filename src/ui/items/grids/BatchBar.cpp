/*
 * Swaps the begin button for the other two and keeps Inventory's BatchSelectionMode in step with
 * them.
 */
#include "ui/items/grids/BatchBar.h"

#include "data/tables/TableManager.h"
#include "game/items/inventory/Inventory.h"

REGISTER_COMPONENT(BatchBar);

void BatchBar::SetSelecting(bool is_selecting) {
  Inventory::Instance().BatchSelectionMode = is_selecting;
  _batch_btn_select->SetActive(!is_selecting);
  _batch_btn_deselect->SetActive(is_selecting);
  _batch_btn_task->SetActive(is_selecting);
}

void BatchBar::SetTask(int32_t text) {
  // The button may be hidden now, so inactive children are searched too.
  _batch_btn_task->GetComponentInChildren<Text>(true)->SetText(TableManager::GetString(text));
}
