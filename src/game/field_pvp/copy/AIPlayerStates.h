#pragma once
#include "game/hero/skills/HeroState_Skill.h"
#include "game/hero/skills/MovementSkillStates.h"
#include "game/hero/states/CrowdControlStates.h"

struct DBGame_tb_player;

// How the copy of a rival is built, casts and suffers: like any hero, but with dice in place of a player. What it
// decides to do stands in DecisionStates.h.

// Builds the copy from its record. It goes to `Idle` at once, and again when its looks have been loaded.
class AIPlayerState_Enter final : public HeroState {
 public:
  void Enter(const StateParameters&) override;

 private:
  engine::Task<> CreatePlayer();
  void AddGuildBuffs(const DBGame_tb_player& record);
};

// Draws a skill and casts it, without paying mana. One that does not reach the hero sends it back to the chase.
class AIPlayerState_Skill final : public HeroState_Skill {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;

 private:
  float AttackSeconds() const override;
};

using AIPlayerState_Acrobatics = HeroState_Acrobatics;

// It slips away to a side chosen at random.
class AIPlayerState_ShadowMove final : public HeroState_ShadowMove {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  float Direction() const override { return _direction; }
  float _direction = 1;
};

using AIPlayerState_Knockback = KnockbackState<EPlayerState>;
using AIPlayerState_Airborne = AirborneState<EPlayerState>;

// As a chicken it waddles to a side chosen at random.
class AIPlayerState_ControlCC final : public HeroState_ControlCC {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  float PolymorphDirection() const override { return _direction; }
  float _direction = 1;
};

// Falls and stays down. The match learns of it by its hit points.
class AIPlayerState_Die final : public HeroState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;
};
