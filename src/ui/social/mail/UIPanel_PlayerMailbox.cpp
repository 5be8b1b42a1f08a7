/*
 * Drives the mailbox panel: two lists of letters, a sheet for reading, another for writing, and a
 * window for cleaning up in bulk. The rows are made from the hero's and the account's records, so
 * the callbacks of the server commands mostly just recount or redraw them. Both lists share the
 * reading sheet, whose delete and take handlers are set anew each time a letter is opened. Show
 * has to run before a list is used, because it gives the lists their row makers and clears the
 * closing hook of an earlier visit.
 */
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

#include "data/PlayedHero.h"
#include "game/commands/social/MailCommands.h"
#include "records/Account.h"
#include "records/Mail.h"
#include "ui/framework/Screens.h"
#include "ui/hud/AddFields.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/mail/MailViews.h"

using namespace Social;

REGISTER_COMPONENT(UIPanel_PlayerMailbox);
OPERATIONS(UIPanel_PlayerMailbox, OnChange_Toggles, OnClick_SendMail, OnClick_OpenCleanerWindow, OnClick_Clean,
           OnClick_CloseCleanWindow, OnBtnClose);

using Letters = std::vector<std::shared_ptr<DBGame_tb_mail>>;

// The account's come first.
static Letters ReceivedLetters() {
  // The vector is a copy, but its pointers lead to the same letters as the records, so a change
  // made through a row is seen everywhere. With two account letters, row 2 is the hero's first.
  Letters all = TheAccount().mails;
  all.insert(all.end(), TheHero().mails.begin(), TheHero().mails.end());
  return all;
}

static Letters SentLetters() { return TheHero().sended_mails; }

// Takes a function rather than a vector, so that each row is made from the records as they are at
// that moment and not as they were when the list was set up.
static ListView::Provider RowsOf(Letters (*letters)(), std::function<void(UIMailItem&)> open) {
  return [letters, open](ListView& list, int32_t index) -> SceneObject* {
    const Letters all = letters();
    // The records can shrink while the list still has its old count; such a row gets no object.
    if (index >= std::ssize(all)) return nullptr;
    UIMailItem& row = *list.NewRow("UIMailItem")->GetComponent<UIMailItem>();
    row.mail = all[static_cast<size_t>(index)];
    row.eventClick = open;
    row.Refresh();
    return &row.object();
  };
}

void UIPanel_PlayerMailbox::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ADD_FIELDS(fields, _received_mails, _sended_mails, _listView_received, _listView_sended, _no_items, _readmail,
             _writemail, _wrapper_clean, _toggle_get_all_item, _toggle_delete_got_item, _toggle_delete_notice_event,
             _go_get_all_items, _go_close);
}

// ---- Opening and closing ----

void UIPanel_PlayerMailbox::WriteTo(std::string receiver, std::string title, std::string contents) {
  // The texts are captured by value, so the callback does not depend on the arguments of this
  // call.
  OpenPanel<UIPanel_PlayerMailbox>(EUIPanelType::Panel_PlayerMailbox, [=](UIPanel_PlayerMailbox& mailbox) {
    mailbox.OpenSendMail(receiver, title, contents, true);
  });
}

void UIPanel_PlayerMailbox::Show() {
  UIPanel_Base::Show();
  TheHero().mail_new = 0;
  // The row makers are set once and stay for later visits. The lists begin with no rows; ShowCount
  // sets the number when an answer arrives.
  if (!_listView_received->IsInitialized()) {
    _listView_received->Init(0, RowsOf(ReceivedLetters, Bind(this, &UIPanel_PlayerMailbox::OnClick_MailItem_Received)));
    _listView_sended->Init(0, RowsOf(SentLetters, Bind(this, &UIPanel_PlayerMailbox::OnClick_MailItem_Sended)));
  }
  OnChange_Toggles();
  // A mailbox opened through WriteTo closes itself along with the writer. Without this reset, an
  // ordinary visit after it would do the same.
  _writemail->eventClosed = nullptr;
  _isBackButton = true;
  _wrapper_clean->SetActive(false);
}

void UIPanel_PlayerMailbox::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance(); hud && !ReceivedLetters().empty()) hud->ShowMailNoti();
  Hide();
}

bool UIPanel_PlayerMailbox::IsReading() const { return IsOpen() && _readmail->object().IsActive(); }

