#pragma once
#include "ui/crafting/smithy/UIEquipUpgrade_Detail.h"

// The card of grading up. After a refusal it stays open.
class UIEquipGradeUp_Detail final : public StepCard {
 public:
  // `on_close` runs when the card closes.
  void Show(int32_t inven_id, int32_t equip_id, SlotPointer sacrifice, std::function<void()> on_close);
  void OnBtnGradeUp();

 private:
  std::string DescribeStep() override;
  int32_t CraftedOptionsTitle() const override { return 3208 /* Made with */; }
  Task<> CoGradeUp();

  SlotPointer sacrifice_slot;
};
