/*
 * Shows a list of items in a panel and runs a callback when the player closes it. SetItems stores
 * the list, Show opens the panel, and RefreshItems copies the list and has the cells filled from
 * the copy.
 */
#include "ui/tutorial/panels/UIPanel_TutorialComplete.h"

#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_TutorialComplete);
OPERATIONS(UIPanel_TutorialComplete, OnClick_Hide);

void UIPanel_TutorialComplete::OnCreated() {
  UIPanel_Base::OnCreated();
  for (const auto& slot : _item_slots) slot->IconInsertIntoBack();
}

void UIPanel_TutorialComplete::SetItems(std::string product_id, Items items) {
  _product_id = std::move(product_id);
  _items = std::move(items);
}

void UIPanel_TutorialComplete::Show() {
  UIPanel_Base::Show();
  PlayUISound(sound::UI_StageResult_LevelUp);
  RefreshItems();
}

void UIPanel_TutorialComplete::RefreshItems() {
  if (!_items) return Hide();
  _general_items = *_items;
  ShowAllItemList();
}

void UIPanel_TutorialComplete::ShowGeneralItemsList(const Items& items) {
  _go_item_list->SetActive(true);
  const SceneObject& first = _item_slots.front()->object();
  // New cells are clones of the first, so there must be at least one. With 3 cells and 5 items two
  // are added; with 2 items the third is switched off.
  while (_item_slots.size() < items.size())
    _item_slots.push_back(Instantiate(first, first.Parent()).GetComponent<UIBaseItemSlot>());
  for (size_t i = 0; i < _item_slots.size(); ++i) {
    _item_slots[i]->object().SetActive(i < items.size());
    if (i < items.size()) _item_slots[i]->SetItem(items[i].item_id, items[i].count);
  }
  ScaleTo(*_wrapper_item_list, 1, 0.3f).From(0).With(Ease::OutElastic).RealTime();
}

void UIPanel_TutorialComplete::OnClick_Hide() {
  PlayButtonSound();
  Hide();
  // The field is emptied before the call, so the callback runs once and may set a new one.
  if (const auto closed = std::exchange(eventHide, nullptr)) closed();
}
