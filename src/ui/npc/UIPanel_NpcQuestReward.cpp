/*
 * Fills the item cells from the quest's reward keys and grows the window in, with the button off
 * until it has fully opened; closing shrinks it again.
 */
#include "ui/npc/UIPanel_NpcQuestReward.h"

#include "data/lookups/Rows.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_NpcQuestReward);
OPERATIONS(UIPanel_NpcQuestReward, OnClick_Close);

static constexpr float kPopSeconds = 0.33f;

void UIPanel_NpcQuestReward::Show() {
  UIPanel_Base::Show();
  FillCells();
  SetButtonInteraction(false);
  // A shrinking begun by Hide could still be running and would fight the growth.
  engine::KillTweens(*_window);
  engine::ScaleTo(*_window, 1.0f, kPopSeconds).From(0).Delay(1).With(Ease::OutBack).RealTime().OnEnd([this] {
    SetButtonInteraction(true);
  });
}

void UIPanel_NpcQuestReward::FillCells() {
  for (const auto& cell : _item_slots) cell->object().SetActive(false);
  if (!_quest) return;
  size_t filled = 0;
  for (const int32_t key : _quest->_reward_item_id) {
    const auto* reward = key > 0 ? RowOf<Table_NpcQuest_RewardItem>(key) : nullptr;
    // Keys without a row leave no gap: 0, 7, 9 fill the first two cells if 7 and 9 have rows.
    if (!reward || filled == _item_slots.size()) continue;
    UIBaseItemSlot& cell = *_item_slots[filled++];
    cell.object().SetActive(true);
    cell.SetItem(reward->_item_id, reward->_item_count);
  }
}

void UIPanel_NpcQuestReward::Hide() {
  UIPanel_Base::Hide();
  engine::KillTweens(*_window);
  engine::ScaleTo(*_window, 0.0f, kPopSeconds).With(Ease::InQuad).RealTime();
}

void UIPanel_NpcQuestReward::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}
