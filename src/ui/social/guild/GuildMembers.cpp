/*
 * Shows the members of the hero's guild and lets him manage them one by one. Applicants sit in the
 * same members list and differ only by the grade kApplicant; otherwise a lower grade number means
 * a higher rank. A click on a row asks for the member's view, whose Refresh looks him up and sets
 * the _member that the other methods use. Once the server has agreed to a removal, the local list
 * is changed first and then GuildCommand::Refresh is asked for.
 */
#include "ui/social/guild/GuildMembers.h"

#include "data/PlayedHero.h"
#include "game/commands/social/FriendCommands.h"
#include "game/commands/social/GuildCommands.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildMemberItem);
REGISTER_COMPONENT(UIGuildMemberList);
REGISTER_COMPONENT(UIGuildMemberInfo);
OPERATIONS(UIGuildMemberItem, OnClick_Item);
OPERATIONS(UIGuildMemberList, OnClick_RejectAll);
OPERATIONS(UIGuildMemberInfo, OnClick_RequestFriend, OnClick_OpenSendMail, OnClick_ChangeGrade,
           OnClick_ChangeMemberGrade, OnClick_Cancel_ChangeMemberGrade, OnClick_Kick, OnClick_JoinApply,
           OnClick_JoinReject);

// ---- The list ----

void UIGuildMemberItem::Refresh(int32_t number, std::shared_ptr<DBGame_tb_guild_member> member) {
  _member = std::move(member);
  _text_no->SetText(std::to_string(number));
  _text_name->SetText(
      engine::Format("<color=#ffcc00>Lv{0}</color> {1}", _member->player_level, Shown(_member->player_name)));
  _text_grade->SetText(GradeName(_member->grade));
  _text_guild_point->SetText(engine::Format("{0:N0}", _member->guild_point));
  _text_date->SetText(DayText(_member->last_login_time));
  // The mark stands in only where the applicants' grade has no name of its own, so that the row
  // does not say it twice.
  _applicant->SetActive(_member->grade == kApplicant && _text_grade->GetText().empty());
}

void UIGuildMemberItem::OnClick_Item() {
  PlayButtonSound();
  if (!OwnGuild()) return Tell(256004 /* You are in no guild */);
  Ask(GuildCommand::GotoMemberInfo, _member->player_id);
}

static std::vector<std::shared_ptr<DBGame_tb_guild_member>> Applicants() {
  // This is a copy, so dropping the others below leaves the guild's own list whole.
  auto members = OwnGuild() ? OwnGuild()->members : std::vector<std::shared_ptr<DBGame_tb_guild_member>>();
  std::erase_if(members, [](const auto& member) { return member->grade != kApplicant; });
  return members;
}

void UIGuildMemberList::Refresh() {
  const DBGame_GuildInfo* guild = RequireGuild();
  if (!guild) return;
  auto members = guild->members;
  // Sorting also works on a copy. Members of equal grade keep the guild's order: grades 3, 1, 3
  // become 1, 3, 3, with the two threes as they stood.
  std::ranges::stable_sort(members, {}, &DBGame_tb_guild_member::grade);
  const auto rows = ShowRows(*_row, members.size());
  for (size_t i = 0; i < rows.size(); ++i)
    rows[i]->GetComponent<UIGuildMemberItem>()->Refresh(static_cast<int32_t>(i + 1), members[i]);
  // One applicant alone can be declined in his own view, so this button needs two, and the right
  // to manage members.
  _reject_all->SetActive(Applicants().size() > 1 && TheHero().IsGuildAuth_ManageMember());
}

