#pragma once
#include "game/monsters/states/MonsterState.h"

// In a party a monster has a guide beside its own states. On the game master's client the guide decides when it rests,
// wanders, chases and casts, and tells the room; every client then plays that with the monster's own states. The guide
// never moves the monster itself.

class MonsterGuideState_Nothing final : public MonsterGuideState {};

// A state in which the guide decides.
class MonsterGuideState_Deciding : public MonsterGuideState {
 protected:
  // Whether this client is the one to decide, and the monster is there and awake.
  bool MayDecide() const;
  // Whether the monster is free: it casts nothing, and suffers no crowd control.
  bool IsSettled() const;
  // Goes to a waiting state, and says so, unless both hold.
  bool WaitsInstead();
};

// Waits until this client may decide; after the party's end, for ever.
class MonsterGuideState_Waiting : public MonsterGuideState_Deciding {
 public:
  void Enter(const StateParameters& parameters) override;

 protected:
  virtual void HandOver() { ChangeToMoveOrIdle(); }

 private:
  engine::Task<> CoUpdate();
};

// Waits until the monster is free.
class MonsterGuideState_WaitingMainState : public MonsterGuideState_Deciding {
 public:
  void Enter(const StateParameters& parameters) override;

 protected:
  virtual void HandOver();

 private:
  engine::Task<> CoCheckMainState();
};

// Lets it rest: for a moment while a hero is in its room, else for long.
class MonsterGuideState_Idle final : public MonsterGuideState_Deciding {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;

 private:
  enum class Type { WithHero = 1, Alone };
  Type GetCurrentType() const;

  Type _type = Type::Alone;
  float _remainTime = 0;
};

// A state in which the guide walks, and tells the room of each step.
class MonsterGuideState_Walking : public MonsterGuideState_Deciding {
 public:
  void Exit() override;

 protected:
  void BeginWalk();
  void TellDirection(int32_t direction);
  // False when something has stopped it.
  bool TellStep(int32_t direction, bool obstacles = true);

  float _x = 0;  // where the room has been told that it is

 private:
  int32_t _direction = 0;
};

class MonsterGuideState_Move final : public MonsterGuideState_Walking {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoUpdate();
};

// Entered with nothing, or with (bool alert, Entity* target).
class MonsterGuideState_Chase : public MonsterGuideState_Walking {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;

 protected:
  // Orders the skill that the monster has chosen.
  void TellSkill(int32_t direction);

  engine::Spawned<Entity> _target;
};

// Waits until the skill that it has told comes back from the room.
class MonsterGuideState_Skill final : public MonsterGuideState_Deciding {
 public:
  void OnRecvSkill();
};
