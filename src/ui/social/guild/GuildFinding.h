#pragma once
#include "ui/framework/UISound.h"
#include "ui/social/guild/GuildView.h"

struct DBGame_tb_guild;

// A guild in the list.
class UIGuildListItem final : public Component {
 public:
  void Init(std::shared_ptr<DBGame_tb_guild> guild);
  void Refresh();
  // Opens the guild's page, where the request is made.
  void OnClick_JoinRequest();

  FIELDS(Component, _stars, _text_guild_name, _text_master_name, _btn_join)

 private:
  std::shared_ptr<DBGame_tb_guild> _dBGame_tb_guild;
  std::vector<Ref<SceneObject>> _stars;
  Ref<Text> _text_guild_name, _text_master_name;
  Ref<SceneObject> _btn_join;
};

// All guilds of the server, ten to a page, and the search by name.
class UIGuildListAll final : public GuildView {
 public:
  // Does nothing for the page that is on show. A full page is asked for once a minute at most.
  void LoadGuildList(int32_t page);
  void ForceLoadGuildList();

  void OnClick_ListInit();
  void OnClick_PrevPage();
  void OnClick_NextPage();
  void OnClick_OpenFindGuild();
  void OnClick_CloseFindGuild();
  void OnClick_FindGuild();
  void OnClick_MakeGuild();

  void OnEnabled() override;
  FIELDS(GuildView, _btn_register_new, _find_wrapper, _input_find, _rows, _no_guilds, _text_current_page, _btn_previous,
         _btn_next)

 private:
  using GuildList = std::vector<std::shared_ptr<DBGame_tb_guild>>;

  void TakePage(int32_t page, const GuildList& guilds);
  void ShowGuilds(const GuildList& guilds);

  Ref<SceneObject> _btn_register_new, _find_wrapper, _no_guilds;
  Ref<TextInput> _input_find;
  Ref<Button> _btn_previous, _btn_next;
  std::vector<Ref<UIGuildListItem>> _rows;
  Ref<Text> _text_current_page;
  std::map<int32_t, GuildList> _guilddata;        // by page
  std::map<int32_t, double> _guild_refresh_time;  // until when each is good, by SecondsSinceStart
  int32_t _cur_page = 0;                          // 0: none yet
  int32_t _max_page = INT32_MAX;                  // the first that was not full
};

// The form with which a hero founds a guild.
class UIGuildMake final : public GuildView {
 public:
  void OnSubmit_GuildName();
  void OnSubmit_GuildIntro();
  // The marks cannot be chosen: their buttons only click.
  void OnClick_Mark0() { PlayButtonSound(); }
  void OnClick_Mark1() { PlayButtonSound(); }
  void OnClick_Mark2() { PlayButtonSound(); }
  void OnToggle_Open();
  void OnToggle_AutoJoin();
  void OnClick_Make();

  FIELDS(GuildView, _input_guild_name, _input_guild_intro, _toggle_is_open, _toggle_auto_join, _mark0, _mark1, _mark2)

 private:
  // Shows what is left of the player's words, and says so if that is not all.
  static void Keep(TextInput& input, const std::string& clean);
  void Celebrate(const std::string& guild_name);

  Ref<TextInput> _input_guild_name, _input_guild_intro;
  Ref<Toggle> _toggle_is_open, _toggle_auto_join;
  int32_t _mark0 = 0, _mark1 = 0, _mark2 = 0;
};
