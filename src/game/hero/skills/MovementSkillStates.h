#pragma once
#include "game/hero/states/HeroState.h"
#include "game/motion/Motion.h"
#include "game/motion/StartEffects.h"

class Buff;
class SkillInfo;

// Vanishes, dashes ahead and back, and then strikes all that it has passed. Entered with (std::shared_ptr<SkillInfo>,
// float distance).
class HeroState_Acrobatics : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate(Motion::DashPath path);

  std::shared_ptr<SkillInfo> _skillInfo;
  const Table_Skill_HitRange::Values* _hitRangeInfo = nullptr;
  StartEffects _gbjEffect;
};

// Slips away from its double: faint, fast and out of reach, for at most 1.5 s. Entered with (float seconds, float
// extra speed).
class HeroState_ShadowMove : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 protected:
  // Where it wants to go in this frame; 0 for nowhere.
  virtual float Direction() const = 0;

 private:
  engine::Task<> CoUpdate(float duration);

  std::shared_ptr<Buff> _buffMoveSpeedRate;
};
