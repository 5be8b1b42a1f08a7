#pragma once
#include "game/items/ItemTool.h"
#include "records/Item.h"
#include "tests/game/OnServer.h"

// The hero's items by their keys.
struct BelongingsTest : OnServer {
  static constexpr int32_t kPotion = 1003, kRedStones = 4, kCoat = 11730;

  // The first slot of the bags that holds the item.
  static std::shared_ptr<Slot_Inven> SlotOf(int32_t item_id) {
    const auto slot = bags().GetInvenSlotByItemId(item_id);
    if (!slot) throw std::runtime_error("the bags hold no " + std::to_string(item_id));
    return slot;
  }
  static int32_t Count(int32_t item_id) { return bags().GetItemCountInInventory(item_id); }

  void FillBags() {
    Arrange([](server::World&, server::HeroRecord& hero) {
      for (const auto& [id, row] : hero.inventory)
        if (row->item_id == 0) server::PutInto(*row, server::MakePlainItem(11020));
    });
  }
  // For what the screens take off the mirror themselves.
  void Reload() {
    WebClientController::ReloadBelongings();
    Settle();
  }
};
