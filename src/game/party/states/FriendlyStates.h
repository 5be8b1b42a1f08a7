#pragma once
#include "game/party/states/SkillStates.h"

// The states in which the opponent of a friendly match differs from a party member.

// Builds the ready-made character, and ends in `Idle`. Entered with (std::string name).
class NetPlayerState_FriendlyPVP_Enter final : public NetPlayerState {
  void Enter(const StateParameters& parameters) override;
  engine::Task<> CoDress();
};

// Its mark vanishes with it.
class NetPlayerState_FriendlyPVP_Acrobatics final : public NetPlayerState_Acrobatics {
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
};

using NetPlayerState_FriendlyPVP_Die = NetPlayerState_Die;

// Falls, and gets up again after two seconds.
class NetPlayerState_FriendlyPVP_Down final : public NetPlayerState_FriendlyPVP_Die {
  void Enter(const StateParameters& parameters) override;
};
