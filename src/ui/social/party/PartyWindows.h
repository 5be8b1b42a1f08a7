#pragma once
#include "game/party/NetPlayerClient.h"
#include "ui/framework/Widgets.h"

struct Party;

// Tells whether the hero is old enough for a party; if not, the player is told so.
bool MayJoinParties();

// An open party in the list.
class UIPartyListItem final : public Component {
 public:
  void Refresh(const Party& party);
  void SetFull(bool is_full);
  void OnClick_Item();

  FIELDS(Component, _image_full, _image_normal, _text_title, _text_master_name, _text_count)

 private:
  Ref<SceneObject> _image_full, _image_normal;
  Ref<Text> _text_title, _text_master_name, _text_count;
  std::string _room_id, _master_name;
  int32_t _master_level = 0;
  bool _is_open = false;
};

// What a party is called and whom it takes.
class PartyForm final : public Component {
 public:
  // 0 while no size is chosen.
  int32_t MaxPlayers() const { return _max_user_2->IsOn() ? 2 : _max_user_3->IsOn() ? 3 : 0; }
  // Cuts what is too long, and says so.
  void LimitLengths();
  void TellWhoMayAsk() const;

  Ref<TextInput> _party_name, _party_password;
  Ref<Toggle> _max_user_2, _max_user_3, _receive_joinrequestmsg;

  FIELDS(Component, _party_name, _party_password, _max_user_2, _max_user_3, _receive_joinrequestmsg)
};

// Where a party is made.
class UIPartyCreateWindow final : public Component {
 public:
  static std::string GeneratePartyName();

  void OnClick_ChangePartyName();
  void CheckInputFields();
  void OnToggle_UsePassword();
  void OnToggle_ReceiveJoinRequest() { _form->TellWhoMayAsk(); }
  void OnClick_MakeParty();

  std::function<void(UIPartyCreateWindow&)> _eventMakeParty;  // called once
  Ref<PartyForm> _form;
  Ref<Toggle> _use_password;

  void OnStarted() override;
  FIELDS(Component, _form, _use_password)
};

// The place of one member of the hero's party.
class UIPartyMember final : public Component {
 public:
  using Member = std::shared_ptr<NetPlayerClient::Member>;

  // None frees and hides it.
  void Hold(Member member);
  const Member& Held() const { return _netPlayerMember; }
  void Refresh();

  void OnClick_Mandate();
  void OnClick_Kickout();

  FIELDS(Component, _text_name, _imgIndex, _imgLeader, _btnMandate, _btnKick)

 private:
  void WriteName();

  Ref<Text> _text_name;
  std::vector<Ref<SceneObject>> _imgIndex;
  Ref<SceneObject> _imgLeader;
  Ref<Button> _btnMandate, _btnKick;  // only the leader's window has them
  Member _netPlayerMember;
  std::string _name;  // as it is written
};

// The hero's party as its members see it.
class UIPartyMemberWindow : public Component {
 public:
  virtual void UpdateWindow() { UpdateMembers(); }
  // Keeps the places in step with the room's members.
  void UpdateMembers();
  void OnClick_Leave();

  std::function<void()> _eventLeaveParty;  // called once

  FIELDS(Component, _party_members)

 protected:
  virtual void Leave();

 private:
  std::vector<Ref<UIPartyMember>> _party_members;
};

// The same as its leader sees it, who can also change its name, password and size.
class UIPartyManageWindow final : public UIPartyMemberWindow {
 public:
  void UpdateWindow() override;

  void CheckInputFields();
  void OnToggleMaxPlayer();
  void OnToggle_ReceiveJoinRequest();
  void OnClick_ModifyOK();
  void OnClick_ModifyCancel() { UpdateWindow(); }

  FIELDS(UIPartyMemberWindow, _form, _btns_modify_wrapper)

 private:
  void Leave() override;

  Ref<PartyForm> _form;
  Ref<SceneObject> _btns_modify_wrapper;  // shows while there is something to save
};
