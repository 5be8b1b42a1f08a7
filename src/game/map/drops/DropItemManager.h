#pragma once
#include "game/combat/EntityManager.h"

class DropItem;
class ItemInfo;

// Makes and pools the items that lie on the floor.
class DropItemManager final : public EntityManager<DropItemManager> {
 public:
  // Drops an item: see DropItem::Init. None if there is no such item.
  DropItem* Spawn(std::string itemUID, std::shared_ptr<ItemInfo> itemInfo, int32_t itemCount, bool vested,
                  int32_t roomID, bool is_boss_item, bool auto_take, float x, float spawn_delay = 0,
                  bool spawn_only = false);
  const std::vector<engine::Ref<DropItem>>& pDropItems() const { return _dropItems; }
  // Drops move by themselves.
  void Tick() {}

  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  std::vector<engine::Ref<DropItem>> _dropItems;
};
