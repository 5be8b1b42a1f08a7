/*
 * Puts questions about items into a message box with a list of its own. PopupItemListBox packs the
 * question and starts a coroutine that opens the panel and pushes the question there;
 * RefreshControls then draws the newest one with its items.
 */
#include "ui/items/cells/UIItemListBox.h"

#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIItemSlot.h"

REGISTER_COMPONENT(UIItemListBox);

// Takes its arguments by value, since it goes on after the caller has returned.
static Task<> CoAskAboutItems(Ref<UIManager> panels, std::vector<SlotPointer> slots,
                              std::shared_ptr<UIMessageBox::Message> message) {
  const Ref<UIMessageBox> opened = co_await panels->OpenMessageBox(EUIPanelType::Panel_ItemListBox);
  if (auto* box = dynamic_cast<UIItemListBox*>(opened.get())) box->PushItemListMessage(slots, *message);
}

void UIItemListBox::PopupItemListBox(std::vector<SlotPointer> slots, std::string msg, EMessageBoxType type,
                                     std::function<void(bool)> resultAction) {
  // Without a UIManager the question is dropped, and `resultAction` is not called.
  if (!UIManager::Instance()) return;
  const auto message = std::make_shared<Message>();
  message->_type = type;
  message->_msg = std::move(msg);
  message->_resultAction = std::move(resultAction);
  engine::Detach(CoAskAboutItems(UIManager::Instance(), std::move(slots), message));
}

int32_t UIItemListBox::PushItemListMessage(std::vector<SlotPointer> slots, Message message) {
  return Push(itemListMsgs, std::make_shared<ItemListMessage>(ItemListMessage{std::move(message), std::move(slots)}));
}

void UIItemListBox::RefreshControls() {
  if (itemListMsgs.empty()) return;
  ShowTop(itemListMsgs);
  // The cast holds because only PushItemListMessage fills this list, and it makes nothing but
  // ItemListMessage.
  MakeTaskSlots(static_cast<const ItemListMessage&>(*itemListMsgs.back()).msgUiSlots);
}

void UIItemListBox::MakeTaskSlots(const std::vector<SlotPointer>& slots) {
  DestroyChildren(*_slotsParent);
  for (const SlotPointer& slot : slots) UIItemSlot::Make(*_slotsParent).Init(slot, {.type = SlotType::Discard});
}

Task<bool> UIItemListBox::HideByBackButton() {
  if (itemListMsgs.empty()) co_return false;
  // Going back confirms a box that has only OK and cancels any other, in both cases without a
  // sound.
  Answer(itemListMsgs, itemListMsgs.back()->_type == EMessageBoxType::OK, false);
  co_return true;
}
