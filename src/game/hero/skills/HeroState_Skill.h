#pragma once
#include "game/hero/states/HeroState.h"
#include "game/motion/StartEffects.h"

class Buff;
class SkillInfo;
namespace engine {
class SkeletonTrack;
}

// Carries one cast of a hero through: its cool-down, effects and animations, and the hits at their events. A dash or
// a double is handed over to its own state. Who derives from it chooses the skill in Enter and then calls Cast.
class HeroState_Skill : public HeroState {
 public:
  void Exit() override;
  // The key of what is being cast, or was last; -1 before the first.
  int32_t GetSkillKey() const;

 protected:
  // Begins `_skillInfo`, which has an active row. It may have left the state when it returns.
  void Cast();

  // Turns to where the skill should go.
  virtual void Aim() {}
  // How long a blow of its weapon takes; 0 leaves default attacks at their own pace.
  virtual float AttackSeconds() const = 0;
  virtual void OnDefaultAttackLands() {}

  std::shared_ptr<SkillInfo> _skillInfo;
  bool _isAttackShovelObstacle = false;
  bool _isHited = false;  // an event of this cast has come

 private:
  using Active = Table_Skill_Active::Values;

  // Begins a skill that has no animations of its own; false for all others.
  bool CastAtOnce(const Active& skill);
  void LeaveDouble(size_t index);
  engine::Task<> PlayAnims();
  void BeginAnim(engine::SkeletonTrack& track, size_t index);
  void OnAnimEvent();
  void Shoot(const Active& skill);
  // Lets blows pass through the hero for a moment.
  void Blink(float seconds);
  void EndBlink();

  const Table_Skill_HitRange::Values* _hitRangeInfo = nullptr;
  StartEffects _effects;
  std::shared_ptr<Buff> _buffDisappearForBlink;
  float _animSpeedRate = 1;
  std::map<int32_t, Table_Skill_HitProjectile::Values> _longerShots;  // by key; shots in flight point at them
};
