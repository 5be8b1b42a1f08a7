#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemButton.h"

// Takes a line that the whole world is to hear, at the price of a megaphone.
class UIPanel_MegaPhone final : public UIPanel_Base {
 public:
  // Set both before Show. The callback gets the cleaned line, once; sending it and spending the item are its part.
  SlotPointer _item_slot;
  std::function<void(const std::string& message)> _eventUseItem;

  void Show() override;
  void OnSubmit_InputText() { CheckMsg(); }
  void OnClick_UseItem();

  FIELDS(UIPanel_Base, _text_remain, _input_msg)

 private:
  void CheckMsg();

  Ref<Text> _text_remain;
  Ref<TextInput> _input_msg;
  std::string _chat_msg;  // what will be shouted
};
