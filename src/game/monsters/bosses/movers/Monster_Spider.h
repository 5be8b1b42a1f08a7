#pragma once
#include "game/monsters/bosses/BossMonster.h"

// Neither walks nor strikes: it comes down on its thread, climbs out of reach again, and lets its brood fight.
//
// Parameters, as the least and the most: 0, 1 seconds between waves; 2, 3 seconds below; 4, 5 seconds above. Then 6 the
// minion, 7 the fewest of a wave; there may be one more.
class Monster_Spider final : public BossMonster {
 public:
  // Both play what a party's game master has ordered.
  void Appear(bool isRePosition, float x);
  void Disappear();

  float DrawTimeBelow() const { return DrawInterval(2); }
  float DrawTimeAbove() const { return DrawInterval(4); }
  float DrawLandingX() const { return DrawX(0.5f); }

 private:
  void InitStates() override;
  void SetGuideStates() override;
  void TakePlace(const MonsterSpawn&) override { StandAtCell(3); }
  void Arrive(const MonsterSpawn& spawn) override;
  void Wait() override;
  void BeginFight() override;
  engine::Task<> CoSummon() override;
  engine::Task<> Summon() override;
  engine::Task<> CoOpeningWaves();
};
