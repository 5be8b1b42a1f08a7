/*
 * Runs the bard's menu: rumours, duels and the way to the guilds. A rumour needs statistics from
 * the server, which are kept for later clicks. A duel passes checks of room, level and lessons,
 * then a question, before the arena is joined. Guild buttons share one path, which loads the guild
 * window, shows it and then turns it to the wanted page.
 */
#include "ui/npc/people/UIPanel_Bard.h"

#include "core/text/HangulHelper.h"
#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/commands/Command.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/party/NetPlayerClient.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/social/guild/Panel_Guild.h"

REGISTER_COMPONENT(UIPanel_Bard);
OPERATIONS(UIPanel_Bard, OnClick_Rumor, OnClick_PVP1vs1, OnClick_Guild_Make, OnClick_Guild_ListAll,
           OnClick_Guild_Information, OnClick_Guild_Config, OnClick_Guild_Member, OnClick_Guild_Board);

void UIPanel_Bard::Show() {
  // Refreshed before showing, since the hero may have joined or left a guild since the last visit.
  RefreshMainMenu();
  UIPanel_NpcMenu::Show();
}

void UIPanel_Bard::RefreshMainMenu() {
  _btn_guild_info->SetActive(TheHero().HasMyGuild());
  _btn_guild_make->SetActive(!TheHero().HasMyGuild());
}

// ---- Rumours ----

void UIPanel_Bard::OnClick_Rumor() {
  NpcSounds::Touch();
  if (_tb_stat_famous) return ShowFamousPlayer();
  WebClientController::LoadStatistics_Famous(Bind(this, [this](std::shared_ptr<DBGame_tb_stats_famous> famous) {
    // If null arrives, the field stays empty and the next click asks the server again.
    _tb_stat_famous = std::move(famous);
    ShowFamousPlayer();
  }));
}

static std::string NameInRumor(const std::string& player_name) {
  // The name is the player's own text, so its markup is escaped before the colour tag goes around
  // it.
  std::string name = engine::EscapeMarkup(player_name);
  // Korean adds "Mr." or "Ms.", and the ending that fits the name's last sound.
  if (TableManager::pLanguageType() == ELanguage::Korean) name = HangulHelper::GetPostString2(name + " 님", true);
  return "<color=#00ccff>" + name + "</color>";
}

void UIPanel_Bard::ShowFamousPlayer() {
  // Without statistics an empty set is used, and when no rumour can be drawn the bard stays
  // silent.
  const auto rumor = DrawRumor(_tb_stat_famous ? *_tb_stat_famous : DBGame_tb_stats_famous(), engine().random);
  if (rumor) NpcTalk(TableManager::GetString(rumor->text, NameInRumor(rumor->player_name)));
}

// ---- Duels ----

void UIPanel_Bard::OnClick_PVP1vs1() {
  constexpr int32_t kLeastLevel = 10;
  NpcSounds::Touch();
  // Being in a room ends it here, before level and lessons are looked at.
  if (const NetPlayerClient& room = NetPlayerClient::Instance(); room._joined_room) {
    if (room._channelType == EChannelType::Arena_1vs1) NpcTalk(709 /* You're already on the list */, ThenMainMenu());
    if (room._channelType == EChannelType::Party) NpcTalk(710 /* Leave your party first */, ThenMainMenu());
    return;
  }
  // Level 9 is turned away, level 10 may go on.
  if (TheHero().stat->level < kLeastLevel) return NpcTalk(711 /* Come back at level 10 */, ThenMainMenu());
  if (!RequireLessons()) return;
  Ask(TableManager::GetString(712 /* Shall I find you an opponent? */), [this](bool yes) {
    // Cleared for either answer, so no earlier custom room carries over into the search.
    NetPlayerClient::Instance()._custom_room_id.clear();
    yes ? NpcTalk(713 /* Then tune your sword! */, [this] { JoinPVP(); }) : ShowMainMenu();
  });
}

// Opponents are found in the league.
void UIPanel_Bard::JoinPVP() {
  NetPlayerClient& room = NetPlayerClient::Instance();
  // Checked again because the hero can have joined a party while the question and the reply were
  // on screen.
  if (room._joined_room && room._channelType == EChannelType::Party) {
    Tell(714 /* Leave your party first. */);
    return ShowMainMenu();
  }
  room.JoinArena1vs1Room();
  Hide();
  OpenPanel(EUIPanelType::Panel_PVPLobby);
}

// ---- Guilds ----

void UIPanel_Bard::OnClick_Guild_Make() {
  OpenGuild(!TheHero().HasMyGuild(), [](auto& window) { window.GoToGuildMake(); });
}

void UIPanel_Bard::OnClick_Guild_ListAll() {
  // Open to everybody, with or without a guild.
  OpenGuild(true, [](auto& window) { window.GoToGuildList(); });
}

void UIPanel_Bard::OnClick_Guild_Information() {
  // The guild's id is read when the window is ready, not at the click.
  OpenGuild(TheHero().HasMyGuild(), [](auto& window) { window.GoToGuildInformation(TheHero().guild_info->guild->id); });
}

void UIPanel_Bard::OnClick_Guild_Config() {
  // Membership is tested first, so the right to manage is only asked of a member.
  OpenGuild(TheHero().HasMyGuild() && TheHero().IsGuildAuth_ManageGuild(),
            [](auto& window) { window.GoToGuildConfig(); });
}

void UIPanel_Bard::OnClick_Guild_Member() {
  OpenGuild(TheHero().HasMyGuild(), [](auto& window) { window.GoToGuildMemberList(); });
}

void UIPanel_Bard::OnClick_Guild_Board() {
  OpenGuild(TheHero().HasMyGuild(), [](auto& window) { window.GoToGuildBoard(); });
}

// If `may` is false, the click is heard but nothing opens and nothing is said.
void UIPanel_Bard::OpenGuild(bool may, GuildView go_to) {
  NpcSounds::Touch();
  if (may) StartRoutine(CoOpenGuild(std::move(go_to)));
}

Task<> UIPanel_Bard::CoOpenGuild(GuildView go_to) {
  const auto window = co_await UIManager::Instance()->GetPanel<Panel_Guild>(EUIPanelType::Panel_Guild);
  if (!window) co_return;
  window->Show();
  // The window is shown before it is sent to a page.
  go_to(*window);
}