Task<bool> UIPanel_PlayerMailbox::HideByBackButton() {
  // False tells the caller that the key was not used here. Otherwise one press closes one layer,
  // the topmost first: writer, letter, cleaning window, and only then the panel itself.
  if (!_isBackButton) co_return false;
  if (_writemail->object().IsActive())  // an answer lies over the letter
    _writemail->OnClick_Close(false);
  else if (_readmail->object().IsActive())
    _readmail->OnClick_Close(false);
  else if (_wrapper_clean->IsActive())
    OnClick_CloseCleanWindow(false);
  else
    OnBtnClose(false);
  co_return true;
}

// ---- The lists ----

void UIPanel_PlayerMailbox::OnChange_Toggles() {
  PlayButtonSound();
  // Only the received toggle is asked; when it is off, the sent letters are shown.
  _received_mails->IsOn() ? OnClick_ReceivedMails() : OnClick_SendedMails();
}

void UIPanel_PlayerMailbox::ShowList(const ListView& list) {
  // Changing lists also puts away an open letter or an unfinished one. The note for an empty list
  // stays hidden until ShowCount knows the number.
  ShowPart(_readmail, false);
  ShowPart(_writemail, false);
  ShowPart(_no_items, false);
  ShowPart(_listView_received, _listView_received == &list);
  ShowPart(_listView_sended, _listView_sended == &list);
}

void UIPanel_PlayerMailbox::OnClick_ReceivedMails() {
  ShowList(*_listView_received);
  // The exchange stores this frame and returns the one stored before. If they are equal, the list
  // was already asked for in this frame, and a second toggle event sends no second request.
  if (std::exchange(_frameCount_GetPlayerMail, engine().clock.frame) == engine().clock.frame) return;
  WebClientController::GetPlayerMail(Bind(this, [this](bool) { RefreshMails_Received(true); }));
}

void UIPanel_PlayerMailbox::OnClick_SendedMails() {
  ShowList(*_listView_sended);
  if (std::exchange(_frameCount_GetPlayerSendedMail, engine().clock.frame) == engine().clock.frame) return;
  ReloadSendedIfShown();
}

void UIPanel_PlayerMailbox::ReloadSendedIfShown() {
  // Also runs after a letter has been sent. With the received list in front nothing needs loading,
  // since turning to the sent list asks for it anyway. This path skips the frame check, so a
  // letter just sent is fetched at once.
  if (_sended_mails->IsOn())
    WebClientController::GetPlayerSendedMail(Bind(this, [this](bool) { RefreshMails_Sended(); }));
}

void UIPanel_PlayerMailbox::ShowCount(ListView& list, size_t count, bool resetPos) {
  list.SetCount(static_cast<int32_t>(count), resetPos);
  // Both lists share the one note, and an answer may come after the player has turned to the other
  // list. Only the list in view may change it.
  if (list.object().IsActive()) _no_items->SetActive(count == 0);
}

void UIPanel_PlayerMailbox::RefreshMails_Received(bool resetPos) {
  ShowCount(*_listView_received, ReceivedLetters().size(), resetPos);
}

void UIPanel_PlayerMailbox::RefreshMails_Sended() { ShowCount(*_listView_sended, SentLetters().size(), true); }

// ---- Reading. Rows go to other letters while a request is on its way, so these hold on to the letter. ----

void UIPanel_PlayerMailbox::OnClick_MailItem_Received(UIMailItem& row) {
  using namespace WebClientController;
  PlayButtonSound();
  const Mail mail = row.mail;
  // A letter already read opens without a request. An unread one opens only after the server has
  // marked it, and stays closed if that fails.
  if (mail->read) return SetReadMail(mail);
  const auto open = [this, mail](bool is_marked) {
    if (!is_marked) return;
    // Redraws the rows, so that this one loses its unread mark.
    _listView_received->Refresh();
    SetReadMail(mail);
  };
  (mail->is_account_mail ? ReadAccountMail : ReadPlayerMail)(mail->id, Bind(this, open));
}

void UIPanel_PlayerMailbox::OnClick_MailItem_Sended(UIMailItem& row) {
  PlayButtonSound();
  SetRead_SendedMail(row.mail);
}

