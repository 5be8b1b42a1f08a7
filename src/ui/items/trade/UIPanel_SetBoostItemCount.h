#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/items/ItemButton.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Asks how many boosts to use at once; each lasts an hour.
class UIPanel_SetBoostItemCount final : public UIPanel_Base {
 public:
  void Init(const Slot& slot);
  void SetItemCount(int32_t count) { _amount->Set(count); }
  void OnClick_OK();
  void OnBtnClose(bool isSound = true);

  std::function<void(int32_t count)> eventSetCount;

  FIELDS(UIPanel_Base, _item_slot, _item_name, _amount)

 private:
  Ref<UIBaseItemSlot> _item_slot;
  Ref<Text> _item_name;
  Ref<AmountChooser> _amount;
};
