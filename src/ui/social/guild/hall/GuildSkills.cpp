/*
 * Shows the guild's skills in cells, and spends marks to wake or strengthen them. The page hands
 * its two handlers to the cells, a clicked cell passes them on to the popup, and the popup's
 * buttons call them with the skill. The handler asks the player, sends the request and calls
 * `sent`, upon which the popup waits for the web client to fall idle and redraws itself. The
 * answer itself goes back to the page, which refreshes if something has changed. Skills are held
 * as pointers to table rows, so those rows must outlive the widgets.
 */
#include "ui/social/guild/hall/GuildSkills.h"

#include "core/Handler.h"
#include "core/time/TimeUtils.h"
#include "data/lookups/Guild.h"
#include "game/commands/social/GuildCommands.h"
#include "net/http/WebClient.h"
#include "records/Guild.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/guild/GuildView.h"

using namespace Guilds;
using namespace Social;

REGISTER_COMPONENT(UIGuildBuffLevelUpOrActivate);
REGISTER_COMPONENT(UIGuildBuffItem);
REGISTER_COMPONENT(UIGuildConfig_Buff);
OPERATIONS(UIGuildBuffLevelUpOrActivate, OnClick_Activate, OnClick_LevelUp, OnClick_Close);
OPERATIONS(UIGuildBuffItem, OnClick_Item);

// None for a skill that the hero's guild has never woken.
static std::shared_ptr<DBGame_tb_guild_skill> RecordOf(const GuildSkill& skill) {
  const DBGame_GuildInfo* guild = OwnGuild();
  if (!guild) return nullptr;
  // The key of the table row is matched with the skill_id of the guild's record.
  const auto found = std::ranges::find(guild->skills, skill._key, &DBGame_tb_guild_skill::skill_id);
  return found == guild->skills.end() ? nullptr : *found;
}

// ---- The popup ----

void UIGuildBuffLevelUpOrActivate::Refresh(const GuildSkill& skill) {
  // Kept for the buttons and for the redraw after a request, so Refresh must have run before
  // either.
  _skill = &skill;
  const auto record = RecordOf(skill);
  _text_buff_title->SetText(TableManager::GetString(skill._name_key));
  // A skill without a record is described at level 1.
  _text_buff_desc->SetText(GuildSkillText(skill, record ? record->skill_level : 1));
  // A record alone is not enough: one that is no longer valid reads as asleep too.
  _text_buff_remains->SetText(record && record->IsValid() ? Utils::GetRemainTimeString_5(record->remain_sec)
                                                          : TableManager::GetString(2307 /* Asleep */));
  _btn_activate->object().SetActive(eventActivate != nullptr);
  _btn_level_up->object().SetActive(eventLevelUp != nullptr);
}

void UIGuildBuffLevelUpOrActivate::Choose(const GuildSkillAction& action) {
  PlayButtonSound();
  // The second argument becomes `sent`, so the wait begins after the player has agreed and not at
  // the press.
  if (action) action(*_skill, Bind(this, [this] { StartRoutine(CoUpdateGuildInfo()); }));
}

// Shows what has become of the skill once the request is answered.
Task<> UIGuildBuffLevelUpOrActivate::CoUpdateGuildInfo() {
  UIManager::Instance()->ShowWait(true);
  // The client is first asked whether it is idle after this pause, and then until it is.
  co_await engine::RealSeconds(1);
  co_await engine::Until([] { return WebClient::Instance().IsIdle(); });
  // Refresh looks the record up again, so a skill woken for the first time is found here.
  Refresh(*_skill);
  UIManager::Instance()->ShowWait(false);
}

void UIGuildBuffLevelUpOrActivate::OnClick_Close() {
  PlayButtonSound();
  object().SetActive(false);
}

// ---- The cells ----

