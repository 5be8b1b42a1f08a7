#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Chases nobody: she drifts from wall to wall, drains every hero that she passes through, and now and then fades away
// to come back elsewhere.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 her fighting time.
class Monster_GhostLady final : public TimedBoss {
 public:
  Monster_GhostLady() : TimedBoss({.spread = 2}) {}

  // Plays the warp that a party's game master has ordered.
  void Warp(int32_t direction, float x) { PlayOrderedMove(EMonsterState::GhostLady_Warp, direction, x); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void BeginFight() override;
  engine::Task<> CODamageToEnemy();
  void Drain(Character& hero);
};
