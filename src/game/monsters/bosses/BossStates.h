#pragma once
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/monsters/bosses/TimedBoss.h"
#include "game/monsters/states/MonsterState_Chase.h"
#include "game/monsters/states/MonsterState_Die.h"

// What the states of single bosses are made of.

// Makes a state, of the monster or of its guide, that of one class of boss.
template <class Boss, class State = MonsterState>
class StateOfBoss : public State {
 protected:
  Boss& boss() const { return static_cast<Boss&>(*this->_monster); }
};

// A boss's death kills all other monsters, stops time for half a second, and lets it come back in slow motion.
class MonsterState_Boss_Die : public MonsterState_Die {
 public:
  void DoDie() override;
  void Exit() override;
  // Takes away what the boss has laid in its room, for one who lays something. The end of any fight calls this.
  virtual void ClearHazards() {}

 protected:
  // Kills every monster of the run, whoever has called it and wherever it is, and clears the hazards.
  void AllSummonedKill();
  void StopTime();

  // Finds all areas of a class, whoever has made them, the newest first.
  template <class Area>
  static std::vector<engine::Ref<Area>> All() {
    std::vector<engine::Ref<Area>> found;
    for (const auto& area : ColliderEntityManager::Instance()->pColliderEntities())
      if (auto* one = dynamic_cast<Area*>(area.get())) found.insert(found.begin(), one);
    return found;
  }

 private:
  engine::Task<> CoSlowMotion();
  void ReleaseTime();

  bool _holds_time = false;
};

// Chases until the boss's move is due. In a party that is for its guide to say.
class MonsterState_TimedChase : public StateOfBoss<TimedBoss, MonsterState_Chase> {
 public:
  void Tick() final;

 protected:
  virtual void BeginMove() = 0;
  virtual void Chase() { MonsterState_Chase::Tick(); }
};

// A move during which blows pass through the boss, however it ends.
class MonsterState_Untouchable : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) final;
  void Exit() override;

 protected:
  virtual void Begin(const StateParameters& parameters) = 0;
};

// The rest of a boss who never rests: it goes straight on to Move, unless it cannot walk or a party's guide leads it.
class MonsterState_Restless_Idle final : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;
};

// The walk of such a boss. Entered with nothing, or with (int32_t direction).
class MonsterState_Restless_Move : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 protected:
  // Chooses the direction when none is given.
  virtual int32_t FirstDirection() const = 0;
  // Takes one frame's step. False, and it has turned round, when it was stopped.
  bool Step(bool obstacles);

  int32_t _direction = 1;
};

namespace BossMoves {

// So high above the floor nobody sees or strikes a boss.
constexpr float kOutOfReach = 10;

// The state in which a boss goes on after its move: the chase, or in a party the wait for its guide.
EMonsterState FightingState();
// The hero, then the avatars of its party.
std::vector<const Character*> Heroes();
void Play(sound key);

// Keeps everything off it that would move, stop or slow it; and ends that.
void MakeSteadfast(Monster& boss);
void EndSteadfastness(Monster& boss);

// Registers the hit of a skill that strikes around a point of the floor, as wide as the skill's own box. Without a
// `height` it is as high as that, too.
void StrikeAround(Monster& boss, const SkillInfo_Monster& skill, engine::Vec2 point, std::optional<float> height = {});

}  // namespace BossMoves
