#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Fades away, and comes back beside the hero, a little further off than its second skill reaches.
//
// Parameters: 0 seconds between summons, 1 and 2 its two minions, 3 its fighting time.
class Monster_Fascinator final : public TimedBoss {
 public:
  Monster_Fascinator() : TimedBoss({.parameter = 3, .spread = 1, .is_due_at_zero = true}) {}

  // Plays the blink that a party's game master has ordered.
  void Blink(float x, int32_t direction) { PlayOrderedMove(EMonsterState::Fascinator_Blink, x, direction); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  engine::Task<> Summon() override { return SummonEither(); }
};
