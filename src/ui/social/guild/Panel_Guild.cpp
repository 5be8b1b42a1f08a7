/*
 * Turns GuildCommand broadcasts into views that are raised, filled and stacked in one window. The
 * window listens from Show to Hide, and OnEvent passes each command to the matching step. A view
 * that closes itself sends None, upon which the window hides if no view is left active. The views
 * are children that stay loaded, so going to one means activating it and having it read its data
 * again.
 */
#include "ui/social/guild/Panel_Guild.h"

#include "records/Guild.h"
#include "ui/hud/AddFields.h"
#include "ui/social/SocialWindow.h"
#include "ui/social/guild/GuildFinding.h"
#include "ui/social/guild/GuildMembers.h"
#include "ui/social/guild/UIGuildBoard.h"
#include "ui/social/guild/UIGuildInfo.h"
#include "ui/social/guild/hall/UIGuildConfig.h"
#include "ui/social/guild/hall/UIGuildSupplyDepot.h"

REGISTER_COMPONENT(Panel_Guild);

template <class View>
static View& BringUp(const Ref<View>& view) {
  // As the last sibling the view is drawn over the others, which stay active beneath it.
  view->object().SetLastSibling();
  view->object().SetActive(true);
  return *view;
}

void Panel_Guild::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ADD_FIELDS(fields, _guild_windows, _guild_board, _guild_config, _guild_list_all, _guild_make, _guild_information,
             _guild_member_list, _guild_member_info, _guild_supplydepot);
}

void Panel_Guild::OnCreated() {
  UIPanel_Base::OnCreated();
  HideAllGuildWindow();
}

void Panel_Guild::Show() {
  HideAllGuildWindow();
  UIPanel_Base::Show();
  ObserverSystem::Handler::RegListner(this, EType::ShowGuildWindow);
}

void Panel_Guild::Hide() {
  UIPanel_Base::Hide();
  ObserverSystem::Handler::RemoveListner(this);
  Guilds::RefreshBardMenu();
}

Task<bool> Panel_Guild::HideByBackButton() {
  if (!SocialWindow::CloseInnermost(object())) Hide();
  co_return true;
}

void Panel_Guild::HideAllGuildWindow() {
  // The views are switched off directly and not through Close(), which would send None and let the
  // window hide itself before GoToGuildList can bring up the list.
  for (const auto& view : _guild_windows) view->SetActive(false);
}

void Panel_Guild::CloseIfEmpty() {
  if (std::ranges::none_of(_guild_windows, [](const auto& view) { return view->IsActive(); })) Hide();
}

void Panel_Guild::GoToGuildList() {
  HideAllGuildWindow();
  BringUp(_guild_list_all);
}

void Panel_Guild::GoToGuildMake() {
  BringUp(_guild_make);
  if (Guilds::OwnGuild()) _guild_make->Close();
}

void Panel_Guild::GoToGuildInformation(int32_t guild_id) { BringUp(_guild_information).Refresh(guild_id); }
void Panel_Guild::GoToGuildMemberList() { BringUp(_guild_member_list).Refresh(); }
void Panel_Guild::GoToGuildMemberInfo(int32_t player_id) { BringUp(_guild_member_info).Refresh(player_id); }
void Panel_Guild::GoToGuildConfig() { BringUp(_guild_config).Refresh(); }
void Panel_Guild::ForceLoadGuildList() { _guild_list_all->ForceLoadGuildList(); }

void Panel_Guild::GoToGuildSupplydepot() {
  if (_guild_supplydepot) BringUp(_guild_supplydepot).Refresh();
}

void Panel_Guild::GoToGuildBoard() {
  // Init sets the offset back to 0, and has to come before Refresh, which sends that offset with
  // its request.
  BringUp(_guild_board).Init();
  _guild_board->Refresh(0, false);
}

void Panel_Guild::Refresh() {
  // This page comes before the test for a guild, since it may show a guild that is not the hero's,
  // or one he has just left.
  _guild_information->ShowAgain();
  if (!Guilds::OwnGuild()) return;
  _guild_board->Refresh(0, false);
  _guild_config->Refresh();
  _guild_member_list->Refresh();
  if (_guild_supplydepot && _guild_supplydepot->object().IsActive()) _guild_supplydepot->SettingItem();
}

void Panel_Guild::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto& command = msg.As<GuildCommand>();
  // The flag is independent of the step: GotoList with it set takes the list back first and then
  // shows it.
  if (command._load_guild_list_force) ForceLoadGuildList();
  switch (command._window) {
    case GuildCommand::None: return CloseIfEmpty();
    case GuildCommand::GotoConfig: return GoToGuildConfig();
    case GuildCommand::GotoGuildInfo: return GoToGuildInformation(command._id);
    case GuildCommand::GotoBoard: return GoToGuildBoard();
    case GuildCommand::GotoInventory: return;
    case GuildCommand::GotoSupplydepot: return GoToGuildSupplydepot();
    case GuildCommand::GotoMemberList: return GoToGuildMemberList();
    case GuildCommand::GotoMemberInfo: return GoToGuildMemberInfo(command._id);
    case GuildCommand::GotoList: return GoToGuildList();
    case GuildCommand::GotoMake: return GoToGuildMake();
    case GuildCommand::ClearBoard: return _guild_board->ClearBoard();
    case GuildCommand::Refresh: return Refresh();
    // A step without a case of its own, such as Donate or News, hides the window.
    default: return Hide();
  }
}
