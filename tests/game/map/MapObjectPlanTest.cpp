/*
 * Checks how chests, stone heaps and statues are given cells in a dungeon plan. Each test writes
 * rooms and doors straight into the shared spawn info, lets the planner fill them, and reads the
 * object lists of the rooms back. The spawn info is a single instance, so PlanRooms clears it
 * before it lays out new rooms.
 */
#include "game/map/objects/MapObjectPlan.h"
#include "tests/game/map/Cellar.h"

namespace {

struct MapObjectPlanTest : Cellar {
  DungeonSpawnInfo& plan = DungeonSpawnInfo::Instance();

  // A row of rooms, each with a door in cell 1 back to the last cell but one of the room before.
  void PlanRooms(int32_t count, int32_t cells) {
    plan.Clear();
    for (int32_t id = 0; id < count; ++id) {
      auto& room = plan._rooms.emplace_back();
      room._id = id, room._cellCount = cells;
      if (id == 0) continue;
      // Doors go in pairs that point at each other: with 14 cells, cell 1 of room 1 leads to cell
      // 12 of room 0, and that door leads back.
      AddDoor(id, 1, id - 1, cells - 2);
      AddDoor(id - 1, cells - 2, id, 1);
    }
  }

  void AddDoor(int32_t room_id, int32_t cell, int32_t to_room, int32_t to_cell) {
    const auto door = std::make_shared<DungeonSpawnInfo::DoorInfo>();
    door->_type = EMapObjectType::Door_Inside;
    door->_roomID = room_id, door->_cellID = cell, door->_cellSize = 1;
    door->_linkedRoomID = to_room, door->_linkedCellID = to_cell;
    plan.GetRoom(room_id)->Add(door);
  }
};

TEST_F(MapObjectPlanTest, EachObjectOfTheRunGetsCellsOfItsOwnBetweenTheFirstRoomAndTheBoss) {
  for (int chest = 0; chest < 8; ++chest) DungeonInfo::Instance()._mapObjs.push_back({std::to_string(chest), kChest});
  for (int run = 0; run < 50; ++run) {
    PlanRooms(5, 14);
    plan._rooms.back()._isBossRoom = true;
    MapObjectManager::SetSpawnInfos(false);

    std::multiset<std::string> placed;
    for (const auto& room : plan._rooms) {
      std::set<int32_t> taken;
      for (const auto& object : room._mapObjs) {
        // Insert reports false for a cell that is already taken, so two objects that overlap by
        // even one cell fail here.
        for (int32_t cell = object->_cellID; cell < object->_cellID + object->_cellSize; ++cell)
          ASSERT_TRUE(room.HasCell(cell) && taken.insert(cell).second);
        if (object->_key != kChest) continue;
        ASSERT_TRUE(room._id != 0 && !room._isBossRoom);
        placed.insert(object->_uid);
      }
    }
    // A multiset keeps duplicates, so a chest placed twice fails as surely as a lost one.
    ASSERT_EQ(placed, (std::multiset<std::string>{"0", "1", "2", "3", "4", "5", "6", "7"}));
  }
}

TEST_F(MapObjectPlanTest, AStageOfOneRoomKeepsItsLoot) {
  DungeonInfo::Instance()._mapObjs = {{"loot", kChest}};
  PlanRooms(1, 14);
  plan._rooms[0]._isBossRoom = true;
  MapObjectManager::SetSpawnInfos(true);
  Await(objects.SpawnDungeonObjects());
  ASSERT_EQ(room().pMapObjects().size(), 1u);
  EXPECT_EQ(room().pMapObjects()[0]->pCellID(), plan._rooms[0]._mapObjs.at(0)->_cellID);
}

TEST_F(MapObjectPlanTest, ARoomRefusesASecondPileAndWhatDoesNotFit) {
  PlanRooms(1, 14);
  EXPECT_TRUE(MapObjectPlan::AddToRoomSpawnInfo("", kStoneHeap, plan._rooms[0]));
  EXPECT_FALSE(MapObjectPlan::AddToRoomSpawnInfo("", kStoneHeap, plan._rooms[0]));
  PlanRooms(1, 0);
  EXPECT_FALSE(MapObjectPlan::AddToRoomSpawnInfo("", kChest, plan._rooms[0]));
}

TEST_F(MapObjectPlanTest, StatuesStandInPairsBesideADoor) {
  PlanRooms(2, 14);
  const auto key = static_cast<int32_t>(EMapObjectKey::DevilStatue);
  ASSERT_TRUE(MapObjectPlan::AddToRoomSpawnInfo_DevilStatues("", key, plan._rooms[1]));
  const auto& statue = dynamic_cast<const DungeonSpawnInfo::DevilStatueInfo&>(*plan._rooms[1]._mapObjs.back());
  // The door of room 1 is in cell 1, so its statue takes cell 2; the partner takes cell 11 of room
  // 0, next to the door in cell 12.
  EXPECT_EQ(std::tuple(statue._cellID, statue._linkedRoomID, statue._linkedCellID), std::tuple(2, 0, 11));
  EXPECT_EQ(plan._rooms[0]._mapObjs.back()->_cellID, 11);
}

}  // namespace
