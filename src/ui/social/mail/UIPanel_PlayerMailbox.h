#pragma once
#include "ui/framework/UIPanel_Base.h"

class UIMailItem;
class UIReadMail;
class UIWriteMail;
struct DBGame_tb_mail;

// The letters that the hero and the account have received, and those that the hero has sent. It also holds the views
// in which one is read and written.
class UIPanel_PlayerMailbox final : public UIPanel_Base {
 public:
  // Opens the mailbox on a letter to `receiver`. When that is sent or given up, the player is back where he was.
  static void WriteTo(std::string receiver, std::string title = {}, std::string contents = {});

  void Show() override;
  Task<bool> HideByBackButton() override;
  bool HeedsBackInLessons() const override { return IsReading(); }
  // Whether a letter is open, which no lesson closes.
  bool IsReading() const;
  // Opens the writer with these texts in it. Call it after Show.
  void OpenSendMail(std::string receiver, std::string title, std::string contents, bool close_to_write_finished);

  void OnChange_Toggles();
  void OnClick_ReceivedMails();
  void OnClick_SendedMails();
  void OnClick_SendMail();
  void OnClick_OpenCleanerWindow();
  // Takes and deletes as the three toggles say.
  void OnClick_Clean();
  void OnClick_CloseCleanWindow(bool isSound = true);
  void OnBtnClose(bool isSound = true);

  bool pIsBackButton() const { return _isBackButton; }
  void pIsBackButton(bool takes_back_key) { _isBackButton = takes_back_key; }

  // Lessons point at these, and keep the back key away.
  Ref<SceneObject> _go_get_all_items, _go_close;
  Ref<Toggle> _toggle_get_all_item, _toggle_delete_got_item, _toggle_delete_notice_event;
  bool _isBackButton = true;

  void ListFields(engine::FieldList& fields) override;

 private:
  using Mail = std::shared_ptr<DBGame_tb_mail>;

  void ShowList(const ListView& list);
  void ShowCount(ListView& list, size_t count, bool resetPos);
  void RefreshMails_Received(bool resetPos);
  void RefreshMails_Sended();
  void ReloadSendedIfShown();
  void OnClick_MailItem_Received(UIMailItem& row);
  void OnClick_MailItem_Sended(UIMailItem& row);
  void SetReadMail(const Mail& mail);
  void SetRead_SendedMail(const Mail& mail);
  void TakeAttachments(const Mail& mail);
  void DeleteReceivedMail(const Mail& mail);
  void DeleteSendedPlayerMail(const Mail& mail);
  void ShowWriter();

  Ref<Toggle> _received_mails, _sended_mails;
  Ref<ListView> _listView_received, _listView_sended;
  Ref<SceneObject> _no_items, _wrapper_clean;
  Ref<UIReadMail> _readmail;
  Ref<UIWriteMail> _writemail;
  // The frames in which the lists were last asked for.
  uint64_t _frameCount_GetPlayerMail = 0, _frameCount_GetPlayerSendedMail = 0;
};
