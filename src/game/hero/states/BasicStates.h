#pragma once
#include "game/hero/states/HeroState.h"

class SkillInfo;

// Makes the hero ready for its scene: numbers, looks, buffs and bars. Player::Entered tells when that is done.
class PlayerState_Enter : public HeroState {
 public:
  void Enter(const StateParameters&) override;

 protected:
  // Goes on although the change of skin leaves this state.
  virtual engine::Task<> Prepare();
  void TakePlaceInFront();
  void FillUp();

 private:
  engine::Task<> CoEnter();
};

// Holds the hero still, and deaf to most commands, while a scene is played.
class PlayerState_Waiting final : public HeroState {};

// A state in which the hero is free to do what the player asks.
class PlayerState_Free : public HeroState {
 protected:
  // Begins the skill, interaction or portal that was asked for; false if there is none.
  bool TakeRequest();
  // Begins to walk if a direction is held, with the first step in this frame; false if none is.
  bool TakeDirection();
  virtual std::shared_ptr<SkillInfo> GetDefaultSkill();
};

// Stands and waits for a command, or hands over to automatic battle.
class PlayerState_Idle : public PlayerState_Free {
 public:
  void Enter(const StateParameters&) override;
  void Tick() override;
  // Whether a monster lives in the hero's room.
  bool IsFindMonster() const;
};

// The sound of steps, at the pace of the hero's speed.
class Footsteps {
 public:
  void WaitFirst(float seconds) { _walk_sound_delay = seconds; }
  // Counts a frame; true when the next step is due. A stride is so many units long.
  bool IsDue(const Hero& hero, float stride);
  static void Play();
  // Counts a frame, and plays what is due unless the hero's skin walks in silence.
  void Tick(const Hero& hero, float stride);

 private:
  float _walk_sound_delay = 0;
};

// Walks while a direction is held.
class PlayerState_Move : public PlayerState_Free {
 public:
  void Enter(const StateParameters&) override;
  void Tick() override;
  void Exit() override;
  // Whether something that heroes can break stands within `range` in that direction.
  bool TestCollisionObstacle(const MapRoom& room, float range, float direction) const;

 protected:
  static constexpr float kStride = 0.36f, kFirstStepSeconds = 0.4f;

  void Update_Move(float direction);
  // Takes a step in the held direction, or stops.
  void WalkOn();
  void StopWalking();

  Footsteps _footsteps;

 private:
  EMoveType _current_move_type = EMoveType::None;  // as the players around were last told
};

// Runs by itself, twice as fast as it walks and through everything. Entered with (Vec3 target).
class PlayerState_RunTo final : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;
  void Exit() override;

 private:
  engine::Vec3 _target_pos;
  float _direction = 1;
  float _remain_dist = 0;
  Footsteps _footsteps;
};