void UIPanel_PlayerMailbox::SetReadMail(const Mail& mail) {
  ShowPart(_readmail, true);
  // Letters to the account cannot be answered, hence the second argument.
  _readmail->ShowReceivedMail(mail, mail->is_account_mail);
  _readmail->eventDelete = Bind(this, &UIPanel_PlayerMailbox::DeleteReceivedMail);
  _readmail->eventGetReward = Bind(this, &UIPanel_PlayerMailbox::TakeAttachments);
  _readmail->eventReply = Bind(this, [this](const Mail& answered) {
    ShowPart(_writemail, true);
    _writemail->ShowWriteMail(answered.get(), Bind(this, &UIPanel_PlayerMailbox::ReloadSendedIfShown));
  });
}

void UIPanel_PlayerMailbox::SetRead_SendedMail(const Mail& mail) {
  ShowPart(_readmail, true);
  // The reply handler of a letter received earlier may still be set on the shared sheet; passing
  // true keeps its button hidden.
  _readmail->ShowReceivedMail(mail, true);
  _readmail->eventDelete = Bind(this, &UIPanel_PlayerMailbox::DeleteSendedPlayerMail);
  _readmail->eventGetReward = nullptr;
}

void UIPanel_PlayerMailbox::TakeAttachments(const Mail& mail) {
  using namespace WebClientController;
  const auto redraw = [this, mail](bool is_taken) {
    // Other code here only asks whether this is zero, so 1 is enough to mark the attachments as
    // taken until the records are loaded again. The captured letter is marked even if another has
    // been opened since.
    if (is_taken) mail->date_get_item = 1;
    _listView_received->Refresh();
    _readmail->Refresh();
  };
  (mail->is_account_mail ? GetItem_InAccountMail : GetItem_InPlayerMail)(mail->id, Bind(this, redraw));
}

void UIPanel_PlayerMailbox::DeleteReceivedMail(const Mail& mail) {
  using namespace WebClientController;
  const auto remove = [this](bool is_deleted) {
    // The sheet closes whether or not the deletion worked; the rows are recounted only if it did.
    // False asks the list not to jump back to its start.
    ShowPart(_readmail, false);
    if (is_deleted) RefreshMails_Received(false);
  };
  (mail->is_account_mail ? DeleteAccountMail : DeletePlayerMail)(mail->id, Bind(this, remove));
}

void UIPanel_PlayerMailbox::DeleteSendedPlayerMail(const Mail& mail) {
  const auto remove = [this](bool is_deleted) {
    ShowPart(_readmail, false);
    if (is_deleted) RefreshMails_Sended();
  };
  WebClientController::DeletePlayerSendedMail(mail->id, Bind(this, remove));
}

// ---- Writing ----

void UIPanel_PlayerMailbox::ShowWriter() {
  PlayButtonSound();
  ShowPart(_readmail, false);
  ShowPart(_writemail, true);
  SetButtonInteraction(true);
}

void UIPanel_PlayerMailbox::OnClick_SendMail() {
  ShowWriter();
  _writemail->ShowWriteMail(nullptr, Bind(this, &UIPanel_PlayerMailbox::ReloadSendedIfShown));
}

void UIPanel_PlayerMailbox::OpenSendMail(std::string receiver, std::string title, std::string contents,
                                         bool close_to_write_finished) {
  ShowWriter();
  _writemail->ShowWriteMail(std::move(receiver), std::move(title), std::move(contents));
  // Set only after the writer has been filled, and cleared first, so that a hook from an earlier
  // call does not close the panel when this caller did not ask for it.
  _writemail->eventClosed = nullptr;
  if (close_to_write_finished) _writemail->eventClosed = Bind(this, [this] { OnBtnClose(); });
}

// ---- Tidying ----

void UIPanel_PlayerMailbox::OnClick_OpenCleanerWindow() {
  PlayButtonSound();
  _wrapper_clean->SetActive(true);
}

void UIPanel_PlayerMailbox::OnClick_CloseCleanWindow(bool isSound) {
  if (isSound) PlayButtonSound();
  _wrapper_clean->SetActive(false);
}

void UIPanel_PlayerMailbox::OnClick_Clean() {
  PlayButtonSound();
  const auto show_rest = [this](bool) {
    _wrapper_clean->SetActive(false);
    RefreshMails_Received(true);
    // Counts the cleaning as a load of the received list, so a toggle event later in this same
    // frame does not ask for it again.
    _frameCount_GetPlayerMail = engine().clock.frame;
  };
  WebClientController::ClearMailBox(_toggle_get_all_item->IsOn(), _toggle_delete_got_item->IsOn(),
                                    _toggle_delete_notice_event->IsOn(), Bind(this, show_rest));
}
