#pragma once
#include "game/hero/states/BasicStates.h"
#include "game/hero/states/PlayerState_Skill.h"

// The states in which the fighter of a friendly match differs from the player's own hero.

// Builds the ready-made character.
class PlayerState_FriendlyPVP_Enter final : public PlayerState_Enter {
  engine::Task<> Prepare() override;
};

// Before and after the match it can only begin to walk.
class PlayerState_FriendlyPVP_Idle final : public PlayerState_Idle {
  void Tick() override;
  std::shared_ptr<SkillInfo> GetDefaultSkill() override;
};

// Takes no other command while it walks.
class PlayerState_FriendlyPVP_Move final : public PlayerState_Move {
  void Tick() override { WalkOn(); }
  std::shared_ptr<SkillInfo> GetDefaultSkill() override;
};

// Its mark vanishes with it.
class PlayerState_FriendlyPVP_Acrobatics final : public PlayerState_Acrobatics {
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
};

// Falls for good; the room ends the match.
class PlayerState_FriendlyPVP_Die : public HeroState {
 public:
  void Enter(const StateParameters&) override;
};

// Falls, and gets up again after two seconds.
class PlayerState_FriendlyPVP_Down final : public PlayerState_FriendlyPVP_Die {
  void Enter(const StateParameters& parameters) override;
};
