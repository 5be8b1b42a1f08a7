/*
 * Both buttons save a number and close the box: the length of the text on display if it is not to
 * come again, else 0.
 */
#include "ui/framework/panels/UIPanel_NoticeBox.h"

#include "engine/storage/Preferences.h"
#include "engine/value/Unicode.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_NoticeBox);
OPERATIONS(UIPanel_NoticeBox, OnClick_OK, OnClick_DontShowAgain);

void UIPanel_NoticeBox::SetNotice(std::string message, bool can_be_put_away) {
  _msg->SetText(std::move(message));
  _btn_dont_show_again->SetActive(can_be_put_away);
}

void UIPanel_NoticeBox::OnClick_DontShowAgain() { Close(static_cast<int32_t>(engine::TextLength(_msg->GetText()))); }

void UIPanel_NoticeBox::Close(int32_t length) {
  PlayButtonSound();
  engine().Get<engine::Preferences>().SetInt("NOTICE_LENGTH", length);
  // Written out at once, before the box closes.
  engine().Get<engine::Preferences>().Save();
  Hide();
}
