#pragma once
#include "game/monsters/MonsterSpawn.h"
#include "game/monsters/states/MonsterState.h"

// A state in which the monster is not quite there yet: it cannot be fought.
class MonsterState_Arriving : public MonsterState {
 public:
  void Exit() override;

 protected:
  // Takes a second, and ends in `_nextState`.
  engine::Task<> CoChangeStateWithFadeIn();

  EMonsterState _nextState = EMonsterState::Idle;
};

// The first state of every spawn: the monster gets its numbers, skills, boxes and drops, and appears. One without a row
// or a body is despawned. Entered with (MonsterSpawn).
class MonsterState_Enter : public MonsterState_Arriving {
 public:
  void Enter(const StateParameters& parameters) override;

 protected:
  // Both are false when they have had to despawn it.
  bool SetUpMind(const MonsterSpawn& spawn);
  bool SetUpBody(const MonsterSpawn& spawn);
  void Appear(const MonsterSpawn& spawn);

 private:
  void LearnActiveSkills();
  void AddPassiveSkills();
  void FitTouchBox();
};

// Keeps it unseen for a while, then fades it in. Entered with (float seconds, EMonsterState next).
class MonsterState_SpawnDelay final : public MonsterState_Arriving {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  void SetThere(bool is_there);
  engine::Task<> CoDelay(float delay);
};

// Does nothing until somebody changes its state.
class MonsterState_Waiting final : public MonsterState {};

// Stands frozen while the hero is far away.
class MonsterState_Lock final : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  void Freeze(bool frozen);
  engine::Task<> CoUpdate();
};
