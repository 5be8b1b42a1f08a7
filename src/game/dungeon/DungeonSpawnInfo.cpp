/*
 * Holds the plan of a stage and turns it into a message and back. The ListPlanned overloads name
 * the fields of a record once for both directions: WritePlanned walks them to fill a map,
 * ReadPlanned to fill a record, so the two agree on every key. Reading takes two passes, first all
 * rooms and then their contents, because a door may lead to a room that comes later in the list.
 * Ids double as indexes into `_rooms`, so the two must stay in step.
 */
#include "game/dungeon/DungeonSpawnInfo.h"

#include "core/EditorDebug.h"
#include "engine/value/Numbers.h"
#include "game/party/messages/RoomEntry.h"

using namespace engine;

Vec2 DungeonSpawnInfo::RoomInfo::GetCellPos(int32_t cellID, bool isOverCheck) const {
  // Cell 2 of a room at x = 0 with a side padding of 0.02 lies at 2 * 0.36 + 0.02 + 0.18 = 0.92.
  if (isOverCheck && !HasCell(cellID)) return {};
  return {static_cast<float>(cellID) * kCellWidth + (_pos.x + _padding_width) + kCellWidth / 2,
          _pos.y + _padding_height};
}

void DungeonSpawnInfo::RoomInfo::Add(std::shared_ptr<MapObjInfo> object) {
  // The casts go by the record's class, not by `_type`. The plain list comes last because its move
  // empties `object`. A second obstacle replaces the first in `_obstacle`, though both stay in
  // `_mapObjs`.
  if (auto door = std::dynamic_pointer_cast<DoorInfo>(object)) _doors.push_back(std::move(door));
  if (auto obstacle = std::dynamic_pointer_cast<ObstacleInfo>(object)) _obstacle = std::move(obstacle);
  _mapObjs.push_back(std::move(object));
}

// The class chosen here decides which extra fields ListPlanned finds, so a door held in a plain
// record would lose its link in a message. A type without a case, even a number outside the enum,
// gets the plain record.
std::shared_ptr<DungeonSpawnInfo::MapObjInfo> DungeonSpawnInfo::NewMapObjInfo(EMapObjectType type) {
  std::shared_ptr<MapObjInfo> object;
  switch (type) {
    using enum EMapObjectType;
    case Door_Up:
    case Door_Down:
    case Door_Inside:
    case Door_Outside:
    case Door_Boss_Lock:
    case Door_Boss_Boss:
    case GoldenDoor_Opened:
    case GoldenDoor_Closed: object = std::make_shared<DoorInfo>(); break;
    case Garbages:
    case StoneHeap: object = std::make_shared<ObstacleInfo>(); break;
    case Devil_Statue: object = std::make_shared<DevilStatueInfo>(); break;
    default: object = std::make_shared<MapObjInfo>();
  }
  object->_type = type;
  return object;
}

void DungeonSpawnInfo::Clear() {
  _rooms.clear();
  _positionOrder.clear();
}

void DungeonSpawnInfo::ClearMonsterInfos() {
  for (RoomInfo& room : _rooms) room._monsters.clear();
}

DungeonSpawnInfo::RoomInfo* DungeonSpawnInfo::GetRoom(int32_t id) {
  if (id >= 0 && id < std::ssize(_rooms)) return &_rooms[id];
  EditorDebug::Log("Room spawn info is NULL (id = " + std::to_string(id) + ")");
  return nullptr;
}

// ---- The plan as a message ----

