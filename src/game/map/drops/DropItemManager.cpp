#include "game/map/drops/DropItemManager.h"

#include "game/map/drops/DropItem.h"

REGISTER_COMPONENT(DropItemManager);

void DropItemManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::DropItem);
}

DropItem* DropItemManager::Spawn(std::string itemUID, std::shared_ptr<ItemInfo> itemInfo, int32_t itemCount,
                                 bool vested, int32_t roomID, bool is_boss_item, bool auto_take, float x,
                                 float spawn_delay, bool spawn_only) {
  DropItem& item = EntityManager::Spawn<DropItem>();
  _dropItems.push_back(&item);
  item.Init(std::move(itemUID), std::move(itemInfo), itemCount, vested, roomID, is_boss_item, auto_take, x, spawn_delay,
            spawn_only);
  return item.pIsSpawned() ? &item : nullptr;
}

void DropItemManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  std::erase_if(_dropItems, [entity](const engine::Ref<DropItem>& item) { return item.get() == entity; });
}
