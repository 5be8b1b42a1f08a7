#pragma once
#include "core/FSM.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/Hero.h"

// The avatar of another member of a room.
class NetPlayer : public Hero {
 public:
  // The keys of the skills on its buttons; 0 for an empty one.
  const std::vector<int32_t>& pSkills() const { return _skills; }

  EPlayerState GetCurrentStatePlayer() const {
    return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : EPlayerState::None;
  }
  bool IsIdle() const { return GetCurrentStatePlayer() == EPlayerState::Idle; }
  // Whether it is held, pushed, pulled or thrown.
  bool IsCC() const {
    const EPlayerState state = GetCurrentStatePlayer();
    return state >= EPlayerState::Knockback && state <= EPlayerState::ControlCC;
  }

  // How its player moves, as the room has last told.
  struct SynchronizeInfo {
    int32_t _direction = 0;  // 0 while he stands
    float _x = 0, _moveSpeed = 0;
  } _synchronizeInfo;

  int32_t _lanternOil = 300;  // as its player last told the room

 protected:
  FSMSystem<EPlayerState> _fsm;
  std::vector<int32_t> _skills;
};
