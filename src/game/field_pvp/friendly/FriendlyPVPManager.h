#pragma once
#include "core/Singleton.h"
#include "game/field_pvp/PVPState.h"
#include "game/modes/ModeManager.h"

// Runs the scene of a friendly match, in which two players fight as ready-made characters. The arena's room decides all:
// when it begins, who is hurt and who has won. The room's client loads the scene when a match has been found.
class FriendlyPVPManager final : public ModeManager<EPVPState, Singleton<FriendlyPVPManager>> {
 public:
  void OnStarted() override { InitStates(); }
  void OnLateFrame() override;

 private:
  void InitStates();
};
