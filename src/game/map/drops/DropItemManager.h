#pragma once
#include "game/combat/EntityManager.h"
#include "game/map/drops/DropItem.h"

// Makes and pools the items that lie on the floor.
class DropItemManager final : public EntityManager<DropItemManager> {
 public:
  // None if there is no such item.
  DropItem* Spawn(const ItemDrop& drop);
  const std::vector<engine::Ref<DropItem>>& pDropItems() const { return _dropItems; }
  // Drops move by themselves.
  void Tick() {}

  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  std::vector<engine::Ref<DropItem>> _dropItems;
};
