#pragma once
#include <deque>

#include "core/Singleton.h"
#include "engine/value/Value.h"
#include "enums/Resource.h"
#include "enums/World.h"

// The plan of a stage: its rooms, and in each the doors, map objects and monsters. It is drawn up before anything
// stands in the scene, and all members of a party build the same stage from it.
class DungeonSpawnInfo : public GenericSingleton<DungeonSpawnInfo> {
 public:
  static constexpr float kCellWidth = 0.36f;
  static constexpr int32_t kMostRooms = 256;  // far more than any stage has: a bound on what others tell

  struct MapObjInfo {
    virtual ~MapObjInfo() = default;
    std::string _uid;
    int32_t _key = 0;  // of Table_MapObject
    EMapObjectType _type{};
    int32_t _roomID = 0;
    int32_t _cellID = 0, _cellSize = 0;  // the first cell that it covers, and how many
  };

  struct DoorInfo : MapObjInfo {
    int32_t _index = 0;                              // doors are counted from 1 as they are planned
    int32_t _linkedRoomID = -1, _linkedCellID = -1;  // where it leads; -1 out of the stage
    bool _isLock = false;
  };

  struct ObstacleInfo : MapObjInfo {
    int32_t _hp = 0;  // hits that it takes
  };

  struct DevilStatueInfo : MapObjInfo {
    int32_t _linkedRoomID = 0, _linkedCellID = 0;  // where its twin stands
    bool _released = false;
  };

  struct MonsterInfo {
    std::string _uid;  // finds it among the run's monsters
    int32_t _key = 0, _hp = 0;
    int32_t _roomID = 0;
    float _x = 0;
    int32_t _direction = 0;  // 1 right, -1 left
    float _delay = 0;        // seconds until it appears
  };

  struct RoomInfo {
    // The ends of what can be walked.
    float pLeft() const { return _rect.x + _padding_width; }
    float pRight() const { return _rect.Right() - _padding_width; }
    bool HasCell(int32_t cellID) const { return cellID >= 0 && cellID < _cellCount; }
    // The middle of a cell, on the floor. With the check, a cell that the room doesn't have gives (0, 0).
    engine::Vec2 GetCellPos(int32_t cellID, bool isOverCheck = true) const;
    // Puts an object into `_mapObjs`; a door also into `_doors`, an obstacle also into `_obstacle`.
    void Add(std::shared_ptr<MapObjInfo> object);

    int32_t _id = 0;  // its place in `_rooms`
    prefab _prefabKey{};
    bool _isBossRoom = false;
    bool _isExtra = false;     // beside the way
    bool _isLastRoom = false;  // has the door to the next floor of a tower
    int32_t _cellCount = 0;
    int32_t _depth = 0;  // one more behind each door that leads inside
    int32_t _level = 0;  // doors between it and the first room
    int32_t _floor = 0;  // one more up each stair; the first room has -1
    engine::Vec2 _pos, _size;
    engine::Rect _rect;
    float _padding_width = 0, _padding_height = 0;  // from its edges to its cells
    std::vector<std::shared_ptr<MapObjInfo>> _mapObjs;
    std::vector<std::shared_ptr<DoorInfo>> _doors;
    std::shared_ptr<ObstacleInfo> _obstacle;  // may be none
    std::vector<MonsterInfo> _monsters;
  };

  // A record of the class that goes with the type of map object.
  static std::shared_ptr<MapObjInfo> NewMapObjInfo(EMapObjectType type);

  // Empties the plan; `_isFinished` stays as it is.
  void Clear();
  void ClearMonsterInfos();
  // None, with a line in the log, when there is no such room.
  RoomInfo* GetRoom(int32_t id);

  // The plan as the party's master sends it.
  engine::ValueMap ToMessage() const;
  // Takes the master's plan and marks it finished, unless a finished one waits to be built. What names a room or a
  // cell that isn't there is left out.
  void ReadMessage(const engine::ValueMap& message);

  std::deque<RoomInfo> _rooms;              // a room stays where it is while others are added
  std::vector<std::string> _positionOrder;  // the party's client ids
  bool _isFinished = false;                 // complete, and not yet built
};
