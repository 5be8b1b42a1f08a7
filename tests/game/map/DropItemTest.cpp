/*
 * Follows dropped items from landing to being caught, refused or removed. Drop spawns an item and
 * waits until it is Idle, so each test starts with one that lies still; StepTo then brings the
 * hero to it or away from it.
 */
#include "game/items/ItemInfo.h"
#include "game/items/inventory/Inventory.h"
#include "tests/game/map/Cellar.h"

namespace {

struct DropItemTest : Cellar {
  DropItemTest() { Inventory::Instance().Init(); }

  DropItem& Drop(float x, int32_t key = kDoorKey, std::string uid = "") {
    // Needs a key that the tables know, since Spawn returns null for others and the result is read
    // at once.
    DropItem& item = *drops.Spawn(
        {.uid = std::move(uid), .item = std::make_shared<ItemInfo>(key), .x = x, .force_auto_take = false});
    EXPECT_TRUE(Reaches(item, EDropItemState::Idle));
    return item;
  }
  bool Reaches(DropItem& item, EDropItemState state) {
    return PassUntil([&] { return item.pFsm().GetCurrentStateID() == state; });
  }
};

TEST_F(DropItemTest, LandsWithinTheRoomAndIsCaughtByWalkingOverIt) {
  // Dropped at the very edge of the room, where it could otherwise come to rest outside.
  DropItem& key = Drop(room().pRight());
  EXPECT_LE(key.GetPosV2().x, room().pRight());
  EXPECT_NEAR(key.GetPosV2().y, room().GetPos_Bottom(), 0.04);
  // Time alone must not catch the key while the hero stands elsewhere.
  Pass(3);
  EXPECT_FALSE(DungeonInfo::Instance()._haveDoorKey);

  StepTo(key.GetPosV2().x);
  EXPECT_TRUE(PassUntil([&] { return drops.pDropItems().empty(); }, 3));
  EXPECT_TRUE(DungeonInfo::Instance()._haveDoorKey);
  EXPECT_TRUE(room().pDropItems().empty());
}

TEST_F(DropItemTest, WhatIsRefusedBouncesBack) {
  DropItem& only_for_show = Drop(5, 1);
  StepTo(only_for_show.GetPosV2().x);
  ASSERT_TRUE(Reaches(only_for_show, EDropItemState::CaughtCancel));
  // The hero leaves first, as the item would otherwise be caught again under his feet.
  StepTo(1);
  EXPECT_TRUE(Reaches(only_for_show, EDropItemState::Idle));
}

TEST_F(DropItemTest, OnlyWhatTheServerDroppedVanishesInTime) {
  // Only this item has a uid, which marks it as the server's. Its time runs out between the two
  // checks, after about 290 to 310 seconds.
  Drop(5, 1, "from the server");
  const DropItem& key = Drop(6);
  for (int second = 0; second < 290; ++second) engine.Advance(1);
  EXPECT_EQ(drops.pDropItems().size(), 2u);
  for (int second = 0; second < 20; ++second) engine.Advance(1);
  ASSERT_EQ(drops.pDropItems().size(), 1u);
  EXPECT_EQ(drops.pDropItems()[0].get(), &key);
}

TEST_F(DropItemTest, AnUnknownItemIsNotDropped) {
  EXPECT_EQ(drops.Spawn({.item = std::make_shared<ItemInfo>(-5), .x = 3}), nullptr);
  EXPECT_TRUE(drops.pDropItems().empty());
}

}  // namespace
