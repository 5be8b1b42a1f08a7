#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/UIBaseItemSlot.h"

struct DBGame_tb_dungeon_reward;

// Tells what the hero has done to the raid boss, and what that gave.
class UIPanel_RaidReward final : public UIPanel_Base {
 public:
  void Show() override;
  Task<bool> HideByBackButton() override;
  void OnClick_Close();

  // Set both before Show.
  int32_t _damage = 0;
  std::shared_ptr<DBGame_tb_dungeon_reward> _reward;

  FIELDS(UIPanel_Base, _item_slot, _text_damage)

 private:
  Ref<UIBaseItemSlot> _item_slot;
  Ref<Text> _text_damage;
};
