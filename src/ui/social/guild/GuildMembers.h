#pragma once
#include "ui/social/guild/GuildView.h"

struct DBGame_tb_guild_member;

// A member in the list, or somebody who asks to become one.
class UIGuildMemberItem final : public Component {
 public:
  void Refresh(int32_t number, std::shared_ptr<DBGame_tb_guild_member> member);
  void OnClick_Item();

  FIELDS(Component, _text_no, _text_name, _text_grade, _text_guild_point, _text_date, _applicant)

 private:
  Ref<Text> _text_no, _text_name, _text_grade, _text_guild_point, _text_date;
  Ref<SceneObject> _applicant;  // the mark of one
  std::shared_ptr<DBGame_tb_guild_member> _member;
};

// The members of the hero's guild by rank, after those who ask to join.
class UIGuildMemberList final : public GuildView {
 public:
  void Refresh();
  void OnClick_RejectAll();

  FIELDS(GuildView, _row, _reject_all)

 private:
  Ref<SceneObject> _row;  // a template
  Ref<SceneObject> _reject_all;
};

// One member, and what the hero's rank allows to be done about him. It lies over the list.
class UIGuildMemberInfo final : public OwnGuildView {
 public:
  void Refresh(int32_t player_id);

  void OnClick_RequestFriend();
  void OnClick_OpenSendMail();
  void OnClick_ChangeGrade();
  void OnClick_ChangeMemberGrade();
  void OnClick_Cancel_ChangeMemberGrade();
  void OnClick_Kick();
  void OnClick_JoinApply();
  void OnClick_JoinReject();

  FIELDS(OwnGuildView, _text_name, _text_level, _text_grade, _text_guild_point, _text_date, _btn_request_friend,
         _btn_send_mail, _btn_change_grade, _btn_kick, _btn_join_apply, _btn_join_reject, _wrapper_change_member_grade,
         _member_name_grade, _toggles_grade)

 private:
  void UpdateButtons();
  void ChangeMemberGrade(int32_t grade);
  // Takes the member out of the guild's record if he does not stay, and goes back to the list.
  void Settle(bool stays);

  Ref<Text> _text_name, _text_level, _text_grade, _text_guild_point, _text_date;
  Ref<SceneObject> _btn_request_friend, _btn_send_mail, _btn_change_grade, _btn_kick, _btn_join_apply, _btn_join_reject;
  Ref<SceneObject> _wrapper_change_member_grade;
  Ref<Text> _member_name_grade;
  std::vector<Ref<Toggle>> _toggles_grade;
  std::vector<int32_t> _toggles_grade_index;  // the grade behind each toggle in use
  std::shared_ptr<DBGame_tb_guild_member> _member;
};
