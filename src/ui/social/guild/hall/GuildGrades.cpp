/*
 * Shows the guild's grades with their names and rights, and lets a manager move the lowest grade
 * that holds each right. Both pages build on the sorted list of grades without applicants. A new
 * name is sent as soon as its field is finished, whereas a changed right is first written into the
 * guild's shared record and sent later, in one request for all four. That is why the rights page
 * saves before it reloads its choices.
 */
#include "ui/social/guild/hall/GuildGrades.h"

#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/guild/GuildView.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildGradeItem);
REGISTER_COMPONENT(UIGuildConfig_Grade);
REGISTER_COMPONENT(UIGuildAuthItem);
REGISTER_COMPONENT(UIGuildConfig_Auth);
OPERATIONS(UIGuildGradeItem, OnEditComplete);
OPERATIONS(UIGuildAuthItem, OnChangedDropdown);

// The grades of members, from the highest rank down.
static std::vector<std::shared_ptr<DBGame_tb_guild_grade>> GradesOfMembers(DBGame_GuildInfo& guild) {
  // This reorders the guild's own list. Applicants are then dropped from a copy, so the record
  // keeps them. A smaller number is a higher rank.
  std::ranges::stable_sort(guild.grade, {}, &DBGame_tb_guild_grade::guild_grade);
  auto grades = guild.grade;
  std::erase_if(grades, [](const auto& grade) { return grade->guild_grade == kApplicant; });
  return grades;
}

// ---- Grades ----

static std::string RightsOfGrade(int32_t grade, const DBGame_tb_guild_config& config) {
  const std::pair<int32_t, int32_t> rights[] = {{config.grade_manage_member, 2319 /* Members */},
                                                {config.grade_manage_resource, 2320 /* Supplies */},
                                                {config.grade_manage_guild, 2321 /* Guild */},
                                                {config.grade_manage_cash, 2322 /* Treasury */}};
  std::string summary;
  // A right belongs to its configured grade and to those above it. With Members at 3, Supplies at
  // 2 and the other two at 1, grade 2 reads "Members, Supplies".
  for (const auto& [lowest_grade, text] : rights)
    if (lowest_grade >= grade) summary += (summary.empty() ? "" : ", ") + TableManager::GetString(text);
  return summary;
}

void UIGuildGradeItem::Refresh(std::shared_ptr<DBGame_tb_guild_grade> grade, const DBGame_tb_guild_config& config) {
  _item = std::move(grade);
  std::string title = std::to_string(_item->guild_grade);
  if (_item->guild_grade == config.manager_grade) title += TableManager::GetString(2317 /* : Master */);
  if (_item->guild_grade == config.submanger_grade) title += TableManager::GetString(2318 /* : Deputy */);
  _text_grade->SetText(title);
  _text_count->SetText(RightsOfGrade(_item->guild_grade, config));
  // A field that is being typed in is left alone, or a refresh would wipe the unfinished name.
  if (!_input_grade_name->IsFocused()) _input_grade_name->SetText(_item->guild_grade_name);
}

void UIGuildGradeItem::OnEditComplete() {
  // The cleaned name goes into the record and back into the field before it is sent, so all three
  // agree.
  _item->guild_grade_name = Utils::ReplaceCursedText(Utils::ReplaceCursedName(_input_grade_name->GetText()));
  _input_grade_name->SetText(_item->guild_grade_name);
  WebClientController::Guild_SetGradeName(_item->id, _item->guild_grade, _item->guild_grade_name);
  Ask(GuildCommand::Refresh);
}

void UIGuildConfig_Grade::Refresh() {
  DBGame_GuildInfo* guild = OwnGuild();
  if (!guild) return;
  const auto grades = GradesOfMembers(*guild);
  const auto rows = ShowRows(*_guildGradeItems, grades.size());
  for (size_t i = 0; i < rows.size(); ++i)
    rows[i]->GetComponent<UIGuildGradeItem>()->Refresh(grades[i], *guild->config);
}

// ---- Rights ----

int32_t& UIGuildAuthItem::Configured() const {
  using Config = DBGame_tb_guild_config;
  // Indexed by GuildAuth, so the order must match that enum. The result refers into the guild's
  // record: callers need a guild, and must not keep the reference across a reload.
  static constexpr int32_t Config::*kFields[] = {&Config::grade_manage_guild, &Config::grade_manage_cash,
                                                 &Config::grade_manage_resource, &Config::grade_manage_member};
  return *OwnGuild()->config.*kFields[static_cast<size_t>(_auth)];
}

void UIGuildAuthItem::Refresh(GuildAuth auth) {
  _auth = auth;
  // This drops a pending choice, so TakeChange has to run before a refill.
  _changed = false;
  _selected_grade = Configured();
  _grades.clear();
  std::vector<std::string> options;
  for (const auto& grade : GradesOfMembers(*OwnGuild())) {
    options.push_back(
        TableManager::GetString(256001 /* Rank {0}: {1} */, grade->guild_grade, Shown(grade->guild_grade_name)));
    _grades.push_back(grade->guild_grade);
  }
  _dropdown->SetOptions(std::move(options));
  ShowSelected();
  if (auth == GuildAuth::Manage) _dropdown->interactable = OwnGrade() == kMaster;
}

void UIGuildAuthItem::ShowSelected() {
  const auto selected = std::ranges::find(_grades, _selected_grade);
  // A configured grade that is no longer listed shows the first option, while _selected_grade
  // keeps its real value.
  _dropdown->SetValueSilently(selected == _grades.end() ? 0 : static_cast<int32_t>(selected - _grades.begin()));
}

void UIGuildAuthItem::OnChangedDropdown() {
  const auto option = static_cast<size_t>(_dropdown->Value());
  // For a hero of rank 3, options of rank 1 and 2 are refused and the dropdown jumps back; rank 3
  // and below pass.
  if (!OwnGuild() || option >= _grades.size() || _grades[option] < OwnGrade()) return ShowSelected();
  // The flag stays set once raised: going from 2 to 3 and back to 2 still counts as a change.
  _changed |= _grades[option] != _selected_grade;
  Configured() = _selected_grade = _grades[option];
}

bool UIGuildAuthItem::TakeChange() {
  // The exchange comes first, so the flag is cleared even when the hero has no guild any more.
  if (!std::exchange(_changed, false) || !OwnGuild()) return false;
  Configured() = _selected_grade;  // the record may have been loaded anew since
  return true;
}

void UIGuildConfig_Auth::Refresh() {
  using enum UIGuildAuthItem::GuildAuth;
  Save();
  if (!OwnGuild()) return;
  _manage_guild->Refresh(Manage);
  _manage_cash->Refresh(Cash);
  _manage_resource->Refresh(Resource);
  _manage_member->Refresh(Member);
}

void UIGuildConfig_Auth::Save() {
  bool has_changes = false;
  // The |= does not cut the loop short, so each item gets to write its choice into the record
  // before the single request goes out.
  for (const auto& item : {_manage_guild, _manage_cash, _manage_resource, _manage_member})
    has_changes |= item && item->TakeChange();
  if (has_changes) WebClientController::Guild_SetCofigManageGrade();
}
