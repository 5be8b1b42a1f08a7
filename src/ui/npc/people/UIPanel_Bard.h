#pragma once
#include "ui/npc/UIPanel_NpcMenu.h"

struct DBGame_tb_stats_famous;
class Panel_Guild;

// The bard knows what is said about the famous, finds opponents for a duel, and leads to the guilds.
class UIPanel_Bard final : public UIPanel_NpcMenu {
 public:
  void Show() override;
  // Offers the hero's own guild, or to found one. Call it when the hero has joined or left one.
  void RefreshMainMenu();

  void OnClick_Rumor();
  void OnClick_PVP1vs1();
  void OnClick_Guild_Make();
  void OnClick_Guild_ListAll();
  void OnClick_Guild_Information();
  void OnClick_Guild_Config();
  void OnClick_Guild_Member();
  void OnClick_Guild_Board();

  FIELDS(UIPanel_NpcMenu, _btn_guild_make, _btn_guild_info)

 private:
  using GuildView = std::function<void(Panel_Guild&)>;

  void ShowFamousPlayer();
  void JoinPVP();
  void OpenGuild(bool may, GuildView go_to);
  Task<> CoOpenGuild(GuildView go_to);

  Ref<SceneObject> _btn_guild_make, _btn_guild_info;
  std::shared_ptr<DBGame_tb_stats_famous> _tb_stat_famous;  // loaded once
};
