#pragma once
#include "game/combat/EntityManager.h"

// The copies of other players' heroes that fight by themselves. The mode that makes it calls its ticks.
class AIPlayerManager final : public EntityManager<AIPlayerManager> {
 public:
  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();
};
