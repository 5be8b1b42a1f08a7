/*
 * Shared groundwork for the guild's views: closing a view, finding the hero's guild, and sending
 * steps to the window. Steps go out as GuildCommand broadcasts, which Panel_Guild takes up only
 * between its Show and Hide. The lookups read TheHero() afresh at each call, so they follow a hero
 * who joins or leaves.
 */
#include "ui/social/guild/GuildView.h"

#include "core/Handler.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/npc/people/UIPanel_Bard.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

OPERATIONS(GuildView, OnClick_Close);

void GuildView::OnClick_Close() {
  PlayButtonSound();
  Close();
}

void GuildView::Close() {
  // The view must be inactive before the broadcast, because the window answers None by looking for
  // a view that is still active.
  object().SetActive(false);
  Guilds::Ask(GuildCommand::None);
}

void OwnGuildView::OnStarted() {
  if (!Guilds::OwnGuild()) Close();
}

namespace Guilds {

DBGame_GuildInfo* OwnGuild() {
  if (!TheHero().HasMyGuild()) return nullptr;
  DBGame_GuildInfo& guild = *TheHero().guild_info;
  if (!guild.config) guild.config = std::make_shared<DBGame_tb_guild_config>();  // the reply has left it out
  return &guild;
}

DBGame_GuildInfo* RequireGuild() {
  if (!OwnGuild()) Tell(kNotInGuild);
  return OwnGuild();
}

int32_t OwnGrade() {
  const DBGame_GuildInfo* guild = OwnGuild();
  if (!guild) return kApplicant;
  // A hero missing from the member list counts as an applicant too. That grade, 0, is below
  // kMaster in number but is no rank.
  const auto own = std::ranges::find(guild->members, TheHero().id, &DBGame_tb_guild_member::player_id);
  return own == guild->members.end() ? kApplicant : (*own)->grade;
}

std::string GradeName(int32_t grade) {
  const DBGame_GuildInfo* guild = OwnGuild();
  if (!guild) return {};
  const auto named = std::ranges::find(guild->grade, grade, &DBGame_tb_guild_grade::guild_grade);
  return named == guild->grade.end() ? "" : Shown((*named)->guild_grade_name);
}

void Ask(GuildCommand::GuildCmd step, int32_t id, bool reload_list) {
  ObserverSystem::Handler::Broadcast(GuildCommand(step, id, reload_list));
}

void AskAsMember(GuildCommand::GuildCmd step) {
  PlayButtonSound();
  if (const DBGame_GuildInfo* own = RequireGuild()) Ask(step, own->guild->id);
}

void RefreshBardMenu() {
  UIPanel_Base* menu = UIManager::Instance()->GetShowingPanel(EUIPanelType::Panel_Bard);
  if (auto* bard = dynamic_cast<UIPanel_Bard*>(menu)) bard->RefreshMainMenu();
}

std::string CleanGuildName(std::string_view typed) {
  return Utils::ReplaceCursedText(Utils::ReplaceCursedName(Utils::ReplaceWrongCharacter(typed)));
}

void ShowCountdown(Component& owner, Text& label, std::function<int32_t()> left) {
  constexpr double kInterval = 3;
  // The label is held by reference, so it must outlive the repeated call. With 7 seconds left it
  // gets 7, 4, 1 and then 0, as -2 is raised to 0.
  const auto update = [&label, left] { label.SetText(Utils::GetRemainTimeString_5(std::max(left(), 0))); };
  update();
  StopCountdown(owner);
  if (left() > 0 && owner.object().IsActiveInScene()) owner.CallLater("UpdateRemainTime", kInterval, update, kInterval);
}

void StopCountdown(Component& owner) { owner.CancelCall("UpdateRemainTime"); }

}  // namespace Guilds
