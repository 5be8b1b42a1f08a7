#pragma once
#include "game/monsters/bosses/TimedBoss.h"

// Flies up out of reach and falls on a hero, with its third skill; so it also opens the fight.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 its fighting time.
class Monster_BigBat final : public TimedBoss {
 public:
  Monster_BigBat() : TimedBoss({.spread = 2}) {}

  // Plays the flight that a party's game master has ordered.
  void Jump();
  // Falls on that place, and begins its next fighting time.
  void FaillingAtt(float x, int32_t direction);
  // Draws the hero to fall on, dead or alive, and gives its place.
  float DrawTargetX() const;

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void TakePlace(const MonsterSpawn&) override { StandAtCell(5); }
  void Wait() override;
  void BeginFight() override;
};
