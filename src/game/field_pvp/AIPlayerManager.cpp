#include "game/field_pvp/AIPlayerManager.h"

#include "core/ToCome.h"

void AIPlayerManager::Tick() {
  if (!pEntities().empty()) ToCome("the ticks of AIPlayer");
}
void AIPlayerManager::Tick_Slow() { Tick(); }
void AIPlayerManager::Tick_VerySlow() { Tick(); }
