#pragma once
#include "game/monsters/states/MonsterState.h"

// Looks around for a moment, then wanders; unless a target comes into sight, or the hero is far away. In a party it
// only stands: its guide decides.
class MonsterState_Idle : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoUpdate();
};

// Walks a second or two, to either side. It shuns doors, and while the hero is dead it drifts back to where it came from.
class MonsterState_Move : public MonsterState {
 public:
  void OnInited() override;
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate();
  // False when the walk is over.
  bool Step();
  bool IsAtDoor() const;
  void TurnRound();

  float initPos = 0;  // the x at which it was spawned
  int32_t _direction = 1;
  bool transformDirection = false;  // it has turned round on this walk
};

// In a party: walks as the game master's monster does, faster while it is behind that and slower while it is ahead.
class MonsterState_Move_Follow final : public MonsterState {
 public:
  // Takes what the game master has told, at any time. The direction 0 stands.
  void Synchronize(float x, int32_t direction, float moveSpeed);

  void Enter(const StateParameters& parameters) override;
  void Tick() override;
  void Exit() override;

 private:
  float _targetX = 0, _moveSpeed = 0;
  int32_t _direction = 0;
};
