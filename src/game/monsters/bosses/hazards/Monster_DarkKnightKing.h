#pragma once
#include "game/monsters/bosses/BossMonster.h"

// Opens black holes, and puts out the light.
//
// Parameters: 0 seconds between summons, 1 the minion, 2 seconds between black holes.
class Monster_DarkKnightKing final : public BossMonster {
 public:
  // Opens a black hole somewhere in his room; and one at that place.
  void DoBlackHole_1() { DoBlackHole_2(DrawX(0.4f)); }
  void DoBlackHole_2(float x);
  // Blacks the screen out for a moment, and empties the lantern. The buff `Darkness` calls this.
  void DoDarkness();
  void StopDarkness();

 private:
  void InitStates() override;
  void TakePlace(const MonsterSpawn&) override { StandAtCell(10); }
  void BeginFight() override;
  engine::Task<> CoDarkness();
};
