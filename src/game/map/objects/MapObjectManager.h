#pragma once
#include "game/combat/EntityManager.h"
#include "game/map/objects/MapObject.h"

class Door;
class PortalObject;
class RewardGoldBox;

// Makes and pools the map objects of a scene, and knows the static ones of a village. What returns a Job runs by itself,
// and is done once the look has been loaded.
class MapObjectManager final : public EntityManager<MapObjectManager> {
 public:
  static bool IsObstacle(EMapObjectType type);
  static bool IsDoor(EMapObjectType type);
  // The first row of a kind; 0 if there is none.
  static int32_t GetMapObjectKey(EMapObjectType type);
  // The row of a kind of door in the current run; 0 for what is no door.
  static int32_t GetDoorKey(EMapObjectType doorType);

  // ---- Spawning ----

  // Makes the object of a row, for the caller to place. A `cellSize` below 1 is drawn from the row's range. None if
  // there is no such row.
  engine::Job<engine::Ref<MapObject>> Spawn(int32_t key, int32_t cellSize = -1);
  engine::Job<engine::Ref<Door>> SpawnDoor(int32_t key, int32_t roomID, int32_t cellID, int32_t linkedRoomID,
                                           int32_t linkedCellID, bool isLock, int32_t cellSize = -1);
  engine::Job<engine::Ref<Door>> SpawnDoor(EMapObjectType doorType, int32_t roomID, int32_t cellID,
                                           int32_t linkedRoomID, int32_t linkedCellID, bool isLock,
                                           int32_t cellSize = -1);

  // Plans where the objects of the run will stand, into DungeonSpawnInfo. Rooms, doors and monsters are planned before.
  static void SetSpawnInfos(bool isSpawnDevilStatue);
  // Spawns all that is planned but the doors.
  engine::Job<> SpawnDungeonObjects();

  // Opens the exit portal, in place of the one that stands.
  engine::Job<> SpawnPortal(int32_t roomID, engine::Vec3 position);
  void DespawnPortal();

  // Does nothing while there is one.
  engine::Job<> SpawnGoldBox(int32_t roomID, engine::Vec3 position);
  void OpenedGoldBox();
  void CloseGoldBox();

  // Brings each object so many seconds nearer to the time when it may sound again.
  void CountDownSounds(float seconds);

  void Despawn(Entity* entity) override;
  // At once, also those that would fade.
  void DespawnAll() override;

  // ---- The static objects of a village ----

  void AddRegionObject(MapObject* object);
  const std::vector<engine::Ref<MapObject>>& pRegionObjects() const { return _region_object_entities; }
  MapObject* GetStaticRegionObject(EMapObjectType type) const;
  std::vector<MapObject*> GetStaticRegionObjectAll(EMapObjectType type) const;
  // Works out anew who has a quest to give, to complete or to reward: one object a frame.
  void UpdateQuestMark();

  void OnCreated() override;

 private:
  struct DoorOrder;

  MapObject& TakeFromPool(EMapObjectType type);
  engine::Task<engine::Ref<MapObject>> CoSpawn(int32_t key, int32_t cellSize);
  engine::Task<engine::Ref<Door>> CoSpawnDoor(DoorOrder order);
  engine::Task<> CoSpawnDungeonObjects();
  engine::Task<> CoSpawnPortal(int32_t roomID, engine::Vec3 position);
  engine::Task<> CoSpawnGoldBox(int32_t roomID, engine::Vec3 position);
  engine::Task<> COUpdateQuestMark();

  std::vector<engine::Ref<MapObject>> _region_object_entities;
  engine::Spawned<PortalObject> _portal;
  engine::Spawned<RewardGoldBox> _goldBox;
  engine::Job<> _quest_marks;
};