// The last answer speaks for all.
void UIGuildMemberList::OnClick_RejectAll() {
  PlayButtonSound();
  // The applicants are fixed when the button is clicked, so the ones declined are those counted in
  // the question. Nothing of this component is captured, so the answers do not depend on it. With
  // no applicants the loop does not run and back() is not reached.
  const auto reject = [asking = Applicants()] {
    for (const auto& member : asking)
      WebClientController::Guild_JoinReject(member, [member, is_last = member == asking.back()](bool is_rejected) {
        // The hero may be without a guild by the time an answer comes, so it is looked up again.
        if (is_rejected && OwnGuild()) std::erase(OwnGuild()->members, member);
        if (!is_last) return;
        Tell(245912 /* You have declined them all */);
        Ask(GuildCommand::Refresh);
      });
  };
  AskThen(TableManager::GetString(245911 /* Decline all {0} requests? */, Applicants().size()), reject);
}

// ---- One member ----

void UIGuildMemberInfo::Refresh(int32_t player_id) {
  _wrapper_change_member_grade->SetActive(false);
  // Clearing first ensures that a member who is no longer found does not leave the previous one in
  // place. In that case the view closes before anything reads _member.
  _member = nullptr;
  if (const DBGame_GuildInfo* guild = OwnGuild())
    for (const auto& member : guild->members)
      if (member->player_id == player_id) _member = member;
  if (!_member) {
    object().SetActive(false);
    return TellInBox(2218 /* That member has left the guild */);
  }
  _text_name->SetText(Shown(_member->player_name));
  _text_level->SetText(std::to_string(_member->player_level));
  const std::string grade = GradeName(_member->grade);
  const bool asks = _member->grade == kApplicant && grade.empty();
  _text_grade->SetText(asks ? TableManager::GetString(245033 /* Asks to join */) : grade);
  _text_guild_point->SetText(engine::Format("{0:N0}", _member->guild_point));
  _text_date->SetText(DayText(_member->last_login_time));
  UpdateButtons();
}

void UIGuildMemberInfo::UpdateButtons() {
  // Towards himself the hero gets no buttons, and neither does he while he is only an applicant.
  const bool is_other = _member->player_id != TheHero().id && OwnGrade() != kApplicant;
  const bool manages = is_other && TheHero().IsGuildAuth_ManageMember();
  for (const auto& button : {_btn_join_apply, _btn_join_reject})
    button->SetActive(manages && _member->grade == kApplicant);
  // Friendship and mail are open towards equals and lower ranks, managing only towards lower ones.
  // For a hero of grade 2 with the right to manage, a member of grade 3 shows all four buttons,
  // one of grade 2 only the first two, and one of grade 1 none.
  for (const auto& button : {_btn_request_friend, _btn_send_mail})
    button->SetActive(is_other && _member->grade >= OwnGrade());
  for (const auto& button : {_btn_change_grade, _btn_kick}) button->SetActive(manages && _member->grade > OwnGrade());
}

void UIGuildMemberInfo::OnClick_RequestFriend() {
  PlayButtonSound();
  WebClientController::Friend_Request(_member->player_name);
}

void UIGuildMemberInfo::OnClick_OpenSendMail() {
  PlayButtonSound();
  UIPanel_PlayerMailbox::WriteTo(_member->player_name);
}

// ---- Its grade ----

void UIGuildMemberInfo::OnClick_ChangeGrade() {
  PlayButtonSound();
  const DBGame_GuildInfo* guild = RequireGuild();
  if (!guild) return;
  _wrapper_change_member_grade->SetActive(true);
  _member_name_grade->SetText(engine::Format("{0} ({1})", Shown(_member->player_name), GradeName(_member->grade)));
  // Position i in this list is the grade behind toggle i. It is rebuilt at each opening, as the
  // grades come from the guild.
  _toggles_grade_index.clear();
  for (const auto& named : guild->grade)
    if (named->guild_grade != kApplicant) _toggles_grade_index.push_back(named->guild_grade);
  for (size_t i = 0; i < _toggles_grade.size(); ++i) {
    Toggle& toggle = *_toggles_grade[i];
    // kApplicant stands for "no grade" here, as it was left out above. With 4 grades and 6 toggles
    // the last two are hidden.
    const int32_t grade = i < _toggles_grade_index.size() ? _toggles_grade_index[i] : kApplicant;
    toggle.object().SetActive(grade != kApplicant);
    toggle.SetOnSilently(grade == _member->grade);
    // Nobody can hand out his own grade or a higher one.
    toggle.interactable = grade > OwnGrade();
    Text& label = *toggle.object().GetComponentInChildren<Text>(true);
    label.SetText(GradeName(grade));
    label.color = toggle.interactable ? kPlain : kFaded;
  }
}

