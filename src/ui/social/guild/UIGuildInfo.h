#pragma once
#include "ui/social/guild/GuildView.h"
#include "ui/social/guild/hall/GuildContribution.h"
#include "ui/social/guild/hall/GuildSkills.h"

struct DBGame_tb_guild;

// The page of one guild. The hero's own shows its notice, news and skills, and leads to its other views; any other
// shows its introduction, and can be asked to take the hero in.
class UIGuildInfo final : public GuildView {
 public:
  // Another guild than the hero's is fetched first.
  void Refresh(int32_t guild_id);
  // After a request to join, or its answer.
  void ShowAgain(bool = true);

  void OnClick_Join();
  void OnClick_JoinCancel();
  void OnClick_Leave();
  void OnClick_Config() { GotoSetting(); }
  void OnClick_IsOpenGuild() { GotoSetting(); }
  void OnClick_IsAutoJoin() { GotoSetting(); }
  void OnClick_Modify_Notice() { GotoSetting(); }
  void OnClick_Modify_Intro() { GotoSetting(); }
  void OnClick_Members() { Guilds::AskAsMember(GuildCommand::GotoMemberList); }
  void OnClick_Board() { Guilds::AskAsMember(GuildCommand::GotoBoard); }
  void OnClick_GuildSupplydepot() { Guilds::AskAsMember(GuildCommand::GotoSupplydepot); }
  void OnClick_PlusCash() { Guilds::AskAsMember(GuildCommand::Donate); }
  void OnClick_PlusGold() { Guilds::AskAsMember(GuildCommand::Donate); }
  void OnClick_News() { Guilds::AskAsMember(GuildCommand::News); }
  void OnClick_GuildBuff();
  void OnClick_CloseGuildBuff();
  void OnClick_Exploit();

  FIELDS(GuildView, _wrapper, _btn_Join, _btn_Join_cancel, _btn_Leave, _btn_Config, _btn_Member, _btn_Board, _btn_Buff,
         _btn_Supplydepot, _text_guild_name, _text_master, _text_regdate, _text_level, _text_member_count,
         _text_is_open, _text_auto_join, _text_guild_point, _text_guild_point_for_exploit, _text_guild_Exp,
         _pane_write_guild_exploit, _text_subtitle_notice_or_intro, _scrollrect_notice_or_intro, _text_notice_or_intro,
         _text_subtitle_news, _scrollrect_news, _news_line, _guild_buff_wrapper, _guild_buffs)

 private:
  using Guild = std::shared_ptr<DBGame_tb_guild>;

  void RefreshGuild(Guild guild, bool is_own);
  void UpdateFigures();
  void UpdateButtons(bool is_own);
  void UpdateCurrentSkillAndPoint();
  void UpdateNews();
  void FinishLeaving();
  void GotoSetting();

  Ref<SceneObject> _wrapper;  // hidden while a guild is being fetched
  Ref<SceneObject> _btn_Join, _btn_Join_cancel, _btn_Leave, _btn_Config, _btn_Member, _btn_Board, _btn_Buff,
      _btn_Supplydepot;
  Ref<Text> _text_guild_name, _text_master, _text_regdate, _text_level, _text_member_count, _text_is_open,
      _text_auto_join, _text_guild_point, _text_guild_point_for_exploit, _text_guild_Exp;
  Ref<UIGuildConfig_ExploitGuildPoint> _pane_write_guild_exploit;
  Ref<Text> _text_subtitle_notice_or_intro, _text_notice_or_intro, _text_subtitle_news;
  Ref<ScrollView> _scrollrect_notice_or_intro, _scrollrect_news;
  Ref<SceneObject> _news_line;  // a template
  Ref<SceneObject> _guild_buff_wrapper;
  std::vector<Ref<UIGuildBuffItem>> _guild_buffs;
  Guild _guild;
};
