/*
 * Brings the game from its start, or from a return to the village, to the point where the next
 * state can run. Without a selected hero the path is login, account, list of heroes and then
 * SelectPlayer, with a registration and a second login put in for an unknown player. With one,
 * only that hero is reloaded, and Enter follows. Both paths end in `COChangeState`, which holds
 * the change back until tables and atlas are there. Most failures end in `GiveUp`; an unreadable
 * account leads back to the login.
 */
#include "app/AppInitializer.h"
#include "app/assets/ResourceManager.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "game/commands/Reply.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/village/states/RegionStates.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"

using namespace engine;

void RegionState::GiveUp(int32_t text) {
  UIManager::PopupMessageBox(TableManager::GetString(text), EMessageBoxType::OK, [](bool) { RegionManager::LogOut(); });
}

void RegionState_Loading::Enter(const StateParameters&) {
  engine().clock.time_scale = 1;
  // Cleared on each arrival, so that a later one may register again.
  _has_registered = false;
  const std::shared_ptr<DBGame_tb_player> hero = GlobalData::Instance()._selected_player;
  UIManager::Instance()->ShowLetterBox();
  if (hero) UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Loading);
  Manager().ShowGate(!hero);

  // Reports arrive repeatedly while the game is prepared; those below 1 are ignored. The hero is
  // captured as it was on entry, and decides which of the two paths is taken.
  AppInitializer::Instance().InitGame(WhileCurrent([this, hero](float progress, const std::string&) {
    if (progress < 1) return;
    hero ? WebClientController::GetPlayer(hero->id, Bind(this, &RegionState_Loading::OnHeroReloaded)) : Login();
  }));
}

// ---- The first arrival ----

void RegionState_Loading::Login() {
  WebClientController::Login(WhileCurrent([this](bool is_known) {
    if (!is_known) return Register();
    GetAccount();
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnLogin());
  }));
}

// Registers only once: a server that takes the registration and still refuses the login would be asked for ever.
void RegionState_Loading::Register() {
  // The first call finds false and registers. A second one in the same arrival finds true and
  // passes null, as if no reply had come, which ends in `GiveUp`.
  if (std::exchange(_has_registered, true)) return OnSignup(nullptr);
  WebClient::Instance().Register(WhileCurrent([this](const ValueMap* reply) { OnSignup(reply); }));
}

void RegionState_Loading::OnSignup(const ValueMap* reply) {
  constexpr int32_t kNoRoom = -1, kServerIsOlder = -2;
  const int32_t error = WebClientController::Reply(reply).Int("error");
  if (error == kNoRoom) return GiveUp(260012 /* Too many newcomers just now */);
  if (error == kServerIsOlder) return GiveUp(260015 /* The server is older than this game */);
  // A reply without either code leads to another login, which now should find the player known.
  reply ? Login() : GiveUp(2091 /* Your name couldn't be written in the village book */);
}

void RegionState_Loading::GetAccount() {
  WebClientController::GetAccount(WhileCurrent([this](const std::shared_ptr<DBGame_tb_account>& account) {
    // The answer in the box makes no difference: both buttons start again from the login.
    if (!account)
      return UIManager::PopupMessageBox(TableManager::GetString(297 /* Your account couldn't be read */),
                                        EMessageBoxType::ConfirmCancel, WhileCurrent([this](bool) { Login(); }));
    WebClientController::LoadTableData();
    GetPlayers();
  }));
}

void RegionState_Loading::GetPlayers() {
  WebClientController::GetPlayers(WhileCurrent([this](const RecordMap<DBGame_tb_player>* heroes) {
    // Null means a failed request. An empty list is no failure and goes on to SelectPlayer.
    if (!heroes) return GiveUp(343 /* No answer from the village */);
    StartRoutine(COChangeState(ERegionState::SelectPlayer));
  }));
}

// ---- Every later one ----

void RegionState_Loading::OnHeroReloaded(std::shared_ptr<DBGame_tb_player> hero) {
  if (!hero) {
    UIManager::Instance()->HidePanel(EUIPanelType::Panel_Loading);
    Manager().ShowGate(true);
    return GiveUp(343 /* No answer from the village */);
  }
  GlobalData::Instance()._selected_player = hero;
  if (hero->attendance_reward_loop) {
    WebClientController::UpdateAttendanceLoopReward();
  } else {
    // The weekly record has to exist before it can be updated, so here the update is sent only
    // from the callback of the command that creates it.
    WebClientController::InitailzingAttendanceRewardLoop([] { WebClientController::UpdateAttendanceLoopReward(); });
  }
  WebClientController::GetRemainTime();
  Inventory::Instance().Init();
  StartRoutine(COChangeState(ERegionState::Enter));
}

Task<> RegionState_Loading::COChangeState(ERegionState state) {
  ResourceManager& resources = ResourceManager::Instance();
  const auto is_loaded = [&resources] { return TableManager::pIsLoad_AllTable_Success() && resources.LoadedAtlas(); };
  engine().clock.time_scale = 1;
  if (!is_loaded()) {
    UIManager::Instance()->ShowWaitGlobal(true);
    // The resource manager runs this itself; the state only polls for the result. `is_loaded` also
    // covers the tables, whose loading `GetAccount` has started without waiting.
    resources.StartRoutine(resources.LoadAtlas());
    co_await Until(is_loaded);
    UIManager::Instance()->ShowWaitGlobal(false, 1);
  }
  ItemTool::Init();
  pFsm().ChangeState(state, true);
}
