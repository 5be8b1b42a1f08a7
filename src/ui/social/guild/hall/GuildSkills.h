#pragma once
#include "tables/Guild.h"
#include "ui/framework/Widgets.h"

struct DBGame_tb_guild_skill;

using GuildSkill = Table_Guild_GuildSkill::Values;
// Asks the player; after a yes it sends a request, and calls `sent`.
using GuildSkillAction = std::function<void(const GuildSkill&, std::function<void()> sent)>;

// One skill of the hero's guild at length, with the buttons that wake it and raise it.
class UIGuildBuffLevelUpOrActivate final : public Component {
 public:
  void Refresh(const GuildSkill& skill);

  void OnClick_Activate() { Choose(eventActivate); }
  void OnClick_LevelUp() { Choose(eventLevelUp); }
  void OnClick_Close();

  GuildSkillAction eventActivate, eventLevelUp;  // without them it is only looked at

  FIELDS(Component, _text_buff_title, _text_buff_desc, _text_buff_remains, _btn_activate, _btn_level_up)

 private:
  void Choose(const GuildSkillAction& action);
  Task<> CoUpdateGuildInfo();

  Ref<Text> _text_buff_title, _text_buff_desc, _text_buff_remains;
  Ref<Button> _btn_activate, _btn_level_up;
  const GuildSkill* _skill = nullptr;
};

// The cell of a skill, grey while that sleeps.
class UIGuildBuffItem final : public Component {
 public:
  // Shows a skill as the hero's guild has it.
  void Refresh(const GuildSkill& skill, std::shared_ptr<DBGame_tb_guild_skill> record);
  // Shows one that the guild has never woken.
  void Init(const GuildSkill& skill) { Refresh(skill, nullptr); }
  void OnClick_Item();

  GuildSkillAction _event_clicked, _event_level_up;  // handed on to the popup

  FIELDS(Component, _text_skill_title, _text_skill_level, _text_skill_desc, _text_skill_duration, _ui_effect,
         _ui_guildBuffLevelUpOrActivate)

 private:
  Ref<Text> _text_skill_title, _text_skill_level, _text_skill_desc, _text_skill_duration;
  Ref<Image> _ui_effect;  // the icon
  Ref<UIGuildBuffLevelUpOrActivate> _ui_guildBuffLevelUpOrActivate;
  const GuildSkill* _db_skill_item = nullptr;
  std::shared_ptr<DBGame_tb_guild_skill> _guild_skill;
};

// Fills a cell for each row of the table, and hides the others.
void ShowGuildSkills(const std::vector<Ref<UIGuildBuffItem>>& cells, GuildSkillAction activate,
                     GuildSkillAction level_up);

// The page on which the guild's marks are spent on its skills.
class UIGuildConfig_Buff final : public Component {
 public:
  void Refresh();

  FIELDS(Component, buffItems, _text_guild_points)

 private:
  void OnClick_Item(const GuildSkill& skill, std::function<void()> sent);
  void OnClick_LevelUp(const GuildSkill& skill, std::function<void()> sent);
  void RefreshIf(bool has_changed);

  std::vector<Ref<UIGuildBuffItem>> buffItems;
  Ref<Text> _text_guild_points;
};
