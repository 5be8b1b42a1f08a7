#pragma once
#include "game/hero/states/HeroState.h"

class SkillInfo;

// What the copy of a rival decides to do. It only ever minds the local hero:
//
//   an enemy:  Idle ─ ChasePlayer ─ Skill ─ Idle
//   an ally:   Idle ─ FollowPlayer or PatrolAroundPlayer ─ Idle

// Stands, and looks at the hero ten times a second. All other states come back here.
class AIPlayerState_Idle final : public HeroState {
 public:
  void Enter(const StateParameters&) override;

 private:
  void IdleProcess();
  void KeepCompany(const Player& hero);
};

// A state in which the copy walks because of the hero. It ends when the hero is in another room.
class AIPlayerState_Walking : public HeroState {
 public:
  void Tick() final;
  void Exit() override;

 protected:
  virtual void TickNear(const Player& hero) = 0;

  void Face(float x);
  bool CanMove() const;
  // Takes one frame's step towards x, and gives its length as if nothing stood in the way.
  float StepTowards(float x);
};

// Walks up to the hero, until a skill that it has drawn is ready and in reach.
class AIPlayerState_ChasePlayer final : public AIPlayerState_Walking {
 public:
  void Enter(const StateParameters&) override;

 private:
  void TickNear(const Player& hero) override;

  std::shared_ptr<SkillInfo> _skillinfo;  // only says when to attack: the cast draws its own
  float _range_ratio = 1;                 // the share of the skill's range at which it does
};

// Catches up with the hero.
class AIPlayerState_FollowPlayer final : public AIPlayerState_Walking {
 public:
  void Enter(const StateParameters&) override;

 private:
  void TickNear(const Player& hero) override;
  void MeasureWay(const Player& hero);

  float _remain_dist = 0;  // a way that was cut short is taken up again
};

// Strolls to a place near the hero.
class AIPlayerState_PatrolAroundPlayer final : public AIPlayerState_Walking {
 public:
  void Enter(const StateParameters&) override;

 private:
  void TickNear(const Player& hero) override;

  engine::Vec2 _target_pos;
  float _remain_dist = 0;  // a way that was cut short is taken up again
};
