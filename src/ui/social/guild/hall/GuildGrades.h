#pragma once
#include "ui/framework/Widgets.h"

struct DBGame_tb_guild_config;
struct DBGame_tb_guild_grade;

// A grade with its rights, and its name, which can be written over.
class UIGuildGradeItem final : public Component {
 public:
  void Refresh(std::shared_ptr<DBGame_tb_guild_grade> grade, const DBGame_tb_guild_config& config);
  void OnEditComplete();

  FIELDS(Component, _text_grade, _input_grade_name, _text_count)

 private:
  Ref<Text> _text_grade, _text_count;
  Ref<TextInput> _input_grade_name;
  std::shared_ptr<DBGame_tb_guild_grade> _item;
};

// The page of the guild's grades.
class UIGuildConfig_Grade final : public Component {
 public:
  void Refresh();

  FIELDS(Component, _guildGradeItems)

 private:
  Ref<SceneObject> _guildGradeItems;  // a template
};

// The choice of the lowest grade that has one of the rights. Nobody can put a right above his own rank.
class UIGuildAuthItem final : public Component {
 public:
  enum class GuildAuth { Manage, Cash, Resource, Member };

  void Refresh(GuildAuth auth);
  void OnChangedDropdown();
  // Writes a choice that has not been sent into the guild's record, and forgets it. False if there is none.
  bool TakeChange();

  FIELDS(Component, _dropdown)

 private:
  int32_t& Configured() const;
  void ShowSelected();

  Ref<Dropdown> _dropdown;
  GuildAuth _auth = GuildAuth::Manage;
  int32_t _selected_grade = 0;
  std::vector<int32_t> _grades;  // behind the options
  bool _changed = false;
};

// The page of the rights. What was changed is sent when it is left, and before it is filled anew.
class UIGuildConfig_Auth final : public Component {
 public:
  void Refresh();

  void OnDisabled() override { Save(); }
  FIELDS(Component, _manage_guild, _manage_cash, _manage_resource, _manage_member)

 private:
  void Save();

  Ref<UIGuildAuthItem> _manage_guild, _manage_cash, _manage_resource, _manage_member;
};
