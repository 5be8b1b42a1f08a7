#include "game/dungeon/DungeonMapMaker.h"

#include "core/UtilsChance.h"
#include "data/lookups/Rows.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/map/Map.h"
#include "game/map/objects/MapObjectManager.h"
#include "tables/World.h"

using namespace engine;

namespace {

using PlannedRoom = DungeonSpawnInfo::RoomInfo;
using PlannedDoor = DungeonSpawnInfo::DoorInfo;

constexpr float kCell = DungeonSpawnInfo::kCellWidth;
constexpr float _heightGap = 0.6f;   // between a room and the one above it
constexpr float kRoomMargin = 0.5f;  // that no other room comes into
constexpr int32_t kPlainRoomCells = 10;
constexpr auto kDoorOutOfStage = static_cast<int32_t>(EMapObjectKey::Door_Clear);

// The part of a room in which the hero comes in. The way on lies in the other.
enum class RoomSide { Left, Right };

// Where a room lies as seen from another, on the face of a clock. Stairs take the four slanting ones.
enum class EDirection { None, _1_5, _3, _4_5, _6, _7_5, _9, _10_5, _12 };

// What is asked of a new room.
struct RoomWish {
  int32_t cells;
  prefab look;
  bool is_boss = false, is_extra = false, is_last = false;
};

// The doors that a room has before another is added to it.
struct Entrance {
  RoomSide side;
  int32_t second_door = -1;  // its cell
};

// Where a new room goes, and the cells of the two doors between it and its parent.
struct RoomPlace {
  Vec2 pos;
  int32_t depth, floor;
  int32_t parent_cell = 0, cell = 0;
  RoomSide side = RoomSide::Left;
};

int32_t DrawBelow(int32_t low, int32_t high) { return Engine::Current().random.Range(low, high); }
int32_t PartOf(int32_t cells, float part) { return static_cast<int32_t>(std::floor(static_cast<float>(cells) * part)); }
// A cell in the outer quarter of a room.
int32_t DrawOuterCell(int32_t cells, RoomSide side) {
  return side == RoomSide::Right ? DrawBelow(PartOf(cells, 0.75f), cells - 1) : DrawBelow(1, PartOf(cells, 0.25f));
}
RoomSide DrawSide() { return DrawBelow(0, 2) != 0 ? RoomSide::Right : RoomSide::Left; }

// Draws up the rooms of one stage. The order of its draws is part of what a seed means.
class RoomPlanner {
 public:
  explicit RoomPlanner(bool spawnFirstDoor) : _spawnFirstDoor(spawnFirstDoor) {
    const auto* dungeon = RowOf<Table_Stage_Dungeon>(_run._dungeonID);
    _use_stairs = dungeon && dungeon->_use_stairs;
    for (const int32_t key : {_run._doorKey_up, _run._doorKey_down, _run._doorKey_in, _run._doorKey_out})
      if (const auto* door = Table_MapObject::GetItem(key)) _widest_door = std::max(_widest_door, door->_cell_max);
  }

  void Plan() {
    PlannedRoom* last = nullptr;
    for (int32_t i = 0; i < _run._mapRoomCount; ++i) last = AddRoomSpawnInfo(last, {DrawCells(), _run._mapPrefab});
    if (EndsWithBoss(_run._clearCondition._type)) {
      const DungeonInfo::BossRoomInfo& boss = _run._bossRoomInfo;
      if (boss._mapPrefab != prefab{})
        AddRoomSpawnInfo(last, {.cells = boss._cellCount, .look = boss._mapPrefab, .is_boss = true});
      else
        last = AddRoomSpawnInfo(last, {.cells = kPlainRoomCells, .look = _run._mapPrefab, .is_boss = true});
    }
    if (_run.IsTower()) AddRoomSpawnInfo(last, {.cells = kPlainRoomCells, .look = _run._mapPrefab, .is_last = true});
    AddExtraRooms();
  }

 private:
  int32_t DrawCells() const { return DrawBelow(_run._mapCellMin, _run._mapCellMax + 1); }

  // Side rooms branch off neither the first nor the last room, nor near the boss.
  bool MayBranch(const PlannedRoom& room) const {
    const auto leads_to_boss = [&](const auto& door) {
      return door->_linkedRoomID >= 0 && _rooms[door->_linkedRoomID]._isBossRoom;
    };
    return room._id != 0 && !room._isBossRoom && !room._isLastRoom && std::ranges::none_of(room._doors, leads_to_boss);
  }

