#pragma once
#include "ui/social/guild/GuildView.h"
#include "ui/social/guild/hall/GuildContribution.h"
#include "ui/social/guild/hall/GuildGrades.h"
#include "ui/social/guild/hall/GuildSkills.h"
#include "ui/social/guild/hall/GuildWriters.h"

// The guild's figures, its gate, and the way to its texts. Several rights show a button, but only who may manage the
// guild gets any further.
class UIGuildConfig_Basic final : public Component {
 public:
  void Refresh();

  void OnClick_ChangeIntro() { OpenWriter(*_pane_write_guild_intro); }
  void OnClick_ChangeNotice() { OpenWriter(*_pane_write_guild_notice); }
  void OnClick_SendMallAll() { OpenWriter(*_pane_write_guild_sendmail); }
  void OnToggle_OpenGuild();
  void OnToggle_AutoJoin();
  void OnClick_ChangeGuildMark();
  void OnClick_Member() { Guilds::AskAsMember(GuildCommand::GotoMemberList); }
  void OnClick_Board() { Guilds::AskAsMember(GuildCommand::GotoBoard); }

  FIELDS(Component, _text_guild_name, _text_guild_level, _text_guild_member_level_avg, _text_guild_member_count,
         _text_guild_master, _text_guild_submaster, _text_guild_regdate, _text_guild_point, _text_guild_exp,
         _btn_change_intro, _btn_change_notice, _btn_send_mail, _toggle_open_guild, _toggle_auto_join,
         _pane_write_guild_intro, _pane_write_guild_notice, _pane_write_guild_sendmail)

 private:
  void RefreshButtons();
  void RefreshInformation(const DBGame_GuildInfo& own);
  // Answers a press: false, with a notice, for who may not manage the guild.
  bool PressedByManager() const;
  void OpenWriter(GuildWriter& writer);

  Ref<Text> _text_guild_name, _text_guild_level, _text_guild_member_level_avg, _text_guild_member_count,
      _text_guild_master, _text_guild_submaster, _text_guild_regdate, _text_guild_point, _text_guild_exp;
  Ref<SceneObject> _btn_change_intro, _btn_change_notice, _btn_send_mail;
  Ref<Toggle> _toggle_open_guild, _toggle_auto_join;
  Ref<GuildWriter> _pane_write_guild_intro, _pane_write_guild_notice, _pane_write_guild_sendmail;
};

// Where the guild is run: four pages behind their tabs.
class UIGuildConfig final : public OwnGuildView {
 public:
  void Refresh();
  void OnClick_OnToggleNavi(bool is_on);
  void OnClick_Exploit();

  FIELDS(OwnGuildView, _toggles_navi, _contents_wrapper_basic, _contents_wrapper_grade, _contents_wrapper_auth,
         _contents_wrapper_buff, _pane_write_guild_exploit)

 private:
  std::vector<Ref<Toggle>> _toggles_navi;  // in the order of the pages
  Ref<UIGuildConfig_Basic> _contents_wrapper_basic;
  Ref<UIGuildConfig_Grade> _contents_wrapper_grade;
  Ref<UIGuildConfig_Auth> _contents_wrapper_auth;
  Ref<UIGuildConfig_Buff> _contents_wrapper_buff;
  Ref<UIGuildConfig_ExploitGuildPoint> _pane_write_guild_exploit;
};
