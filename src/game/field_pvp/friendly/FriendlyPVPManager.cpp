/*
 * Builds the match's states, from entering through the fight to the result, and starts the first;
 * late in each frame it has the room's client send its packets.
 */
#include "game/field_pvp/friendly/FriendlyPVPManager.h"

#include "game/field_pvp/friendly/FriendlyPVPStates.h"
#include "game/party/NetPlayerClient.h"

REGISTER_COMPONENT(FriendlyPVPManager);

void FriendlyPVPManager::InitStates() {
  _fsm.RemoveAllState();
  _fsm.AddState<FriendlyPVPState_Enter>(&object(), EPVPState::Enter);
  _fsm.AddState<FriendlyPVPState_Game>(&object(), EPVPState::Game);
  _fsm.AddState<FriendlyPVPState_Result>(&object(), EPVPState::Result);
  _fsm.ChangeState(EPVPState::Enter);
}

void FriendlyPVPManager::OnLateFrame() {
  ModeManager::OnLateFrame();
  NetPlayerClient::Instance().SendPackets(true);
}
