/*
 * Runs a stack of questions on one set of widgets. Push adds a message, redraws the box and stops
 * the time; Answer takes the last one off and tells its callback, while Remove drops one by its
 * number. Both end in ShowNext, which draws the message now on top or, with none left, resumes the
 * time and hides the box.
 */
#include "ui/framework/UIMessageBox.h"

#include "core/time/TimeScaler.h"
#include "data/tables/TableManager.h"
#include "engine/value/Unicode.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIMessageBox);
OPERATIONS(UIMessageBox, OnBtnConfirm, OnBtnCancel);

static constexpr auto kPauseOwner = TimeScaler::EPauseOwnerType::MessageBox;

static void ReplaceBlank(std::string& text, int32_t key) {
  if (engine::Trim(text).empty()) text = TableManager::GetString(key);
}

int32_t UIMessageBox::Push(Messages& messages, std::shared_ptr<Message> message) {
  ReplaceBlank(message->_ok_text, 699 /* OK */);
  ReplaceBlank(message->_cancel_text, 700 /* Cancel */);
  // Raised before use: the counter starts at 1, so the first message gets 2, and the default 0
  // belongs to none that was pushed.
  message->_uid = ++_uniqueKey;
  messages.push_back(std::move(message));
  RefreshControls();
  if (TimeScaler* time = TimeScaler::Instance()) time->Pause(kPauseOwner);
  return _uniqueKey;
}

void UIMessageBox::Answer(Messages& messages, bool confirmed, bool isSound) {
  if (messages.empty()) return;
  if (isSound) PlayButtonSound();
  // Read before the pop, because drawing the next message clears the check box.
  const bool is_checked = confirmed && _toggle_check && _toggle_check->IsOn();
  const auto answered = messages.back();
  // Popped before the callbacks run: one that pushes a new question would otherwise have that one
  // popped in place of this. The shared pointer above keeps the answered message alive.
  PopMessage(messages);
  if (answered->_resultAction) answered->_resultAction(confirmed);
  if (answered->_resultCheckAction) answered->_resultCheckAction(confirmed, is_checked);
}

void UIMessageBox::PopMessage(Messages& messages) {
  if (!messages.empty()) messages.pop_back();
  ShowNext(messages);
}

void UIMessageBox::Remove(Messages& messages, int32_t uid) {
  // A number that is no longer in the list changes nothing, so a late call neither hides the box
  // nor resumes the time.
  if (std::erase_if(messages, [uid](const auto& message) { return message->_uid == uid; })) ShowNext(messages);
}

void UIMessageBox::ShowNext(const Messages& messages) {
  if (!messages.empty()) return RefreshControls();
  if (TimeScaler* time = TimeScaler::Instance()) time->Resume(kPauseOwner);
  Hide();
}

static void ShowButton(const Ref<SceneObject>& button, bool show, const std::string& label) {
  if (!button) return;
  button->SetActive(show);
  if (auto* text = button->GetComponentInChildren<Text>(true)) text->SetText(label);
}

void UIMessageBox::ShowTop(const Messages& messages) {
  if (messages.empty()) return;
  const Message& top = *messages.back();
  const bool is_question = top._type == EMessageBoxType::ConfirmCancel;
  ShowButton(_btnOK, !is_question, top._ok_text);
  ShowButton(_btnConfirm, is_question, top._ok_text);
  ShowButton(_btnCancel, is_question, top._cancel_text);
  if (_toggle_check) {
    _toggle_check->object().SetActive(top._resultCheckAction != nullptr);
    // A tick given to one question must not count for the next.
    _toggle_check->SetOnSilently(false);
    if (auto* text = _toggle_check->object().GetComponentInChildren<Text>(true)) text->SetText(top._msg_check);
  }
  if (!_label) return;
  _label->SetText(top._msg);
  _label->align = top._text_anchor;
}

Task<bool> UIMessageBox::HideByBackButton() {
  if (_msgs.empty()) co_return false;
  if (_msgs.back()->_type == EMessageBoxType::OK) {
    OnBtnConfirm(false);
  } else {
    OnBtnCancel(false);
  }
  co_return true;
}
