/*
 * Runs the guild's settings screen: a frame with four tabbed pages, of which the first shows the
 * guild's figures and switches. Presses that change something pass through a common check of guild
 * and right before a sheet opens or a request goes out. Once the server has answered, a refresh of
 * the guild's views is asked for, so the figures beneath this screen follow. Refreshing the frame
 * stores pending rights first and then fills the pages.
 */
#include "ui/social/guild/hall/UIGuildConfig.h"

#include "data/PlayedHero.h"
#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildConfig_Basic);
REGISTER_COMPONENT(UIGuildConfig);
OPERATIONS(UIGuildConfig_Basic, OnClick_ChangeIntro, OnClick_ChangeNotice, OnClick_SendMallAll, OnToggle_OpenGuild,
           OnToggle_AutoJoin, OnClick_ChangeGuildMark, OnClick_Member, OnClick_Board);
OPERATIONS(UIGuildConfig, OnClick_OnToggleNavi, OnClick_Exploit);

// The guild's page lies beneath, and shows the same figures and texts.
static void RefreshAllViews() { Ask(GuildCommand::Refresh); }

static void FinishSwitching(bool is_saved) {
  // The refresh follows a failure too, since the switch has already moved by then.
  if (!is_saved) Tell(kSomethingWentWrong);
  RefreshAllViews();
}

// ---- The first page ----

void UIGuildConfig_Basic::Refresh() {
  if (!OwnGuild()) return;
  RefreshButtons();
  RefreshInformation(*OwnGuild());
}

void UIGuildConfig_Basic::RefreshButtons() {
  const DBGame_tb_player& hero = TheHero();
  _btn_change_intro->SetActive(hero.IsGuildAuth_ManageMember());
  _btn_send_mail->SetActive(hero.IsGuildAuth_ManageMember());
  _btn_change_notice->SetActive(hero.IsGuildAuth_ManageCash() || hero.IsGuildAuth_ManageResource());
}

void UIGuildConfig_Basic::RefreshInformation(const DBGame_GuildInfo& own) {
  const DBGame_tb_guild& guild = *own.guild;
  double mean_level = 0;
  int32_t count = 0;
  for (const auto& member : own.members) {
    // Applicants stand in the same list but are no members yet. Levels 10 and 20 beside an
    // applicant of 90 give a mean of 15 and a count of 2.
    if (member->grade == kApplicant) continue;
    mean_level += member->player_level;
    ++count;
  }
  // With no members the mean stays 0 instead of being divided by zero.
  if (count > 0) mean_level /= count;
  // Takes the first deputy in the list; without one the line stays blank.
  const auto deputy = std::ranges::find(own.members, kDeputy, &DBGame_tb_guild_member::grade);

  _text_guild_name->SetText(Shown(guild.guild_name));
  _text_guild_level->SetText(std::to_string(guild.guild_level));
  _text_guild_member_level_avg->SetText(engine::Format("{0:N0}", mean_level));
  _text_guild_member_count->SetText(engine::Format("{0} / {1}", count, guild.guild_member_count_max));
  _text_guild_master->SetText(Shown(guild.guild_master_name));
  _text_guild_submaster->SetText(deputy == own.members.end() ? "" : Shown((*deputy)->player_name));
  _text_guild_regdate->SetText(DayText(guild.regdate));
  _text_guild_point->SetText(engine::Format("{0:N0}", guild.guild_point));
  _text_guild_exp->SetText(engine::Format("{0:N0}", guild.guild_point_used));
  // Set silently, or filling the page would count as a press and send a request.
  _toggle_open_guild->SetOnSilently(guild.open_guild == 1);
  _toggle_auto_join->SetOnSilently(guild.auto_join_apply == 1);
}

bool UIGuildConfig_Basic::PressedByManager() const {
  // Comes before the sound, so a switch that fires before the page is running stays quiet and
  // sends nothing.
  if (!IsRunning()) return false;
  PlayButtonSound();
  if (!RequireGuild()) return false;
  // The guild is checked before the right, so a hero without one gets no notice about rights.
  if (!TheHero().IsGuildAuth_ManageGuild()) Tell(kNoRight);
  return TheHero().IsGuildAuth_ManageGuild();
}

void UIGuildConfig_Basic::OpenWriter(GuildWriter& writer) {
  if (PressedByManager()) writer.Open(RefreshAllViews);
}

void UIGuildConfig_Basic::OnToggle_OpenGuild() {
  if (PressedByManager()) WebClientController::Guild_SetOpenGuild(_toggle_open_guild->IsOn(), FinishSwitching);
}

void UIGuildConfig_Basic::OnToggle_AutoJoin() {
  if (PressedByManager()) WebClientController::Guild_SetAutoJoin(_toggle_auto_join->IsOn(), FinishSwitching);
}

void UIGuildConfig_Basic::OnClick_ChangeGuildMark() {
  PlayButtonSound();
  RequireGuild();
}

// ---- The frame ----

void UIGuildConfig::Refresh() {
  if (!OwnGuild()) return;
  _contents_wrapper_auth->Refresh();  // first: the others show the rights that it may still have to store
  _contents_wrapper_basic->Refresh();
  _contents_wrapper_grade->Refresh();
  _contents_wrapper_buff->Refresh();
}

void UIGuildConfig::OnClick_OnToggleNavi(bool is_on) {
  // The tab being switched off reports as well; skipping it makes one change of tab refresh once.
  if (!is_on) return;
  PlayButtonSound();
  if (!OwnGuild()) return;
  // The order must match _toggles_navi, which needs an entry for each page: at() throws if one is
  // missing.
  const Ref<Component> pages[] = {_contents_wrapper_basic, _contents_wrapper_grade, _contents_wrapper_auth,
                                  _contents_wrapper_buff};
  // Hiding the rights page makes it save its choices, so this loop has to come before the refresh.
  for (size_t i = 0; i < std::size(pages); ++i) ShowPart(pages[i], _toggles_navi.at(i)->IsOn());
  Refresh();
}

void UIGuildConfig::OnClick_Exploit() {
  PlayButtonSound();
  if (RequireGuild()) _pane_write_guild_exploit->Open(RefreshAllViews);
}
