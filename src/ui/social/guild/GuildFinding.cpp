/*
 * Lets a hero look for a guild or found one. The list pages through all guilds: LoadGuildList
 * takes a page from memory or from the server, TakePage stores it, and ShowGuilds hands its guilds
 * to the rows, which is also where search results end. The founding form cleans its texts as they
 * are submitted, checks the conditions in OnClick_Make and goes on to Celebrate once the server
 * agrees. Moves to other guild views are asked for through Ask.
 */
#include "ui/social/guild/GuildFinding.h"

#include "core/Handler.h"
#include "core/time/SecondsSinceStart.h"
#include "data/PlayedHero.h"
#include "game/commands/social/GuildCommands.h"
#include "game/realtime/QvClient.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildListItem);
REGISTER_COMPONENT(UIGuildListAll);
REGISTER_COMPONENT(UIGuildMake);
OPERATIONS(UIGuildListItem, OnClick_JoinRequest);
OPERATIONS(UIGuildListAll, OnClick_ListInit, OnClick_PrevPage, OnClick_NextPage, OnClick_OpenFindGuild,
           OnClick_CloseFindGuild, OnClick_FindGuild, OnClick_MakeGuild);
OPERATIONS(UIGuildMake, OnSubmit_GuildName, OnSubmit_GuildIntro, OnClick_Mark0, OnClick_Mark1, OnClick_Mark2,
           OnToggle_Open, OnToggle_AutoJoin, OnClick_Make);

static constexpr size_t kShortestGuildName = 2, kLongestGuildName = 16;
// Serves both as the step between offsets and as the measure of a full page, so it must match what
// the server sends at a time. With a larger value here every page would look like the last.
static constexpr int32_t kGuildsOnPage = 10;

// ---- A row ----

void UIGuildListItem::Init(std::shared_ptr<DBGame_tb_guild> guild) {
  _dBGame_tb_guild = std::move(guild);
  Refresh();
}

void UIGuildListItem::Refresh() {
  // The list refreshes its rows whenever it is enabled, even those that have not been given a
  // guild yet.
  if (!_dBGame_tb_guild) return;
  const DBGame_tb_guild& guild = *_dBGame_tb_guild;
  _text_guild_name->SetText(
      engine::Format("{0} ({1}/{2})", Shown(guild.guild_name), guild.guild_member_count, guild.guild_member_count_max));
  _text_master_name->SetText(guild.guild_master_level < 1
                                 ? TableManager::GetString(256002 /* Closed */)
                                 : engine::Format("<color=#ffcc00><size=16>LV.{0}</size></color>\n{1}",
                                                  guild.guild_master_level, Shown(guild.guild_master_name)));
  // Two levels make a star: level 7 gives 3, so the first three light up and the count is used up
  // for the rest.
  int32_t stars = guild.guild_level / 2;
  for (const auto& star : _stars) star->SetActive(stars-- > 0);
  // Joining is offered only to a hero without a guild, and only where open_guild is 1.
  _btn_join->SetActive(!OwnGuild() && guild.open_guild == 1);
}

void UIGuildListItem::OnClick_JoinRequest() {
  PlayButtonSound();
  Ask(GuildCommand::GotoGuildInfo, _dBGame_tb_guild->id);
}

// ---- The list ----

void UIGuildListAll::OnEnabled() {
  _find_wrapper->SetActive(false);
  // The rows are refreshed by hand because LoadGuildList(1) returns early if page 1 is the current
  // one, which would leave old join buttons.
  for (const auto& row : _rows) row->Refresh();  // the hero may have joined or left
  LoadGuildList(1);
}

