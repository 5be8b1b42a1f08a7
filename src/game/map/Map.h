#pragma once
#include "core/Singleton.h"
#include "tables/Pvp.h"

class Entity;
class MapObject;
class MapRoom;

// The rooms of a scene, in which every entity lives. A room's id is its place in the list. Rooms lie on depth layers,
// 0 being the outermost, and only one layer is in view at a time. A scene makes it with
//   engine.Create("Map").AddComponent<Map>();
//
// A room id that names no room is logged, and gives none or (0, 0). What returns a Job runs by itself.
class Map final : public Singleton<Map> {
 public:
  // ---- Building ----

  // Adds a room; await each before the next. A `cellCount` of 0 is measured in the template, an `id` of -1 is the next
  // free one. None if the id is out of order or the template is missing.
  engine::Job<engine::Ref<MapRoom>> AddRoom(int32_t region_id, prefab res, int32_t cellCount, int32_t depth = 0,
                                            int32_t level = 0, int32_t floor = 0, bool isBoss = false,
                                            bool isExtra = false, bool isLastRoom = false, engine::Vec2 pos = {},
                                            int32_t id = -1);
  engine::Job<> AddBackground(prefab res);
  // Builds a village: its outdoor map as room 0, its houses on the layers behind, and all who stand in them.
  engine::Job<bool> CreateRegion(int32_t region_id);
  // Builds the arena of a duel as room 0; nothing without a row.
  engine::Job<> CreateMap_FriendlyPVP(const Table_FriendlyPVP_Map::Values* row);
  // Lays out a shared field as room 0: one wide strip around the origin, the same for all fields. Its scene draws it.
  void CreateField_TESTING(int32_t region);
  // Destroys all rooms with whatever is filed in them. Backgrounds stay.
  void Clear();

  // ---- Rooms and places ----

  MapRoom* GetRoom(int32_t id) const;
  // The same without a line in the log.
  MapRoom* FindRoom(int32_t id) const;
  // The first room of a region.
  MapRoom* GetMapRoom(int32_t region_id) const;
  // The rooms of the same depth within `range` units of this one, which is among them.
  std::vector<MapRoom*> GetRooms(const MapRoom& room, int32_t range) const;
  // Any that is no boss's.
  MapRoom* GetRandomRoom() const;
  const std::vector<engine::Ref<MapRoom>>& pRooms() const { return _map_rooms; }
  int32_t pRoomCount() const { return static_cast<int32_t>(_map_rooms.size()); }
  // The box around the rooms of the hero's depth and the origin, as of the last RefreshMapRect.
  const engine::Rect& pMapRect() const { return _mapRect; }
  void RefreshMapRect();

  // The middle of a cell, or of `size` cells from it on, on the floor.
  engine::Vec2 GetPos(int32_t roomID, int32_t cellID, int32_t size = 1) const;
  engine::Vec2 GetPos_CenterBottom(int32_t roomID) const;
  engine::Vec2 GetPos_AtFirstCell(int32_t roomID) const;
  engine::Vec2 GetPos_AtLastCell(int32_t roomID, int32_t offset = 0) const;
  // Gives the ends of where one can walk.
  void GetMinMaxXPos(int32_t roomID, float& _xMin, float& _xMax) const;

  // ---- Entities. Each is filed in the room that its own room id names. ----

  void AddToMap(Entity* entity);
  void RemoveFromMap(Entity* entity);

  // ---- View ----

  // Draws this room and those of its depth within `range` units, and no others.
  void Show(int32_t roomID, int32_t range);
  void HideAll();

  // Passages run in real time around the hero; one that is asked for during another waits for its end.

  // Zooms and fades from one depth to another. The caller then moves the hero into the room and shows it.
  void DepthAnimation(int32_t roomID_from, int32_t roomID_to, std::function<void()> onComplete);
  // Lets the rooms grow and vanish, when a floor of the tower is done.
  void DepthAnimation_Inside(int32_t roomID, std::function<void()> onComplete);
  // Brings the next floor in.
  void DepthAnimation_Outside(int32_t roomID, std::function<void()> onComplete);

 private:
  struct RoomOrder;
  struct Zoom;

  engine::Task<engine::Ref<MapRoom>> CoAddRoom(RoomOrder order);
  // Makes the object below which the next room of that depth will stand.
  engine::SceneObject& AddHolder(const RoomOrder& order);
  MapRoom* SetUpRoom(engine::SceneObject& holder, const RoomOrder& order);
  engine::Task<> CoAddBackground(prefab res);
  engine::Task<bool> CoCreateRegion(int32_t region_id);
  engine::Task<> CoSettleStaticObjects(engine::Ref<MapRoom> room, bool is_master);
  engine::Task<> CoPassage(std::vector<Zoom> zooms, float seconds, std::function<void()> onComplete);
  engine::SceneObject& LayerOf(int32_t depth);

  std::vector<engine::Ref<engine::SceneObject>> _transDepths;
  std::vector<engine::Ref<MapRoom>> _map_rooms;
  engine::Rect _mapRect;
  bool _is_passing = false;
};
