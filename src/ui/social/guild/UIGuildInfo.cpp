/*
 * Draws the page of one guild in two forms, as a member sees it or as an outsider does, and
 * carries out joining and leaving. Refresh picks the hero's own record or fetches another, and
 * both ways end in RefreshGuild, which stores the guild in _guild before the Update methods read
 * it. Requests to the server go out after a confirmation, and their answers redraw the page
 * through ShowAgain or FinishLeaving.
 */
#include "ui/social/guild/UIGuildInfo.h"

#include "core/Handler.h"
#include "data/PlayedHero.h"
#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildInfo);
OPERATIONS(UIGuildInfo, OnClick_Join, OnClick_JoinCancel, OnClick_Leave, OnClick_Config, OnClick_IsOpenGuild,
           OnClick_IsAutoJoin, OnClick_Modify_Notice, OnClick_Modify_Intro, OnClick_Members, OnClick_Board,
           OnClick_GuildSupplydepot, OnClick_PlusCash, OnClick_PlusGold, OnClick_News, OnClick_GuildBuff,
           OnClick_CloseGuildBuff, OnClick_Exploit);

// ---- What it shows ----

void UIGuildInfo::Refresh(int32_t guild_id) {
  const DBGame_GuildInfo* own = OwnGuild();
  // The hero's own guild is drawn at once from his record. Since _guild then shares that object,
  // changes made in it show at the next redraw without a fetch.
  if (own && own->guild->id == guild_id) return RefreshGuild(own->guild, true);
  _wrapper->SetActive(false);
  WebClientController::Guild_Get(guild_id, Bind(this, [this](Guild guild) { RefreshGuild(guild, false); }));
}

void UIGuildInfo::RefreshGuild(Guild guild, bool is_own) {
  // Made visible even when no guild came, so that the earlier page, if there is one, reappears
  // behind the notice.
  _wrapper->SetActive(true);
  if (!guild) {
    Tell(2206 /* This guild can't be found */);
    if (!_guild) Close();  // it has no earlier page to go back to
    return;
  }
  // Only a different guild scrolls back to the top; a redraw of the same one leaves the reader's
  // place. The test needs the old _guild, so it precedes the move.
  if (!_guild || _guild->id != guild->id) _scrollrect_notice_or_intro->SetPosition({0, 1});
  _guild = std::move(guild);
  UpdateFigures();
  UpdateButtons(is_own);
  _text_subtitle_notice_or_intro->SetText(TableManager::GetString(is_own ? 2213 /* Notice */ : 2212 /* About us */));
  _text_notice_or_intro->SetText(ShownText(is_own ? _guild->guild_notice : _guild->guild_introduce));
  if (!is_own) _guild_buff_wrapper->SetActive(false);
  ShowPart(_text_subtitle_news, is_own);
  ShowPart(_scrollrect_news, is_own);
  // UpdateNews uses OwnGuild() without a test, so is_own may be true only while the hero has a
  // guild.
  if (!is_own) return;
  UpdateCurrentSkillAndPoint();
  UpdateNews();
}

void UIGuildInfo::UpdateFigures() {
  const DBGame_tb_guild& guild = *_guild;
  _text_guild_name->SetText(Shown(guild.guild_name));
  _text_master->SetText(
      TableManager::GetString(2207 /* Lv. {0} {1} */, guild.guild_master_level, Shown(guild.guild_master_name)));
  _text_regdate->SetText(DayText(guild.regdate));
  _text_level->SetText(std::to_string(guild.guild_level));
  _text_member_count->SetText(engine::Format("{0}/{1}", guild.guild_member_count, guild.guild_member_count_max));
  _text_is_open->SetText(TableManager::GetString(guild.open_guild == 1 ? 2208 /* Open */ : 2210 /* Closed */));
  _text_auto_join->SetText(
      TableManager::GetString(guild.auto_join_apply == 1 ? 2209 /* At once */ : 2211 /* On request */));
  _text_guild_point->SetText(engine::Format("{0:N0}", guild.guild_point));
  _text_guild_Exp->SetText(engine::Format("{0:N0}", guild.guild_point_used));
}

void UIGuildInfo::UpdateButtons(bool is_own) {
  const DBGame_tb_player& hero = TheHero();
  const bool runs_it = hero.IsGuildMaster() || hero.IsGuildAuth_ManageGuild();
  const bool has_asked = hero.IsWaitingApplyJoinGuild(_guild->id);
  for (const auto& button : {_btn_Member, _btn_Board, _btn_Supplydepot, _btn_Leave}) button->SetActive(is_own);
  // On his own guild's page the hero gets one of these two: Config if he runs it, Buff if not.
  _btn_Config->SetActive(is_own && runs_it);
  _btn_Buff->SetActive(is_own && !runs_it);
  // Both join buttons stay hidden from a hero who has a guild, whichever page he looks at.
  // Otherwise an open request decides between them.
  _btn_Join->SetActive(!OwnGuild() && !has_asked);
  _btn_Join_cancel->SetActive(!OwnGuild() && has_asked);
}

