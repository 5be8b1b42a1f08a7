#include "ui/social/mail/UIPanel_PlayerMailbox.h"

#include "core/ToCome.h"

void UIPanel_PlayerMailbox::WriteTo(std::string, std::string, std::string) { ToCome("the mailbox"); }
void UIPanel_PlayerMailbox::Show() { ToCome("the mailbox"); }
void UIPanel_PlayerMailbox::Hide() { ToCome("the mailbox"); }
Task<bool> UIPanel_PlayerMailbox::HideByBackButton() { co_return false; }
void UIPanel_PlayerMailbox::OpenSendMail(std::string, std::string, std::string, bool) { ToCome("the mailbox"); }
void UIPanel_PlayerMailbox::OnClick_Clean() { ToCome("the mailbox"); }
void UIPanel_PlayerMailbox::OnBtnClose(bool) { ToCome("the mailbox"); }
void UIPanel_PlayerMailbox::ListFields(engine::FieldList&) { ToCome("the mailbox"); }