  void AddExtraRooms() {
    std::vector<PlannedRoom*> candidates;
    for (PlannedRoom& room : _rooms)
      if (MayBranch(room)) candidates.push_back(&room);
    Utils::Shuffle(_directions);
    for (int32_t i = 0; i < _run._extraRoomCount; ++i)
      if (!AddExtraRoom(candidates)) return;
  }

  // Tries the candidates from the last. The new room becomes one in place of its parent.
  bool AddExtraRoom(std::vector<PlannedRoom*>& candidates) {
    for (size_t i = candidates.size(); i-- > 0;) {
      PlannedRoom* room =
          AddRoomSpawnInfo(candidates[i], {.cells = DrawCells(), .look = _run._mapPrefab, .is_extra = true});
      if (!room) continue;
      candidates.erase(candidates.begin() + i);
      candidates.insert(candidates.begin() + DrawBelow(0, static_cast<int32_t>(candidates.size())), room);
      return true;
    }
    return false;
  }

  // None when the parent has doors enough, or a side room finds no place.
  PlannedRoom* AddRoomSpawnInfo(PlannedRoom* parent, const RoomWish& wish) {
    if (!parent) return &AddFirstRoom(wish);
    const std::optional<Entrance> entrance = EntranceOf(*parent);
    if (!entrance) return nullptr;
    // No stairs lead to a boss: only a door into the depth begins its entrance.
    std::optional<RoomPlace> place =
        _use_stairs && !wish.is_boss ? PlaceByStairs(*parent, *entrance, wish) : std::nullopt;
    if (!place && wish.is_extra) return nullptr;
    if (!place) place = PlaceBehind(*parent, *entrance, wish);

    PlannedRoom& room = NewRoom(wish, *place, parent->_level + 1);
    Link(*parent, room, *place);
    if (wish.is_last) AddExit(room, place->side);
    return &room;
  }

  PlannedRoom& AddFirstRoom(const RoomWish& wish) {
    PlannedRoom& room = NewRoom(wish, {{0, -DungeonMapMaker::GetRoomSize(wish.is_boss, wish.cells).y}, 0, -1}, 0);
    if (!_spawnFirstDoor) return room;
    if (PlannedDoor* door = AddDoor(room, EMapObjectType::Door_Outside, _run._doorKey_out)) {
      door->_key = kDoorOutOfStage;
      door->_cellID = Within(wish.cells, DrawOuterCell(wish.cells, DrawSide()));
    }
    return room;
  }

  static std::optional<Entrance> EntranceOf(const PlannedRoom& room) {
    const RoomSide by_chance = DrawBelow(0, 2) == 0 ? RoomSide::Right : RoomSide::Left;
    if (room._doors.empty()) return Entrance{by_chance};
    if (room._doors.size() > 2) return std::nullopt;
    const bool is_left = static_cast<float>(room._cellCount) * 0.5f > static_cast<float>(room._doors[0]->_cellID);
    return Entrance{is_left ? RoomSide::Left : RoomSide::Right, room._doors.size() == 2 ? room._doors[1]->_cellID : -1};
  }

  // Above or below the parent, with the two doors in line. None when other rooms are in the way everywhere.
  std::optional<RoomPlace> PlaceByStairs(const PlannedRoom& parent, Entrance entrance, const RoomWish& wish) {
    const Vec2 size = DungeonMapMaker::GetRoomSize(wish.is_boss, wish.cells);
    const int32_t near = PartOf(wish.cells, 0.4f);
    Utils::Shuffle(_directions);
    for (const EDirection direction : _directions) {
      const bool up = direction == EDirection::_1_5 || direction == EDirection::_10_5;
      const bool to_right = direction == EDirection::_1_5 || direction == EDirection::_4_5;
      if (up && parent._floor == -1) continue;
      const int32_t from = DrawStairCell(parent, entrance);
      const int32_t to =
          Within(wish.cells, to_right ? DrawBelow(1, near) : DrawBelow(wish.cells - near, wish.cells - 1));
      const Vec2 pos{parent._rect.x + static_cast<float>(to - from) * -kCell,
                     up ? parent._rect.Top() + _heightGap : parent._rect.y - _heightGap - size.y};
      if (isCollisionOtherRooms({pos.x, pos.y, size.x, size.y}, parent._depth)) continue;
      return RoomPlace{
          pos, parent._depth, parent._floor + (up ? 1 : -1), from, to, to_right ? RoomSide::Left : RoomSide::Right};
    }
    return std::nullopt;
  }

