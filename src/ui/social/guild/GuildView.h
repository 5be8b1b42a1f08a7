#pragma once
#include "core/Messages.h"
#include "ui/framework/Widgets.h"

struct DBGame_GuildInfo;

using ObserverSystem::Msg::GuildCommand;

// One of the views in the guild window.
class GuildView : public Component {
 public:
  void OnClick_Close();
  // The window closes too if this was its last view.
  void Close();
};

// A view of the hero's own guild. It closes at its start if there is none.
class OwnGuildView : public GuildView {
 public:
  void OnStarted() override;
};

// What the guild's views share.
namespace Guilds {

// A smaller grade is a higher rank.
inline constexpr int32_t kApplicant = 0, kMaster = 1, kDeputy = 2, kNewcomer = 10;
// Texts.
inline constexpr int32_t kNotInGuild = 2200, kInGuildAlready = 2201, kNoRight = 2185;

// The hero's guild; none while it has none, or only asks to join one.
DBGame_GuildInfo* OwnGuild();
// The same, for what the player has asked for: none comes with a notice.
DBGame_GuildInfo* RequireGuild();
// The hero's grade; that of an applicant without a guild.
int32_t OwnGrade();
// What the hero's guild calls a grade, ready for a label; empty if it has no name for it.
std::string GradeName(int32_t grade);

// Asks the window for a step.
void Ask(GuildCommand::GuildCmd step, int32_t id = 0, bool reload_list = false);
// The same after a press on a button that only members may use.
void AskAsMember(GuildCommand::GuildCmd step);
// Lets the bard offer what fits a hero with a guild, or one without.
void RefreshBardMenu();

// Takes out of a name what the server and the filters of bad words would not have.
std::string CleanGuildName(std::string_view typed);

// Writes the seconds that `left` gives into a label, now and every three seconds for as long as `owner` is on show.
void ShowCountdown(Component& owner, Text& label, std::function<int32_t()> left);
void StopCountdown(Component& owner);

}  // namespace Guilds
