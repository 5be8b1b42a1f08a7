#include "game/field_pvp/normal/PVPNormalManager.h"

#include "data/lookups/Constants.h"
#include "game/field_pvp/normal/PVPNormalStates.h"
#include "game/hero/Player.h"

REGISTER_COMPONENT(PVPNormalManager);

void PVPNormalManager::OnStarted() {
  InitStates();
  StartSlowTicks();
  StartRoutine(PlayerReduceCC());
}

void PVPNormalManager::InitStates() {
  _fsm.RemoveAllState();
  _fsm.AddState<PVPNormalState_Enter>(&object(), EPVPState::Enter);
  _fsm.AddState<PVPNormalState_Game>(&object(), EPVPState::Game);
  _fsm.AddState<PVPNormalState_Result>(&object(), EPVPState::Result);
  _fsm.ChangeState(EPVPState::Enter);
}

// Both fighters shake off stuns alike, whatever a buff or a new status would make of the hero's number.
engine::Task<> PVPNormalManager::PlayerReduceCC() {
  const float reduction = Constants::PvpCrowdControlReduction.Get();
  for (;;) {
    co_await engine::NextFrame();
    if (Player* hero = Player::Instance()) hero->pStatus()._reduce_CC = reduction;
  }
}
