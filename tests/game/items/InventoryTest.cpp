/*
 * Fills a player record by hand, lets the inventory build its slots from it and checks how items
 * are stacked, removed, swapped, offered and collected. Pack writes the rows and calls Init, and
 * Bags reads the slots back in order, so that a test can compare two plain lists. The inventory is
 * a single shared instance, which is why each test packs its own contents.
 */
#include "core/Handler.h"
#include "data/GlobalData.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "tables/Encyclopedia.h"
#include "tests/game/items/ItemRows.h"

namespace {

class Mirror : public ItemRows {
 protected:
  using Stacks = std::vector<std::pair<int32_t, int32_t>>;  // item and count; 0 for an empty slot

  // The ids of the rows count from 1.
  void Pack(const Stacks& stacks) {
    GlobalData::Instance()._selected_player = hero;
    int32_t id = 0;
    for (const auto& [item, count] : stacks) {
      const auto row = std::make_shared<DBGame_tb_player_inventory>();
      // The commas run from left to right, so inven_id takes the number before it is raised: the
      // first row gets place 0 and id 1.
      row->inven_id = id, row->id = ++id, row->item_id = item, row->item_count = count;
      hero->inventory.Set(id, row);
    }
    inventory.Init();
  }

  Stacks Bags() const {
    Stacks stacks;
    for (const auto& slot : inventory._inven_slots) stacks.emplace_back(slot->ItemKey(), slot->_item_count);
    return stacks;
  }

  std::shared_ptr<DBGame_tb_player> hero = std::make_shared<DBGame_tb_player>();
  Inventory& inventory = Inventory::Instance();
};

TEST_F(Mirror, TopsUpStacksBeforeItFillsSlotsAndTakesAllOrNothing) {
  const Stacks before = {{kApple, 7}, {0, 0}, {kApple, 10}, {kBolt, 1}, {0, 0}, {0, 0}};
  Pack(before);
  // Ten fit in a stack, so there is room for 3 in the first slot and for 30 in the three empty
  // ones, 33 in all; 34 are refused as a whole.
  EXPECT_FALSE(inventory.InsertAllItemToInventory(ItemTool::CreateItem(kApple), 34, false));
  EXPECT_EQ(Bags(), before);

  // The 25 go as 3 onto the first stack, then as 10, 10 and 2 into the empty slots.
  EXPECT_TRUE(inventory.InsertAllItemToInventory(ItemTool::CreateItem(kApple), 25, true));
  EXPECT_EQ(Bags(), (Stacks{{kApple, 10}, {kApple, 10}, {kApple, 10}, {kBolt, 1}, {kApple, 10}, {kApple, 2}}));
  for (const auto& slot : inventory._inven_slots) {
    const bool is_touched = slot->_id != 3 && slot->_id != 4;
    EXPECT_EQ(std::pair(slot->_new, slot->_vested), std::pair(is_touched, is_touched)) << slot->_id;
  }
}

TEST_F(Mirror, TakesFromTheFirstStacksAllOrNothing) {
  Pack({{kApple, 3}, {kBolt, 5}, {kApple, 4}});
  EXPECT_FALSE(inventory.ReduceInvenItem(kApple, 8));
  // Takes all 3 of the first stack and 2 of the next; the emptied slot keeps its place.
  EXPECT_TRUE(inventory.ReduceInvenItem(kApple, 5));
  EXPECT_EQ(Bags(), (Stacks{{0, 0}, {kBolt, 5}, {kApple, 2}}));
}

TEST_F(Mirror, RegistrationsFollowTheirItem) {
  Pack({{kSword, 1}, {kHelm, 1}});
  inventory._slots_disassemble_registed[0]->_linkedSlotID = 1;
  inventory._slots_equipCombine_registed[0]->_linkedSlotID = 1;
  ASSERT_TRUE(inventory.RegisterMarketSlot(inventory.GetInvenSlot(2).get()));
  // Now the sword is in slot 2 and the helm in slot 1. The registration for disassembling and the
  // market slot go along, while the one for combining stays at 1, where the helm is now.
  inventory.Swap(*inventory.GetInvenSlot(1), *inventory.GetInvenSlot(2));
  EXPECT_EQ(inventory._slots_disassemble_registed[0]->_linkedSlotID, 2);
  EXPECT_EQ(inventory._slots_equipCombine_registed[0]->_linkedSlotID, 1);
  EXPECT_EQ(std::pair(inventory._slot_market->_id, inventory._slot_market->ItemKey()), std::pair(1, kHelm));

  inventory.Init();
  EXPECT_EQ(inventory._slots_disassemble_registed.size(), 5u);
  EXPECT_EQ(inventory._slots_disassemble_registed[0]->_linkedSlotID, LinkedSlot::kNoLink);
}

TEST_F(Mirror, WhatIsBoundGoesToTheMarketOnlyWithItsRune) {
  Pack({{kSword, 1}});
  Slot_Inven& slot = *inventory.GetInvenSlot(1);
  slot._vested = true;
  EXPECT_FALSE(inventory.RegisterMarketSlot(&slot));
  slot._itemInfo = Make(kSword, R"({"runes":[{"rune":7014}]})");
  EXPECT_TRUE(inventory.RegisterMarketSlot(&slot));
  EXPECT_FALSE(inventory._slot_market->_vested);
}

TEST_F(Mirror, AStoreHasEighteenProductsAPageAndNoneThatIsSoldOut) {
  Pack({});
  for (int32_t id = 0; id < 20; ++id) {
    auto& row = *hero->store_items->foods.emplace_back(std::make_shared<DBGame_tb_data_store_item>());
    row.id = id, row.item_id = kApple, row.remain = id == 3 ? 0 : 1;
  }
  inventory.Init_StoreSlots_WithDB();
  ASSERT_EQ(inventory._store_slots.size(), 19u);
  // Id 3 is missing, so place 17, the last of the first page, holds id 18.
  EXPECT_EQ(inventory.GetStoreSlot(0, 17)->_id, 18);
  // Places count on across the pages: the second page begins at 18, not at 0.
  EXPECT_EQ(inventory.GetStoreSlot(1, 18)->_store_type, EStoreType::Foods);
}

TEST_F(Mirror, TheCollectionsBadge) {
  struct Badge : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++lit; }
    int32_t lit = 0;
  } badge;
  ObserverSystem::Handler::RegListner(&badge, EType::OnHUDNotice);
  Table_Encyclopedia_Weapon::Clear();
  for (const int32_t step : {0, 1}) {
    Table_Encyclopedia_Weapon::Values row;
    row._key = row._step = step, row._item_id = kSword, row._need_count = 10 * (step + 1);
    Table_Encyclopedia_Weapon::Add(row);
  }
  Pack({});
  auto& entry = *hero->collection_item.emplace_back(std::make_shared<DBGame_tb_player_collection_item>());
  // Level 1 has used up the 10 of step 0, which leaves 15 of the 20 that step 1 wants. Five more
  // make it 20 and light the badge.
  entry.item_id = kSword, entry.level = 1, entry.collection_count = 25;

  inventory.CheckCollection();
  EXPECT_EQ(badge.lit, 0) << "15 of 20";
  inventory.AlertCollection(kSword, 5, EItemType::Weapon);
  EXPECT_EQ(std::pair(badge.lit, entry.collection_count), std::pair(1, 30));
  inventory.CheckCollection();
  EXPECT_EQ(badge.lit, 2);
  // The table has rows for steps 0 and 1 only, so level 2 finds no next one.
  entry.level = 2;
  inventory.CheckCollection();
  EXPECT_EQ(badge.lit, 2) << "nothing is left to claim";
}

}  // namespace