namespace {

using Plan = DungeonSpawnInfo;

constexpr int32_t kMostCells = 1000;
constexpr size_t kMostInRoom = 256;

// Each of these hands every field of a record to `field`, with its key in the message.
void ListPlanned(Plan::RoomInfo& room, auto field) {
  // `_rect` is left out, as ReadMessage works it out again from position and size.
  field("id", room._id), field("p", room._prefabKey), field("ce", room._cellCount);
  field("br", room._isBossRoom), field("lr", room._isLastRoom), field("ex", room._isExtra);
  field("de", room._depth), field("le", room._level), field("fl", room._floor);
  field("x", room._pos.x), field("y", room._pos.y), field("sx", room._size.x), field("sy", room._size.y);
  field("pw", room._padding_width), field("ph", room._padding_height);
}

void ListPlanned(Plan::MapObjInfo& object, auto field) {
  field("t", object._type), field("id", object._uid), field("ky", object._key);
  field("r", object._roomID), field("c", object._cellID), field("cs", object._cellSize);
  // Doors and statues both use "lr" and "lc", which can't clash because an object has a map of its
  // own. A door's `_index` isn't sent and stays 0 in a plan that was read.
  if (auto* door = dynamic_cast<Plan::DoorInfo*>(&object))
    field("lr", door->_linkedRoomID), field("lc", door->_linkedCellID), field("lo", door->_isLock);
  if (auto* obstacle = dynamic_cast<Plan::ObstacleInfo*>(&object)) field("h", obstacle->_hp);
  if (auto* statue = dynamic_cast<Plan::DevilStatueInfo*>(&object))
    field("lr", statue->_linkedRoomID), field("lc", statue->_linkedCellID), field("re", statue->_released);
}

void ListPlanned(Plan::MonsterInfo& monster, auto field) {
  field("id", monster._uid), field("r", monster._roomID), field("ky", monster._key), field("h", monster._hp);
  field("x", monster._x), field("di", monster._direction), field("de", monster._delay);
}

ValueMap WritePlanned(auto& record) {
  ValueMap map;
  ListPlanned(record, [&]<class T>(std::string_view key, const T& field) {
    if constexpr (std::is_enum_v<T>)
      map[key] = static_cast<int32_t>(field);
    else
      map[key] = field;
  });
  return map;
}

// Anything but a number of a sensible size reads as 0.
double PlannedNumber(const Value* value) {
  const double number = value ? NetRooms::NumberOf(*value).value_or(0) : 0;
  // NaN fails this comparison too and gives 0. The bound keeps the later conversion to int32_t in
  // range: 3000000000 reads as 0.
  return std::abs(number) <= std::numeric_limits<int32_t>::max() ? number : 0;
}

void ReadPlanned(const ValueMap& map, auto& record) {
  ListPlanned(record, [&]<class T>(std::string_view key, T& field) {
    // A missing key overwrites the record's default as well: a door without "lr" gets room 0, not
    // -1.
    const Value* value = map.Find(key);
    // Integers, flags and enums share the last branch, where halves go to the even number: 2.5
    // gives 2, 3.5 gives 4.
    if constexpr (std::is_same_v<T, std::string>)
      field = value ? value->ToText() : "";
    else if constexpr (std::is_same_v<T, float>)
      field = static_cast<float>(PlannedNumber(value));
    else
      field = static_cast<T>(ToInt32(RoundToEven(PlannedNumber(value))));
  });
}

// The pointers lead into `map`, which must outlive them. Entries that aren't maps don't count
// towards `most`.
std::vector<const ValueMap*> PlannedMaps(const ValueMap& map, std::string_view key, size_t most) {
  std::vector<const ValueMap*> maps;
  if (const ValueList* list = map.FindList(key))
    for (const Value& entry : *list)
      if (entry.Map() && maps.size() < most) maps.push_back(entry.Map());
  return maps;
}

bool LeadsSomewhere(const Plan& plan, const Plan::MapObjInfo& object) {
  const auto exists = [&](int32_t room, int32_t cell) {
    return room >= 0 && room < std::ssize(plan._rooms) && plan._rooms[room].HasCell(cell);
  };
  // For room -1 the linked cell isn't looked at. A statue has no such exception, and what is
  // neither door nor statue passes.
  if (const auto* door = dynamic_cast<const Plan::DoorInfo*>(&object))
    return door->_linkedRoomID == -1 || exists(door->_linkedRoomID, door->_linkedCellID);
  const auto* statue = dynamic_cast<const Plan::DevilStatueInfo*>(&object);
  return !statue || exists(statue->_linkedRoomID, statue->_linkedCellID);
}

void ReadRoomContents(const ValueMap& map, const Plan& plan, Plan::RoomInfo& room) {
  for (const ValueMap* entry : PlannedMaps(map, "mo", kMostInRoom)) {
    // The type is read ahead of the other fields because it decides the class, and with it the
    // keys that ReadPlanned looks for.
    auto object = Plan::NewMapObjInfo(static_cast<EMapObjectType>(ToInt32(PlannedNumber(entry->Find("t")))));
    ReadPlanned(*entry, *object);
    object->_cellSize = std::min(object->_cellSize, room._cellCount);
    if (object->_roomID == room._id && room.HasCell(object->_cellID) && LeadsSomewhere(plan, *object))
      room.Add(std::move(object));
  }
  for (const ValueMap* entry : PlannedMaps(map, "ms", kMostInRoom)) {
    Plan::MonsterInfo monster;
    ReadPlanned(*entry, monster);
    if (monster._roomID == room._id) room._monsters.push_back(std::move(monster));
  }
}

}  // namespace

ValueMap DungeonSpawnInfo::ToMessage() const {
  ValueList rooms;
  // A copy, because ListPlanned wants a record it may change and this method is const. The map
  // objects are still shared with the plan, so nothing here may alter them.
  for (RoomInfo room : _rooms) {
    ValueList objects, monsters;
    for (const auto& object : room._mapObjs) objects.push_back(WritePlanned(*object));
    for (MonsterInfo& monster : room._monsters) monsters.push_back(WritePlanned(monster));
    ValueMap map = WritePlanned(room);
    map["mo"] = std::move(objects);
    map["ms"] = std::move(monsters);
    rooms.push_back(std::move(map));
  }
  return {{"ro", std::move(rooms)}, {"po", ValueList(_positionOrder.begin(), _positionOrder.end())}};
}

void DungeonSpawnInfo::ReadMessage(const ValueMap& message) {
  if (_isFinished) return;
  Clear();
  const auto rooms = PlannedMaps(message, "ro", kMostRooms);
  for (const ValueMap* map : rooms) {
    RoomInfo& room = _rooms.emplace_back();
    ReadPlanned(*map, room);
    // The place in the list replaces the id that was sent, since GetRoom, the links and the second
    // pass use it as an index.
    room._id = static_cast<int32_t>(_rooms.size()) - 1;
    // A count of 0 becomes 1, and 5000 becomes 1000.
    room._cellCount = std::clamp(room._cellCount, 1, kMostCells);
    room._depth = std::clamp(room._depth, 0, kMostRooms);
    room._rect = {room._pos.x, room._pos.y, room._size.x, room._size.y};
  }
  // `rooms` and `_rooms` have the same order and length, so the id finds the map that a room was
  // read from.
  for (RoomInfo& room : _rooms) ReadRoomContents(*rooms[room._id], *this, room);
  if (const ValueList* members = message.FindList("po"))
    for (const Value& member : *members)
      if (_positionOrder.size() < kMostInRoom) _positionOrder.push_back(member.ToText());
  _isFinished = true;
}
