/*
 * Hands out drops and keeps a list of the live ones.
 */
#include "game/map/drops/DropItemManager.h"

REGISTER_COMPONENT(DropItemManager);

void DropItemManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::DropItem);
}

DropItem* DropItemManager::Spawn(const ItemDrop& drop) {
  DropItem& item = EntityManager::Spawn<DropItem>();
  // Listed before Init, since Init may despawn it at once and Despawn must find it here.
  _dropItems.push_back(&item);
  item.Init(drop);
  return item.pIsSpawned() ? &item : nullptr;
}

void DropItemManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  std::erase_if(_dropItems, [entity](const engine::Ref<DropItem>& item) { return item.get() == entity; });
}
