#pragma once
#include "ui/framework/parts/AmountChooser.h"
#include "ui/items/ItemButton.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// A box within a screen that asks how many of a stack are meant. Layouts have it as the widget <ItemAmount>.
class UIItemAmount final : public Component {
 public:
  // Shows the box.
  void Init(const Slot& slot);
  void OnClick_OK();
  void OnClick_Close();

  std::function<void(int32_t count)> eventOK;  // never hears 0

  FIELDS(Component, _item_slot, _item_name, _amount)

 private:
  Ref<UIBaseItemSlot> _item_slot;
  Ref<Text> _item_name;
  Ref<AmountChooser> _amount;
};
