#pragma once
#include "game/hero/states/HeroState.h"

// Lets the hero grow out of nothing, as it arrives in a village or a dungeon.
class PlayerState_LoginWarp final : public HeroState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;

 private:
  engine::Task<> CoShowEnterEffectAnChangeStateToIdle();
  void ScaleBody(float scale);

  bool _is_growing = false;  // from then on it ends in full size by itself
};

// Brings a hero who was left behind to the door through which its party has last come.
class PlayerState_Warp final : public HeroState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate();
};
