// Questions, and notices of one line.
#include "ui/framework/UIManager.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/UISound.h"

using Message = UIMessageBox::Message;

// The typed GetPanel gives none both for a panel that cannot be loaded and for one of another
// class, so a single test covers the two.
Task<Ref<UIMessageBox>> UIManager::OpenMessageBox(EUIPanelType panelType) {
  const Ref<UIMessageBox> box = co_await GetPanel<UIMessageBox>(panelType);
  if (!box) co_return nullptr;
  PlayUISound(sound::UI_MessageBox);
  box->Show();
  SetAsLastSibling(box->object());
  co_return box;
}

// Both parameters are taken by value and so live in the coroutine while the box loads, long after
// the caller's arguments are gone. Without a box the question is dropped and its action is not
// called from here.
static Task<> Ask(Ref<UIManager> manager, std::shared_ptr<Message> message) {
  const Ref<UIMessageBox> box = co_await manager->OpenMessageBox();
  if (box) box->PushMessage(std::move(*message));
}

// Packs the arguments into one message that Ask hands over once the box is open. Only
// _resultAction is set here; the variant with a checkbox fills _resultCheckAction and _msg_check
// instead.
Job<> UIManager::ShowMessageBox(std::string msg, EMessageBoxType type, std::function<void(bool)> resultAction,
                                std::string ok_message, std::string cancel_message, TextAnchor textAnchor) {
  return Start(Ask(this, std::make_shared<Message>(Message{._type = type,
                                                           ._msg = std::move(msg),
                                                           ._ok_text = std::move(ok_message),
                                                           ._cancel_text = std::move(cancel_message),
                                                           ._text_anchor = textAnchor,
                                                           ._resultAction = std::move(resultAction)})));
}

Job<> UIManager::ShowMessageBoxWithCheckbox(std::string msg, std::string msgCheck, EMessageBoxType type,
                                            std::function<void(bool, bool)> resultAction, std::string ok_message,
                                            std::string cancel_message, TextAnchor textAnchor) {
  return Start(Ask(this, std::make_shared<Message>(Message{._type = type,
                                                           ._msg = std::move(msg),
                                                           ._msg_check = std::move(msgCheck),
                                                           ._ok_text = std::move(ok_message),
                                                           ._cancel_text = std::move(cancel_message),
                                                           ._text_anchor = textAnchor,
                                                           ._resultCheckAction = std::move(resultAction)})));
}

// Callable from anywhere: in a scene without a manager the message is dropped and resultAction is
// not called. The job is not awaited, since it runs by itself.
void UIManager::PopupMessageBox(std::string msg, EMessageBoxType type, std::function<void(bool)> resultAction) {
  if (Instance()) Instance()->ShowMessageBox(std::move(msg), type, std::move(resultAction));
}

// Looks only in Panel_MessageBox and loads nothing. A box that was opened under another panel type
// is not reached, and if the panel is missing the cast of null gives null, so nothing happens.
void UIManager::RemoveMessageBox(int32_t uid) {
  if (auto* box = dynamic_cast<UIMessageBox*>(Registered(EUIPanelType::Panel_MessageBox))) box->RemoveMessage(uid);
}

// Needs no manager here and takes no answer, so it also serves while a waiting panel is up, as for
// the back key.
void UIManager::ShowSimpleErrorMsg(const std::string& msg) { UIOneLineNotice::Spawn_UIOneLineNotice(msg); }