void UIGuildListAll::LoadGuildList(int32_t page) {
  _btn_register_new->SetActive(!OwnGuild());
  // The page buttons may ask for one too many: 0 becomes 1, and a page past the known end becomes
  // the last. The check below then finds nothing new to load.
  page = std::clamp(page, 1, _max_page);
  // _cur_page is set before the call goes out, so that TakePage can tell whether the answer is
  // still wanted.
  if (std::exchange(_cur_page, page) == page) return;
  _text_current_page->SetText(std::to_string(page));
  // Both maps are filled together, so a page found in one has its time in the other.
  if (_guilddata.contains(page) && SecondsSinceStart() < _guild_refresh_time[page]) return ShowGuilds(_guilddata[page]);
  // The server counts guilds from 0, so page 3 starts at 20.
  WebClientController::Guild_GetAll((page - 1) * kGuildsOnPage, "", "", SQLOrderDirection::TRUE,
                                    Bind(this, [this, page](const std::optional<GuildList>& guilds) {
                                      if (guilds) TakePage(page, *guilds);
                                    }));
}

void UIGuildListAll::TakePage(int32_t page, const GuildList& guilds) {
  constexpr double kFreshSeconds = 60;
  // Only full pages are kept. If page 4 brings 3 guilds it becomes the last page, and it is asked
  // for again on every visit. With exactly 30 guilds the end shows only when page 4 comes back
  // empty.
  if (std::ssize(guilds) >= kGuildsOnPage) {
    _guilddata[page] = guilds;
    _guild_refresh_time[page] = SecondsSinceStart() + kFreshSeconds;
  } else {
    _max_page = std::min(_max_page, page);
  }
  // The answer for a page the player has already left is remembered but not drawn.
  if (page == _cur_page) ShowGuilds(guilds);
}

void UIGuildListAll::ShowGuilds(const GuildList& guilds) {
  _btn_previous->interactable = _cur_page > 1;
  _btn_next->interactable = _cur_page < _max_page;
  for (size_t i = 0; i < _rows.size(); ++i) {
    // Rows without a guild are hidden, and guilds beyond the number of rows are not shown.
    ShowPart(_rows[i], i < guilds.size());
    if (i < guilds.size()) _rows[i]->Init(guilds[i]);
  }
  _no_guilds->SetActive(guilds.empty());
}

void UIGuildListAll::ForceLoadGuildList() {
  // No page has the number 0, so LoadGuildList does not take page 1 for the current one. This also
  // leads back from search results. A kept page that is still fresh is used here too.
  _cur_page = 0;
  LoadGuildList(1);
}

void UIGuildListAll::OnClick_ListInit() {
  PlayButtonSound();
  ForceLoadGuildList();
}

void UIGuildListAll::OnClick_PrevPage() {
  PlayButtonSound();
  LoadGuildList(_cur_page - 1);
}

void UIGuildListAll::OnClick_NextPage() {
  PlayButtonSound();
  LoadGuildList(_cur_page + 1);
}

void UIGuildListAll::OnClick_OpenFindGuild() {
  PlayButtonSound();
  _find_wrapper->SetActive(true);
}

void UIGuildListAll::OnClick_CloseFindGuild() {
  PlayButtonSound();
  _find_wrapper->SetActive(false);
}

// What is found is no page: it is neither kept, nor does it tell where the list ends.
void UIGuildListAll::OnClick_FindGuild() {
  OnClick_CloseFindGuild();
  const std::string name = Cut(Utils::ReplaceWrongCharacter(_input_find->GetText()), kLongestGuildName);
  if (engine::TextLength(name) < kShortestGuildName) return Tell(2202 /* Please enter at least 2 characters */);
  // _cur_page stays as it was, so the page buttons go on from the page shown before the search.
  WebClientController::Guild_GetAll(-1, name, "", SQLOrderDirection::TRUE,
                                    Bind(this, [this](const std::optional<GuildList>& found) {
                                      if (found) ShowGuilds(*found);
                                    }));
}

void UIGuildListAll::OnClick_MakeGuild() {
  PlayButtonSound();
  OwnGuild() ? Tell(kInGuildAlready) : Ask(GuildCommand::GotoMake);
}

// ---- Founding ----

void UIGuildMake::OnSubmit_GuildName() { Keep(*_input_guild_name, CleanGuildName(_input_guild_name->GetText())); }

