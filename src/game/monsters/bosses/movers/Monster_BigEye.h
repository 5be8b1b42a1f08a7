#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Never walks up to anybody: it strikes at what comes near, and now and then warps to anywhere in its room.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 its fighting time.
class Monster_BigEye final : public TimedBoss {
 public:
  Monster_BigEye() : TimedBoss({.spread = 2}) {}

  // Plays the warp that a party's game master has ordered.
  void Warp(float x) { PlayOrderedMove(EMonsterState::BigEye_Warp, x); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void Wait() override;
};