void UIGuildMemberInfo::OnClick_Cancel_ChangeMemberGrade() {
  PlayButtonSound();
  _wrapper_change_member_grade->SetActive(false);
}

void UIGuildMemberInfo::OnClick_ChangeMemberGrade() {
  PlayButtonSound();
  const auto on = std::ranges::find_if(_toggles_grade, [](const auto& toggle) { return toggle->IsOn(); });
  const auto index = static_cast<size_t>(on - _toggles_grade.begin());
  // If no toggle is on, the index equals the number of toggles, so this must be checked before the
  // lookup.
  if (on == _toggles_grade.end() || index >= _toggles_grade_index.size()) return;
  const int32_t chosen = _toggles_grade_index[index];
  if (chosen == _member->grade) return;
  // Ranks below deputy are given at once. For kDeputy and anything above it the player is asked
  // first.
  if (chosen > kDeputy) return ChangeMemberGrade(chosen);
  AskThen(TableManager::GetString(2220 /* Make this member {0}? */, GradeName(chosen)),
          Bind(this, [this, chosen] { ChangeMemberGrade(chosen); }));
}

void UIGuildMemberInfo::ChangeMemberGrade(int32_t grade) {
  const auto show = [this, player_id = _member->player_id](bool is_changed) {
    if (!is_changed) return;
    // Refresh looks the member up anew and also closes the choice of grades. After a refusal that
    // choice stays open.
    Refresh(player_id);
    Ask(GuildCommand::Refresh);
  };
  WebClientController::GuildInfo_ChangeMemberGrade(_member, grade, Bind(this, show));
}

// ---- Its place in the guild ----

void UIGuildMemberInfo::Settle(bool stays) {
  // Members are matched by player_id, not by pointer. _member shares ownership of the record, so
  // it can still be read while its entry is erased.
  if (DBGame_GuildInfo* guild = OwnGuild(); guild && !stays)
    std::erase_if(guild->members, [this](const auto& member) { return member->player_id == _member->player_id; });
  Ask(GuildCommand::Refresh);
  object().SetActive(false);
}

void UIGuildMemberInfo::OnClick_Kick() {
  PlayButtonSound();
  const auto settle = Bind(this, [this](bool is_gone) {
    if (is_gone) Settle(false);
  });
  AskThen(TableManager::GetString(2219 /* Send {0} away? */, Shown(_member->player_name)),
          [member = _member, settle] { WebClientController::Guild_Kick(member, settle); });
}

void UIGuildMemberInfo::OnClick_JoinApply() {
  PlayButtonSound();
  constexpr int32_t kGuildIsFull = -1;
  const auto settle = [this](int32_t code) {
    // A full guild leaves both the applicant and the view in place. Code 1 keeps him as a member;
    // with any other code he is taken off the list.
    code == kGuildIsFull ? Tell(2192 /* This guild is full */) : Settle(code == 1);
  };
  WebClientController::Guild_JoinApply(_member, Bind(this, settle));
}

void UIGuildMemberInfo::OnClick_JoinReject() {
  PlayButtonSound();
  const auto settle = [this](bool is_rejected) {
    // After a failure the member is looked up again: if he is still listed the view is redrawn,
    // otherwise it closes with a message. The id is passed by value, so it outlasts the reset of
    // _member in Refresh.
    is_rejected ? Settle(false) : Refresh(_member->player_id);  // who has thought better of it is gone
  };
  WebClientController::Guild_JoinReject(_member, Bind(this, settle));
}
