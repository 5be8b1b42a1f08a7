#pragma once
#include "game/monsters/states/MonsterState.h"

// The fight: it faces its target, walks up to it, and casts a skill when that reaches. Entered with nothing, or with
// (bool alert, Entity* target).
class MonsterState_Chase : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;
  void Exit() override;

 protected:
  // Casts the skill that it has chosen.
  void Cast(int32_t direction);

  engine::Spawned<Entity> _target;

 private:
  void WalkOn(int32_t direction);
};
