/*
 * Runs the clock that says when a boss's own move is due, and tells its guide of ordered moves.
 */
#include "game/monsters/bosses/TimedBoss.h"

#include "game/monsters/bosses/BossGuideStates.h"

void TimedBoss::Arrive(const MonsterSpawn& spawn) {
  // Without a row the move is put off for good.
  _fightingTime = _row ? Param(_cycle.parameter) : kNever;
  _remainFightingTime = 0;
  BossMonster::Arrive(spawn);
}

void TimedBoss::BeginFight() {
  DrawFightingTime();
  BossMonster::BeginFight();
}

void TimedBoss::Tick() {
  BossMonster::Tick();
  _remainFightingTime -= engine().clock.frame_time;
}

void TimedBoss::TellGuideOf(EMonsterState move) {
  if (auto* guide = dynamic_cast<MonsterGuideState_OrderingMove*>(_fsm_guide.GetCurrentState())) guide->EndCheck(move);
}
