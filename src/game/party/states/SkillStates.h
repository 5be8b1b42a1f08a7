#pragma once
#include "game/motion/Motion.h"
#include "game/motion/StartEffects.h"
#include "game/party/states/NetPlayerStates.h"

// Shows a skill that the avatar's player has cast: it walks to where he stood, and then plays the animations, effects and
// sounds. It strikes nobody. Entered with (int skill key, int direction, float speed of the animations).
class NetPlayerState_Skill final : public NetPlayerState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  bool GoOnAsDash();
  engine::Task<> SynchronizePosition();
  engine::Task<> PlaySkill();
  float SpeedOfAnimation(float drawn_seconds) const;

  const Table_Skill_Active::Values* _activeInfo = nullptr;
  float _direction = 1;
  float _animSpeedRate = 1;
};

// Vanishes, and dashes ahead and back. Entered with (const Table_Skill_Active::Values*, float distance).
class NetPlayerState_Acrobatics : public NetPlayerState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate(Motion::DashPath path);

  StartEffects _gbjEffect;
};
