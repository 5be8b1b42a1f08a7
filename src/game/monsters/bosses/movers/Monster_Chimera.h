#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Crouches, leaps at the hero, and strikes with its fourth skill where it lands.
//
// Parameters: 0 seconds between waves, 1 the minion, 2 its fighting time, 3 and 4 the fewest and the most of a wave.
class Monster_Chimera final : public TimedBoss {
 public:
  Monster_Chimera() : TimedBoss({.spread = 3}) {}

  // Plays the leap that a party's game master has ordered.
  void DoJump(int32_t direction, float x) { PlayOrderedMove(EMonsterState::Chimera_Jump, direction, x); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void TakePlace(const MonsterSpawn& spawn) override;
  void BeginFight() override;
  engine::Task<> CoSummon() override { return CoSummonEvery(2); }
  engine::Task<> Summon() override { return SummonWave(WholeParam(1), WholeParam(3), WholeParam(4)); }
};
