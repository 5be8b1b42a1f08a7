#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// A boss who leaps out of sight, and comes down at the hero with its second skill.
class FallingBoss : public TimedBoss {
 public:
  // Leaps at that place. In a party the game master orders it.
  void FallAtt(float x, int32_t direction) { PlayOrderedMove(_move, x, direction); }

 protected:
  FallingBoss(size_t fighting_time_parameter, EMonsterState move)
      : TimedBoss({.parameter = fighting_time_parameter, .spread = 1, .is_due_at_zero = true}), _move(move) {}

 private:
  const EMonsterState _move;
};

// Lands just before the hero. Parameters: 0 seconds between summons; 1, 2 a weight and its minion; 3, 4 another; 5 its
// fighting time.
class Monster_Assassin final : public FallingBoss {
 public:
  Monster_Assassin() : FallingBoss(5, EMonsterState::Assassin_FallAtt) {}

 private:
  void InitStates() override;
  void SetGuideStates() override;
  engine::Task<> Summon() override { return SummonByWeight(); }
};

// Lands on the hero's head. Parameters: 0 seconds between summons, 1 the minion, 2 its fighting time.
class Monster_Observer final : public FallingBoss {
 public:
  Monster_Observer() : FallingBoss(2, EMonsterState::Observer_FallAtt) {}

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void Wait() override;
};
