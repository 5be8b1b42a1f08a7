#pragma once
#include "game/monsters/Monster.h"

// The boss who puts out the light.
class Monster_DarkKnightKing final : public Monster {
 public:
  // Begins its darkness. The buff `Darkness` calls this.
  void DoDarkness();
};
