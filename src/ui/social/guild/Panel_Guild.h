#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"

class UIGuildBoard;
class UIGuildConfig;
class UIGuildInfo;
class UIGuildListAll;
class UIGuildMake;
class UIGuildMemberInfo;
class UIGuildMemberList;
class UIGuildSupplyDepot;

// The window that holds all views of guilds. Show it, then go to one of them. Views stack: closing one reveals that
// below it, and the window closes with the last. A view asks for another by broadcasting a GuildCommand.
class Panel_Guild final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  // Closes the frontmost window in it, and itself with the last view.
  Task<bool> HideByBackButton() override;
  void HideAllGuildWindow();

  // The only step that closes the other views.
  void GoToGuildList();
  void GoToGuildMake();
  void GoToGuildInformation(int32_t guild_id);
  void GoToGuildMemberList();
  void GoToGuildMemberInfo(int32_t player_id);
  void GoToGuildConfig();
  void GoToGuildSupplydepot();
  void GoToGuildBoard();
  // Takes the list of guilds back to its first page.
  void ForceLoadGuildList();
  // Lets the views of the hero's own guild follow its record, whether they are seen or not.
  void Refresh();

  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 private:
  void CloseIfEmpty();

  std::vector<Ref<SceneObject>> _guild_windows;
  Ref<UIGuildBoard> _guild_board;
  Ref<UIGuildConfig> _guild_config;
  Ref<UIGuildListAll> _guild_list_all;
  Ref<UIGuildMake> _guild_make;
  Ref<UIGuildInfo> _guild_information;
  Ref<UIGuildMemberList> _guild_member_list;
  Ref<UIGuildMemberInfo> _guild_member_info;
  Ref<UIGuildSupplyDepot> _guild_supplydepot;  // a layout may leave it out
};
