#pragma once
#include "game/monsters/bosses/BossMonster.h"

// A boss who fights for a while, makes its own move, and fights again. The time runs in every state, but the move only
// begins when the boss is free.
class TimedBoss : public BossMonster {
 public:
  void Tick() override;

  float pFightingTime() const { return _fightingTime; }
  float pRemainFightingTime() const { return _remainFightingTime; }
  void pRemainFightingTime(float seconds) { _remainFightingTime = seconds; }
  void DrawFightingTime() { _remainFightingTime = Around(_fightingTime, _cycle.spread); }
  bool IsMoveDue() const { return _cycle.is_due_at_zero ? _remainFightingTime <= 0 : _remainFightingTime < 0; }

 protected:
  struct Cycle {
    size_t parameter = 2;  // which of its row is the fighting time
    float spread = 0;      // seconds by which each may be longer or shorter
    bool is_due_at_zero = false;
  };
  explicit TimedBoss(Cycle cycle) : _cycle(cycle) {}

  void Arrive(const MonsterSpawn& spawn) override;
  void BeginFight() override;
  // Plays a move that a party's game master has ordered. The guide that has ordered it waits for its end.
  template <class... Parameters>
  void PlayOrderedMove(EMonsterState move, Parameters... parameters) {
    if (IsDied_EnterPortal()) return;
    _fsm.ChangeState(move, true, parameters...);
    TellGuideOf(move);
  }

 private:
  void TellGuideOf(EMonsterState move);

  const Cycle _cycle;
  float _fightingTime = 0, _remainFightingTime = 0;  // seconds
};
