#include "game/village/SCNetPlayerManager.h"

#include "game/combat/HeroStatus.h"
#include "game/village/SCNetPlayer.h"

void SCNetPlayerManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::NetPlayer);  // that of its avatars, or the pool would not take them back
}

SCNetPlayer& SCNetPlayerManager::Spawn(int32_t player_id) {
  auto& avatar = EntityManager::Spawn<SCNetPlayer>();
  avatar.Init(player_id, EEntityType::NetPlayer);
  return avatar;
}

// One that waits in the pool is nobody: its player may come back in another.
void SCNetPlayerManager::Despawn(Entity* entity) {
  if (!entity || FindEntity(entity->pUniqueKey()) != entity) return;
  EntityManager::Despawn(entity);
  entity->pUniqueKey(0);
}

SCNetPlayer* SCNetPlayerManager::GetPlayer(int32_t player_id) const {
  return static_cast<SCNetPlayer*>(FindEntity(player_id));
}

SCNetPlayer* SCNetPlayerManager::GetPlayer(std::string_view player_name) const {
  for (const engine::Ref<Entity>& entity : pEntities()) {
    auto* avatar = static_cast<SCNetPlayer*>(entity.get());
    if (avatar && avatar->pHeroStatus()->_name == player_name) return avatar;
  }
  return nullptr;
}

void SCNetPlayerManager::RemovePlayer(int32_t player_id) {
  if (SCNetPlayer* avatar = GetPlayer(player_id)) avatar->Despawn();
}
