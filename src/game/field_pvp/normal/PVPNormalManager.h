#pragma once
#include "core/Singleton.h"
#include "game/field_pvp/PVPState.h"
#include "game/modes/ModeManager.h"

// Runs the scene of a league match, in which the hero fights the copy of a challenger against the clock. The lobby sets
// the match up in PVPSystemManager, which has its rules and keeps its result.
class PVPNormalManager final : public ModeManager<EPVPState, Singleton<PVPNormalManager>> {
 public:
  void OnStarted() override;

 private:
  void InitStates();
  engine::Task<> PlayerReduceCC();
};
