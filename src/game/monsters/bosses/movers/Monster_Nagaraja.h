#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Dives, lets lightning fall while it is away, and rises beside the hero. Single bolts fall at all times; they are its
// second and third skills.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 its fighting time, 3 seconds away, 4 bolts while it is away,
// 5 seconds before each of those, 6 seconds between the others.
class Monster_Nagaraja final : public TimedBoss {
 public:
  Monster_Nagaraja() : TimedBoss({.spread = 3}) {}

  // Rises at that place.
  void Appear(float x);
  // Plays the dive that a party's game master has ordered.
  void Disappear();
  // Lets a bolt fall somewhere in its room.
  void DoLightning_1();
  // Lets the bolt of that skill fall on a point of the floor.
  void DoLightning_2(size_t skillIndex, float x, float y);

  float TimeAway() const { return Param(3); }
  int32_t BoltsWhileAway() const { return WholeParam(4); }
  float TimeBeforeBolt() const { return Param(5); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void TakePlace(const MonsterSpawn&) override { StandAtCell(5); }
  void Wait() override;
  void BeginFight() override;
  engine::Task<> CoSummon() override { return CoSummonEvery(1); }
};
