/*
 * Signs in without any screen and loads a hero. Enter waits for the game to be set up, then either
 * moves on with the hero already there or starts CoSignIn. That routine goes through login,
 * account and heroes in turn, waiting for each answer, and ends with a line in the log at the
 * first that fails.
 */
#include "game/spare/DungeonState_Connect.h"

#include "app/AppInitializer.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using namespace engine;

void DungeonState_Connect::Enter(const StateParameters&) {
  AppInitializer::Instance().InitGame(Bind(this, [this](float progress, const std::string&) {
    // Progress is reported along the way; anything short of 1 is ignored, so the sign-in starts
    // only when all is set up.
    if (progress != 1) return;
    if (HeroOrNull()) return pFsm().ChangeState(EDungeonState::Enter);
    StartRoutine(CoSignIn());
  }));
}

Task<> DungeonState_Connect::CoSignIn() {
  Job<bool> login;
  WebClientController::Login(Into(login));
  const bool is_known = co_await login;
  if (!is_known) co_return EditorDebug::LogError("not auth");
  EditorDebug::Log("Auth OK");

  Job<std::shared_ptr<DBGame_tb_account>> account;
  WebClientController::GetAccount(Into(account));
  // Goes out before the account is awaited, so listeners may hear of the login even when the
  // account then fails.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnLogin());
  const auto own = co_await account;
  if (!own) co_return EditorDebug::LogError("account failed");

  Job<const RecordMap<DBGame_tb_player>*> players;
  WebClientController::GetPlayers(Into(players));
  const auto* heroes = co_await players;
  // Also guards begin() below, which must not be read from an empty map.
  if (!heroes || heroes->empty()) co_return EditorDebug::LogError("get players failed");
  WebClientController::SelectAndLoadPlayer(heroes->begin()->second->id, [](int32_t result) {
    if (result == -1) TellInBox(136 /* This hero can't be woken right now. */);
  });
}
