#pragma once
#include "game/buffs/BuffParameters.h"
#include "game/combat/hits/HitManager.h"
#include "game/monsters/states/MonsterState.h"
#include "game/motion/StartEffects.h"

namespace engine {
struct SkeletonEvent;
}

// Casts one skill: its effects, then its animations one after the other, at whose events the blows fall. Entered with
// (Monster::SkillPointer skill or int32_t key, int32_t direction); without a direction it turns to the hero.
class MonsterState_Skill : public MonsterState {
 public:
  using ActiveRow = Table_Skill_Active::Values;

  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 protected:
  // Goes on when the skill is over, or cannot be cast.
  virtual void ChangeStateToNext();
  void AddSkillSelfBuffs(Character& caster, const ActiveRow& activeInfo);
  virtual void AddSkillSelfBuff(Character& caster, EBufType type, const BuffParameters& parameters);

  // The moments of a cast, in their order. Overrides add to them, or leave something out.
  virtual void OnCastBegun();
  virtual void OnStartedSkillAnim(size_t index, engine::SkeletonTrack& track);
  virtual void Strike();
  virtual void OnAddedHitRangeInfo(HitManager::HitRangeInfo& /*hit*/) {}

  // Plays a sound that is cut short when the monster is stunned or dies.
  engine::Task<> PlaySkillSFX(sound key);

  Monster::SkillPointer _skillInfo;  // both are none outside the state
  const ActiveRow* _activeInfo = nullptr;

 private:
  Monster::SkillPointer SkillAskedFor(const StateParameters& parameters) const;
  engine::Task<> COEnter();
  void OnAnimEvent();
  void HandleEvent(const engine::SkeletonTrack& track, const engine::SkeletonEvent& event);
  void Shoot();
  void ReportMove();

  StartEffects _effects;
  bool _isHited = false;  // an event has come: the effects stay, even if the cast is cut short
  float _sendedX = 0;     // where the party knows it to be
};