void UIGuildInfo::UpdateCurrentSkillAndPoint() {
  _text_guild_point->SetText(engine::Format("{0:N0}", _guild->guild_point));
  _text_guild_point_for_exploit->SetText(engine::Format("{0:N0}", _guild->guild_point));
  ShowGuildSkills(_guild_buffs, {}, {});
}

void UIGuildInfo::UpdateNews() {
  const auto& news = OwnGuild()->news;
  auto entry = news.begin();
  // The entry advances in step with the rows, which relies on ShowRows giving no more rows than
  // there are news.
  for (SceneObject* line : ShowRows(*_news_line, news.size())) {
    line->GetComponent<Text>()->SetText(engine::Format("{0} : {1}", (*entry)->regdate.Format(), (*entry)->GetNews()));
    ++entry;
  }
  _scrollrect_news->SetPosition({0, 1});
}

// ---- Joining and leaving ----

void UIGuildInfo::ShowAgain(bool) {
  // The answer passed in is ignored, as the hero's state decides. If he has been taken in
  // meanwhile, the page changes to the member's form; otherwise the copy already held is drawn
  // again, without a fetch.
  if (!_guild) return;
  const DBGame_GuildInfo* own = OwnGuild();
  const bool is_own = own && own->guild->id == _guild->id;
  RefreshGuild(is_own ? own->guild : _guild, is_own);
}

void UIGuildInfo::OnClick_Join() {
  PlayButtonSound();
  if (OwnGuild()) return Tell(kInGuildAlready);
  if (_guild->guild_member_count >= _guild->guild_member_count_max) return Tell(2214 /* This guild is full */);
  AskThen(TableManager::GetString(2215 /* Ask to join {0}? */, Shown(_guild->guild_name)),
          Bind(this, [this] { WebClientController::Guild_RequestJoin(_guild, Bind(this, &UIGuildInfo::ShowAgain)); }));
}

void UIGuildInfo::OnClick_JoinCancel() {
  PlayButtonSound();
  if (OwnGuild() || !TheHero().IsWaitingApplyJoinGuild(_guild->id)) return;
  AskThen(TableManager::GetString(2216 /* Take back your request? */),
          Bind(this, [this] { WebClientController::Guild_CancelJoin(_guild, Bind(this, &UIGuildInfo::ShowAgain)); }));
}

void UIGuildInfo::OnClick_Leave() {
  PlayButtonSound();
  const auto finish = Bind(this, [this](bool has_left) {
    if (has_left) FinishLeaving();
  });
  const bool leads = _guild->guild_master_id == TheHero().id, is_last = _guild->guild_member_count <= 1;
  // The choice changes only the question; the command sent is the same. A master with a count of 1
  // is asked 245901, with 2 or more 245902.
  const int32_t question = !leads    ? 2217   /* Leave your guild? */
                           : is_last ? 245901 /* You are the last one here */
                                     : 245902 /* Who leads it then */;
  // The guild is captured here, so the request concerns the one on show at the press, even if the
  // page has moved on since.
  AskThen(TableManager::GetString(question),
          [guild = _guild, finish] { WebClientController::Guild_Leave(guild, finish); });
}

// The command tells the game and the other players that the hero has no guild any more.
void UIGuildInfo::FinishLeaving() {
  RefreshBardMenu();
  // Drawn as an outsider's page, it skips UpdateNews, which could not run without a guild.
  RefreshGuild(_guild, false);
  Ask(GuildCommand::ClearBoard);
  // This hides every view, this page included, and brings up the list from its first page.
  Ask(GuildCommand::GotoList, 0, true);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::PlayerUpdateGuildBuff());
}

// ---- For members ----

void UIGuildInfo::GotoSetting() {
  PlayButtonSound();
  // Without a guild the player gets a notice; without the right to manage it, nothing happens.
  if (RequireGuild() && TheHero().IsGuildAuth_ManageGuild()) Ask(GuildCommand::GotoConfig);
}

void UIGuildInfo::OnClick_GuildBuff() {
  PlayButtonSound();
  _guild_buff_wrapper->SetActive(true);
  UpdateCurrentSkillAndPoint();
}

void UIGuildInfo::OnClick_CloseGuildBuff() {
  PlayButtonSound();
  _guild_buff_wrapper->SetActive(false);
}

void UIGuildInfo::OnClick_Exploit() {
  PlayButtonSound();
  // The pane is given the method that rewrites both point labels and the skills, so that it can
  // bring the page up to date.
  if (RequireGuild()) _pane_write_guild_exploit->Open(Bind(this, &UIGuildInfo::UpdateCurrentSkillAndPoint));
}
