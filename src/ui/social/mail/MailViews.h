#pragma once
#include "ui/items/cells/UIBaseItemSlot.h"

struct DBGame_tb_mail;

// The title and the text of a letter, ready for a label. Players write them out; the game's own letters name them by
// number, and come in the player's language.
std::string MailTitle(const DBGame_tb_mail& mail);
std::string MailMessage(const DBGame_tb_mail& mail);

// A letter in a list.
class UIMailItem final : public Component {
 public:
  void Refresh();
  void OnClick();

  std::shared_ptr<DBGame_tb_mail> mail;
  std::function<void(UIMailItem&)> eventClick;

  FIELDS(Component, _icons, _icon_letter, _title, _sender_receiver, _date, _unread)

 private:
  void ShowAttachments();

  std::vector<Ref<UIBaseItemSlot>> _icons;  // the last is for the main attachment
  Ref<Image> _icon_letter;                  // stands in for that where there is none
  Ref<Text> _title, _sender_receiver, _date;
  Ref<SceneObject> _unread;
};

// An attachment of the letter that is being read.
class UIReadMailReward final : public Component {
 public:
  Ref<Image> _img_icon_back, _img_icon;
  Ref<Text> _text_count, _text_item_name;
  FIELDS(Component, _img_icon_back, _img_icon, _text_count, _text_item_name)
};

// One letter on its sheet, with its attachments and what can be done with it.
class UIReadMail final : public Component {
 public:
  using Mail = std::shared_ptr<DBGame_tb_mail>;

  void ShowReceivedMail(Mail mail, bool disable_reply);
  void Refresh();

  void OnClick_Close(bool isSound = true);
  void OnClick_Get_Reward();
  void OnClick_Reply();
  void OnClick_Delete();

  std::function<void(const Mail&)> eventReply, eventDelete, eventGetReward;

  FIELDS(Component, _scrollrect, _title, _sender, _date, _message, _wrapper_rewards, _rewards, _btn_get_rewards,
         _btn_reply, _btn_delete)

 private:
  // False when it has none.
  bool ShowAttachments();

  Ref<ScrollView> _scrollrect;
  Ref<Text> _title, _sender, _date, _message;
  Ref<SceneObject> _wrapper_rewards, _btn_get_rewards, _btn_reply, _btn_delete;
  std::vector<Ref<UIReadMailReward>> _rewards;
  Mail _received_mail;
  bool _disable_reply = false;
};

// The sheet on which the player writes to one or more heroes. A letter that could not be sent stays on it.
class UIWriteMail final : public Component {
 public:
  void ShowWriteMail(std::string receiver, std::string title, std::string contents);
  // Begins an answer to that letter; without one, an empty sheet.
  void ShowWriteMail(const DBGame_tb_mail* received_mail, std::function<void()> onSended);
  void EnableButtons();

  void OnClick_Send();
  void OnClick_Close(bool isSound = true);

  std::function<void()> eventClosed;

  FIELDS(Component, _title, _receiver, _message)

 private:
  void FlashReceivers();
  void TellOutcome(bool is_sent, const std::string& why_not);

  Ref<TextInput> _title, _receiver, _message;
  std::function<void()> _onSended;
};
