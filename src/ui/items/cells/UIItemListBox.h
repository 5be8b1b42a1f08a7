#pragma once
#include "ui/framework/UIMessageBox.h"
#include "ui/items/ItemButton.h"

// A message box that shows the items which it asks about.
class UIItemListBox final : public UIMessageBox {
 public:
  // Brings the box to the front with a question.
  static void PopupItemListBox(std::vector<SlotPointer> slots, std::string msg,
                               EMessageBoxType type = EMessageBoxType::OK,
                               std::function<void(bool confirmed)> resultAction = {});
  int32_t PushItemListMessage(std::vector<SlotPointer> slots, Message message);

  void RefreshControls() override;
  void OnBtnConfirm(bool isSound = true) override { Answer(itemListMsgs, true, isSound); }
  void OnBtnCancel(bool isSound = true) override { Answer(itemListMsgs, false, isSound); }
  Task<bool> HideByBackButton() override;

  FIELDS(UIMessageBox, _slotsParent)

 private:
  struct ItemListMessage : Message {
    std::vector<SlotPointer> msgUiSlots;
  };

  void MakeTaskSlots(const std::vector<SlotPointer>& slots);

  Ref<SceneObject> _slotsParent;
  Messages itemListMsgs;
};
