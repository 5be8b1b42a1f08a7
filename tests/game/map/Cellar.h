/*
 * Extends the arena with managers for map objects and drops, and with helpers that hide the
 * waiting. Rooms and objects are created by jobs, so AddRoom and Put let time pass through Await
 * until the job ends and then hand out a plain reference.
 */
#pragma once
#include "core/Handler.h"
#include "core/Messages.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/map/drops/DropItem.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "tests/game/Arena.h"

// The arena, with map objects and drops.
struct Cellar : Arena {
  static constexpr int32_t kChest = 401, kGoldChest = 402, kStoneHeap = 431, kBladeTrap = 433;  // map objects
  static constexpr int32_t kDoorKey = 999;                                                      // an item

  Map& map = *Map::Instance();
  MapObjectManager& objects = engine.Create("Objects").AddComponent<MapObjectManager>();
  DropItemManager& drops = engine.Create("Drops").AddComponent<DropItemManager>();

  // The options are shared by all tests, so what is picked up automatically is reset each time.
  Cellar() { PlayerAutoOption::Instance()._autoGetDropItem = {}; }

  // Lets the job end, and gives its result.
  template <class T>
  T Await(const engine::Job<T>& job) {
    EXPECT_TRUE(PassUntil([&] { return job.Done(); }));
    // A job without a result returns nothing here.
    if constexpr (!std::is_void_v<T>) return job.Result().value();
  }

  MapRoom& AddRoom(engine::Vec2 pos, int32_t depth = 0) {
    return *Await(map.AddRoom(0, prefab::Dungeon_Tomb1, 10, depth, 0, 0, false, false, false, pos));
  }

  template <class T = MapObject>
  T& Put(int32_t key, int32_t cell, int32_t room_id = 0) {
    MapObject& thing = *Await(objects.Spawn(key));
    thing.SetMapRoomID_CellID(room_id, cell);
    // If the key belongs to another kind of object than T, the cast throws std::bad_cast instead
    // of returning a wrong reference.
    return dynamic_cast<T&>(thing);
  }

  // Places the hero on the floor at once, without walking there.
  void StepTo(float x) const { hero().SetPos(x, room().GetPos_Bottom()); }
};
