#pragma once
#include "game/hero/states/CrowdControlStates.h"
#include "game/party/states/NetPlayerStates.h"

// An avatar is pushed and pulled like the local hero.
using NetPlayerState_Knockback = KnockbackState<EPlayerState>;
using NetPlayerState_Grab = PlayerState_Grab;

// Its fall only shows a number: the room says what it has lost.
class NetPlayerState_Airborne final : public AirborneState<EPlayerState> {
  void OnMoved(float dx) override;
  void TakeFallDamage(int32_t damage, float direction) override;
};

// Holds the avatar for as long as a controlling buff lasts. Fleeing or waddling, it goes where its player reports.
class NetPlayerState_ControlCC final : public NetPlayerState {
 public:
  void OnInited() override;
  void Enter(const StateParameters&) override { StartRoutine(CoUpdate()); }
  void Exit() override;

 private:
  engine::Task<> CoUpdate();
  void Suffer();
  void SynchronizePos();

  Box _boxBody;  // as it was before the avatar was dressed
};