void UIGuildBuffItem::Refresh(const GuildSkill& skill, std::shared_ptr<DBGame_tb_guild_skill> record) {
  _db_skill_item = &skill;
  _guild_skill = std::move(record);
  const int32_t level = _guild_skill ? _guild_skill->skill_level : 0;
  const bool works = _guild_skill && _guild_skill->IsValid();
  _text_skill_title->SetText(TableManager::GetString(skill._name_key));
  _text_skill_level->SetText(engine::Format("{0} Lv", _guild_skill ? level : 1));
  _text_skill_desc->SetText(GuildSkillText(skill, level));
  _ui_effect->effects.grey = works ? 0 : 1;
  // The countdown reads _guild_skill each time it asks for the seconds, so a valid record must
  // stay in place while it runs.
  if (works) return ShowCountdown(*this, *_text_skill_duration, [this] { return _guild_skill->remain_sec; });
  // A cell can be refilled with a sleeping skill. Without this the old countdown would go on, and
  // could read a record that is gone.
  StopCountdown(*this);
  _text_skill_duration->SetText("");
}

void UIGuildBuffItem::OnClick_Item() {
  PlayButtonSound();
  UIGuildBuffLevelUpOrActivate* popup = _ui_guildBuffLevelUpOrActivate.get();
  if (!popup) return;
  // The handlers go in before Refresh, which shows or hides the two buttons by them.
  popup->eventActivate = _event_clicked;
  popup->eventLevelUp = _event_level_up;
  popup->Refresh(*_db_skill_item);
  popup->object().SetActive(true);
}

void ShowGuildSkills(const std::vector<Ref<UIGuildBuffItem>>& cells, GuildSkillAction activate,
                     GuildSkillAction level_up) {
  // Cells and rows are paired in order. With six cells and four rows the last two cells are
  // hidden; rows beyond the last cell are not shown.
  auto skill = Table_Guild_GuildSkill::_list.begin();
  for (const auto& cell : cells) {
    const bool has_skill = skill != Table_Guild_GuildSkill::_list.end();
    ShowPart(cell, has_skill);
    if (!has_skill) continue;
    const GuildSkill& row = **skill++;
    const auto record = RecordOf(row);
    record ? cell->Refresh(row, record) : cell->Init(row);
    cell->_event_clicked = activate;
    cell->_event_level_up = level_up;
  }
}

// ---- The page ----

void UIGuildConfig_Buff::Refresh() {
  if (!OwnGuild()) return;
  ShowGuildSkills(buffItems, Bind(this, &UIGuildConfig_Buff::OnClick_Item),
                  Bind(this, &UIGuildConfig_Buff::OnClick_LevelUp));
  _text_guild_points->SetText(engine::Format("{0:N0}", OwnGuild()->guild->guild_point));
  // Sent on each refresh that finds a guild, not just after a purchase.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::PlayerUpdateGuildBuff());
}

void UIGuildConfig_Buff::RefreshIf(bool has_changed) {
  if (has_changed) Refresh();
}

void UIGuildConfig_Buff::OnClick_Item(const GuildSkill& skill, std::function<void()> sent) {
  AskThen(TableManager::GetString(2221 /* Spend {0:N0} marks on {1} for {2} days? */, skill._needpoint, skill._name,
                                  skill._duration_day),
          [&skill, sent = std::move(sent), done = Bind(this, &UIGuildConfig_Buff::RefreshIf)] {
            WebClientController::Guild_ActivateSkill(skill, done);
            sent();
          });
}

void UIGuildConfig_Buff::OnClick_LevelUp(const GuildSkill& skill, std::function<void()> sent) {
  const auto record = RecordOf(skill);
  // Any record will do here, even one whose time has run out; without one there is no level to
  // raise.
  if (!record) return Tell(245905 /* Call it down first */);
  if (record->skill_level >= skill._level_max) return Tell(2188 /* This blessing is at its strongest */);
  // The price grows with the present level: 500 a level at level 3 makes 1500. Widening before the
  // product keeps it from overflowing 32 bits.
  const int64_t price = int64_t{skill._levelup_needpoint} * record->skill_level;
  AskThen(TableManager::GetString(2222 /* Spend {0:N0} marks to strengthen {1}? */, price, skill._name) + "\n\n" +
              GuildSkillText(skill, record->skill_level + 1),
          [&skill, sent = std::move(sent), done = Bind(this, &UIGuildConfig_Buff::RefreshIf)] {
            WebClientController::Guild_LevelUpSkill(skill, done);
            sent();
          });
}