void UIGuildMake::OnSubmit_GuildIntro() {
  Keep(*_input_guild_intro, Utils::PlainSigns(Utils::CleanWords(_input_guild_intro->GetText())));
}

void UIGuildMake::Keep(TextInput& input, const std::string& clean) {
  // A copy is needed, since SetText replaces the content of the field.
  const std::string typed(engine::Trim(input.GetText()));
  input.SetText(clean);
  // The second comparison repeats the cleaning of signs alone. If that already explains the
  // difference, no words were lost and the player is told nothing.
  if (clean != typed && clean != Utils::PlainSigns(Utils::ReplaceSpecialCharacter(typed)))
    Tell(2203 /* Some words have been taken out */);
}

void UIGuildMake::OnToggle_Open() {
  PlayButtonSound();
  if (!_toggle_is_open->IsOn()) Tell(2009 /* Nobody can ask to join now */);
}

void UIGuildMake::OnToggle_AutoJoin() {
  PlayButtonSound();
  if (_toggle_auto_join->IsOn()) Tell(2008 /* Whoever asks will be taken in at once */);
}

void UIGuildMake::OnClick_Make() {
  constexpr int32_t kFoundersLevel = 30;
  constexpr size_t kLongestIntroduction = 128;
  PlayButtonSound();
  // The checks run in order and the first that fails ends the attempt. Level 30 is enough, as are
  // names of 2 and of 16 characters.
  const size_t name_length = engine::TextLength(_input_guild_name->GetText());
  const size_t intro_length = engine::TextLength(_input_guild_intro->GetText());
  if (OwnGuild()) return Tell(kInGuildAlready);
  if (PlayedLevel() < kFoundersLevel) return Tell(433 /* Your level is too low */);
  if (name_length < kShortestGuildName) return TellInBox(1018 /* A name needs at least 2 characters */);
  if (name_length > kLongestGuildName) return TellInBox(1023 /* A name has 16 characters at most */);
  if (intro_length == 0 || intro_length > kLongestIntroduction) return TellInBox(2007 /* 1 to 128 characters */);

  const std::string name = CleanGuildName(_input_guild_name->GetText());
  WebClientController::Guild_Register(name, Utils::CleanWords(_input_guild_intro->GetText()), _mark0, _mark1, _mark2,
                                      _toggle_is_open->IsOn(), _toggle_auto_join->IsOn(),
                                      Bind(this, [this, name](bool is_founded) {
                                        // Celebrate reads the guild's id through the hero's
                                        // guild_info, so the guild must be there as well as the
                                        // server's consent. The name is captured by copy because
                                        // the field may change meanwhile.
                                        if (is_founded && OwnGuild()) Celebrate(name);
                                      }));
}

void UIGuildMake::Celebrate(const std::string& guild_name) {
  const DBGame_tb_player& hero = TheHero();
  // Either button closes the form. Confirming opens the new guild's page, the other leads to the
  // list.
  const auto go_on = [this, guild_id = hero.guild_info->guild->id](bool wants_to_see_it) {
    Ask(wants_to_see_it ? GuildCommand::GotoGuildInfo : GuildCommand::GotoList, guild_id, true);
    object().SetActive(false);
  };
  UIManager::Instance()->ShowMessageBox(
      TableManager::GetString(2204 /* {0} has been founded! Long live {1}! */, Shown(guild_name), Shown(hero.name)),
      EMessageBoxType::ConfirmCancel, Bind(this, go_on), TableManager::GetString(2205 /* Take me there */),
      TableManager::GetString(2171 /* Wait */));
  // The news goes out without regard to the answer in the box. The realtime part is left out if
  // there is no client.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerGuildChanged(hero.guild_info));
  if (QvClient* realtime = QvClient::Instance()) {
    realtime->PlayerEvent_ChangeGuildName(hero.id, guild_name);
    realtime->JoinGuildChannel();
  }
}
