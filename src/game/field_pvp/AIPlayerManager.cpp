/*
 * Keeps the list of copies in play, at most one per player id, and passes the ticks on to them.
 * Spawn adds a copy to the list, and the Despawn that takes an entity removes it and clears the
 * key.
 */
#include "game/field_pvp/AIPlayerManager.h"

#include "core/EditorDebug.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "records/Player.h"

void AIPlayerManager::OnCreated() {
  pEntityType(EEntityType::AIPlayer);
  EntityManager::OnCreated();
}

AIPlayer* AIPlayerManager::Spawn(std::shared_ptr<DBGame_tb_player> player_data, bool enemy) {
  // Checked before anything is spawned, so a duplicate leaves the list as it was. The player data
  // must not be null.
  if (GetAIPlayer(player_data->id)) {
    EditorDebug::Log("이미 추가됨");  // it is there already
    return nullptr;
  }
  AIPlayer& copy = EntityManager::Spawn<AIPlayer>();
  copy.Init(std::move(player_data), enemy);
  _aiPlayers.emplace_back(&copy);
  return &copy;
}

void AIPlayerManager::Despawn(int32_t player_id) {
  if (AIPlayer* copy = GetAIPlayer(player_id)) copy->Despawn();
}

// One that waits in the pool is nobody: its player may come back in another.
void AIPlayerManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  if (std::erase_if(_aiPlayers, [entity](const auto& copy) { return copy && copy.get() == entity; }) > 0)
    entity->pUniqueKey(0);
}

AIPlayer* AIPlayerManager::GetAIPlayer(int32_t player_id) const {
  return static_cast<AIPlayer*>(FindEntity(player_id));
}

AIPlayer* AIPlayerManager::GetNetPlayer_Random_InAlive() const {
  // Starts at a random place and wraps round, so a living copy is found if there is one: of five,
  // starting at 3, the order is 3, 4, 0, 1, 2.
  const size_t count = _aiPlayers.size(), first = count == 0 ? 0 : engine().random.Below(count);
  for (size_t step = 0; step < count; ++step) {
    AIPlayer* copy = _aiPlayers[(first + step) % count].get();
    if (copy && !copy->IsDied_EnterPortal()) return copy;
  }
  return nullptr;
}

void AIPlayerManager::Tick() { TickAll(&AIPlayer::Tick); }
void AIPlayerManager::Tick_Slow() { TickAll(&AIPlayer::Tick_Slow); }
void AIPlayerManager::Tick_VerySlow() { TickAll(&AIPlayer::Tick_VerySlow); }

void AIPlayerManager::TickAll(void (AIPlayer::*tick)()) {
  // Going by index with the size read anew keeps the loop within the list even if a tick changes
  // it.
  for (size_t i = 0; i < _aiPlayers.size(); ++i)
    if (AIPlayer* copy = _aiPlayers[i].get()) (copy->*tick)();
}