  // A cell at the far side from the entrance, clear of a door that is there already.
  int32_t DrawStairCell(const PlannedRoom& room, Entrance entrance) const {
    const int32_t cells = room._cellCount, taken = entrance.second_door;
    const int32_t span = std::max(PartOf(cells, 0.4f) - (taken != -1 ? 3 : 0), 2);
    const bool goes_left = entrance.side == RoomSide::Right;
    const int32_t cell = Within(cells, goes_left ? DrawBelow(1, span) : DrawBelow(cells - span, cells - 1));
    const bool is_too_near = taken != -1 && std::abs(cell - taken) < _widest_door;
    return Within(cells, is_too_near ? taken + (goes_left ? _widest_door : -_widest_door) : cell);
  }

  // One layer deeper, where nothing is in the way yet.
  RoomPlace PlaceBehind(const PlannedRoom& parent, Entrance entrance, const RoomWish& wish) const {
    const int32_t cells = parent._cellCount;
    const bool goes_right = entrance.side == RoomSide::Left;
    int32_t from = goes_right ? cells - 1 : 1;
    if (_use_stairs) from = goes_right ? DrawBelow(PartOf(cells, 0.7f), cells - 1) : DrawBelow(1, PartOf(cells, 0.3f));
    if (from == entrance.second_door) from += goes_right ? -1 : 1;
    from = Within(cells, from);

    const RoomSide side = wish.is_boss ? RoomSide::Left : DrawSide();
    int32_t to = _run._bossRoomInfo._doorCellID;
    if (!wish.is_boss)
      to = _use_stairs ? DrawOuterCell(wish.cells, side) : side == RoomSide::Right ? wish.cells - 2 : 1;
    to = Within(wish.cells, to);

    const float x = (parent.GetCellPos(from).x - kCell / 2) + static_cast<float>(to) * -kCell - parent._padding_width;
    return {{x, parent._pos.y}, parent._depth + 1, parent._floor, from, to, side};
  }

  bool isCollisionOtherRooms(const Rect& rect, int32_t roomDepth) const {
    return std::ranges::any_of(_rooms, [&](const PlannedRoom& room) {
      const Rect& other = room._rect;
      const Rect grown{other.x - kRoomMargin, other.y - kRoomMargin, other.width + 2 * kRoomMargin,
                       other.height + 2 * kRoomMargin};
      return room._depth == roomDepth && grown.Overlaps(rect);
    });
  }

  PlannedRoom& NewRoom(const RoomWish& wish, const RoomPlace& place, int32_t level) {
    const auto shape = DungeonMapMaker::GetRoomInfo(wish.is_boss, wish.cells);
    return _rooms.emplace_back(PlannedRoom{._id = static_cast<int32_t>(_rooms.size()),
                                           ._prefabKey = wish.look,
                                           ._isBossRoom = wish.is_boss,
                                           ._isExtra = wish.is_extra,
                                           ._isLastRoom = wish.is_last,
                                           ._cellCount = wish.cells,
                                           ._depth = place.depth,
                                           ._level = level,
                                           ._floor = place.floor,
                                           ._pos = place.pos,
                                           ._size = shape.size,
                                           ._rect = {place.pos.x, place.pos.y, shape.size.x, shape.size.y},
                                           ._padding_width = shape.padding_width,
                                           ._padding_height = shape.padding_height});
  }

  // The door in the parent, and the one in the room.
  static std::pair<EMapObjectType, EMapObjectType> DoorsBetween(const PlannedRoom& parent, const PlannedRoom& room) {
    using enum EMapObjectType;
    if (room._isBossRoom) return {Door_Boss_Boss, Door_Boss_Lock};
    if (room._depth != parent._depth) return {Door_Inside, Door_Outside};
    return room._floor > parent._floor ? std::pair{Door_Up, Door_Down} : std::pair{Door_Down, Door_Up};
  }

