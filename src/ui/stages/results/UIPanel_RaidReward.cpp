/*
 * Shows the results that the caller has stored beforehand: the fields are read at each Show, and
 * both ways out end in Hide.
 */
#include "ui/stages/results/UIPanel_RaidReward.h"

#include "engine/value/TextFormat.h"
#include "records/Stage.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_RaidReward);
OPERATIONS(UIPanel_RaidReward, OnClick_Close);

void UIPanel_RaidReward::Show() {
  UIPanel_Base::Show();
  _text_damage->SetText(engine::Format("{0:N0}", _damage));
  // A null reward hides the slot.
  _item_slot->object().SetActive(_reward != nullptr);
  if (_reward) _item_slot->SetItem(_reward->id, _reward->count);
}

void UIPanel_RaidReward::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

Task<bool> UIPanel_RaidReward::HideByBackButton() {
  Hide();
  co_return true;
}
