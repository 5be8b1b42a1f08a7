#pragma once
#include "core/FSM.h"
#include "game/hero/EPlayerState.h"

class Hero;
class MapRoom;
class Player;

// A state of any hero that fights by its own rules on this device: the local player, or the copy of a rival.
class HeroState : public FSMState<EPlayerState> {
 public:
  void OnInited() override;

 protected:
  // Leaves for another state, or enters this one anew. Whoever goes on afterwards asks IsCurrent.
  template <class... Parameters>
  void Go(EPlayerState state, Parameters&&... parameters) {
    pFsm().ChangeState(state, true, std::forward<Parameters>(parameters)...);
  }
  bool IsCurrent() const { return pFsm().GetCurrentState() == this; }
  // Goes on to the hold of a stun or the like, or is free again.
  void Recover();

  // The room that the hero is in; none without a map.
  MapRoom* Room() const;
  float X() const { return object().Position().x; }
  float FrameTime() const;
  // Keep the view on the hero, if it is the local player: along the floor, or also up and down.
  void FollowX() const;
  void Follow() const;

  Hero* _hero = nullptr;      // on the same object
  Player* _player = nullptr;  // the same, if it is the local player
};