  // The way back is locked.
  void Link(PlannedRoom& parent, PlannedRoom& room, const RoomPlace& place) {
    const auto add = [&](PlannedRoom& in, int32_t cell, EMapObjectType type, const PlannedRoom& to, int32_t to_cell) {
      PlannedDoor* door = AddDoor(in, type, MapObjectManager::GetDoorKey(type));
      if (!door) return;
      door->_cellID = cell;
      door->_linkedRoomID = to._id;
      door->_linkedCellID = to_cell;
      door->_isLock = to._id < in._id;
    };
    const auto [onward, back] = DoorsBetween(parent, room);
    add(parent, place.parent_cell, onward, room, place.cell);
    add(room, place.cell, back, parent, place.parent_cell);
  }

  void AddExit(PlannedRoom& room, RoomSide entrance) {
    PlannedDoor* door = AddDoor(room, EMapObjectType::Door_Inside, _run._doorKey_in);
    if (!door) return;
    const RoomSide far_side = entrance == RoomSide::Right ? RoomSide::Left : RoomSide::Right;
    door->_key = kDoorOutOfStage;
    door->_cellID = Within(room._cellCount, DrawOuterCell(room._cellCount, far_side));
    door->_isLock = _run._isSpawnLockDoor;
  }

  // A door as wide as its row allows, that leads nowhere yet. None without that row.
  PlannedDoor* AddDoor(PlannedRoom& room, EMapObjectType type, int32_t key) {
    const auto* row = RowOf<Table_MapObject>(key);
    if (!row) return nullptr;
    const auto door = std::make_shared<PlannedDoor>();
    door->_index = ++_doorIndex;
    door->_key = key;
    door->_type = type;
    door->_roomID = room._id;
    door->_cellSize = DrawBelow(row->_cell_min, row->_cell_max + 1);
    room.Add(door);
    return door.get();
  }

  // Moves a door's first cell so that all of it stands in a room of so many.
  int32_t Within(int32_t cells, int32_t cell) const { return std::max(std::min(cell, cells - _widest_door), 0); }

  const DungeonInfo& _run = DungeonInfo::Instance();
  std::deque<PlannedRoom>& _rooms = DungeonSpawnInfo::Instance()._rooms;
  const bool _spawnFirstDoor;
  bool _use_stairs = false;
  int32_t _widest_door = 2;  // in cells
  int32_t _doorIndex = 0;
  std::vector<EDirection> _directions{EDirection::_1_5, EDirection::_4_5, EDirection::_7_5, EDirection::_10_5};
};

}  // namespace

DungeonMapMaker::RoomShape DungeonMapMaker::GetRoomInfo(bool is_boss_room, int32_t cellCount) {
  constexpr float kPadding = 0.02f;
  return {{static_cast<float>(cellCount) * kCell + kPadding * 2, is_boss_room ? 3.0f : 1.06f}, kPadding, 0};
}

Vec2 DungeonMapMaker::GetRoomSize(bool is_boss_room, int32_t cellCount) {
  return GetRoomInfo(is_boss_room, cellCount).size;
}

void DungeonMapMaker::SetSpawnInfos(bool spawnFirstDoor) { RoomPlanner(spawnFirstDoor).Plan(); }

Task<> DungeonMapMaker::Make(Unowned, bool loadBackground) {
  const Ref<Map> map = Map::Instance();
  const Ref<MapObjectManager> objects = MapObjectManager::Instance();
  const prefab background = DungeonInfo::Instance()._mapBackPrefab;
  if (loadBackground && background != prefab::None) co_await map->AddBackground(background);
  const std::deque<PlannedRoom> rooms = DungeonSpawnInfo::Instance()._rooms;
  for (const PlannedRoom& room : rooms) {
    co_await map->AddRoom(0, room._prefabKey, room._cellCount, room._depth, room._level, room._floor, room._isBossRoom,
                          room._isExtra, room._isLastRoom, room._pos, room._id);
    for (const auto& door : room._doors) {
      co_await objects->SpawnDoor(door->_key, door->_roomID, door->_cellID, door->_linkedRoomID, door->_linkedCellID,
                                  door->_isLock, door->_cellSize);
    }
  }
}
