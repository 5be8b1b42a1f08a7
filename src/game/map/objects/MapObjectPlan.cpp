/*
 * Decides which objects stand in which cells of a dungeon before any is spawned. SetSpawnInfos
 * first deals the run's own objects out to the rooms, statues ahead of the rest, and then fills up
 * with boss room and common objects. Each object placed is added to its room's list, and the
 * search for free cells reads that same list, so earlier steps take space from later ones. Chance
 * comes from the engine's shared random source, so adding or reordering draws changes the plan
 * that follows.
 */
#include "game/map/objects/MapObjectPlan.h"

#include "core/UtilsChance.h"
#include "data/lookups/Rows.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/map/objects/MapObjectManager.h"

namespace MapObjectPlan {
namespace {

using Room = DungeonSpawnInfo::RoomInfo;
using Statue = DungeonSpawnInfo::DevilStatueInfo;

constexpr auto kStatueKey = static_cast<int32_t>(EMapObjectKey::DevilStatue);

// An object and the room that it is meant for.
struct Assignment {
  std::string uid;
  int32_t key;
  Room* room;
};

engine::Random& Dice() { return engine::Engine::Current().random; }

template <class List>
auto& AnyOf(List& list) {
  // The list must not be empty. The upper bound of Range is left out, so the result is a valid
  // index.
  return list[static_cast<size_t>(Dice().Range(0, static_cast<int32_t>(list.size())))];
}

// Draws an entry, each as likely as its weight says; the list's end if they weigh nothing.
template <class List, class Weight>
auto DrawWeighted(List& list, Weight weight) {
  // With weights 2, 0 and 3 the total is 5. A draw of 0 or 1 falls below zero at the first entry;
  // 2, 3 or 4 gets past it and ends at the third. The entry of weight 0 cannot be chosen. The
  // caller has to compare the result with end().
  int32_t total = 0;
  for (const auto& entry : list) total += weight(entry);
  int32_t left = Dice().Range(0, total);
  return std::ranges::find_if(list, [&](const auto& entry) { return (left -= weight(entry)) < 0; });
}

// Two half-open ranges overlap if each begins before the other ends. An object at cell 3 of width
// 2 covers 3 and 4, so a width of 1 is refused at 4 and free at 5. Doors in the list count as
// well.
bool IsTaken(const Room& room, int32_t first, int32_t count) {
  return std::ranges::any_of(room._mapObjs, [&](const auto& object) {
    return object->_cellID < first + count && first < object->_cellID + object->_cellSize;
  });
}

std::vector<int32_t> FreeStartCells(const Room& room, int32_t size) {
  std::vector<int32_t> cells;
  // In a room of 10 cells a width of 3 can start at 0 to 7. A width below 1 is counted as 1 here,
  // so the start stays inside the room.
  for (int32_t cell = 0; cell + std::max(size, 1) <= room._cellCount; ++cell)
    if (!IsTaken(room, cell, size)) cells.push_back(cell);
  return cells;
}

// Finds a cell for a statue beside the door at that cell: on the side that is drawn, or else on the other. None if
// neither is free.
std::optional<int32_t> CellBeside(int32_t door, const Room& room, int32_t statue_size) {
  int32_t door_size = 1;
  for (const auto& other : room._doors)
    if (other->_cellID == door) door_size = other->_cellSize;
  // A door at cell 1 has hardly any room to its left, and one at the last cell but one hardly any
  // to its right, so there the side is fixed; elsewhere it is an even draw. With a door of width 1
  // at cell 4 and a statue of width 2, right is 5 and left is 2.
  const bool goes_right = door == 1 || (door != room._cellCount - 2 && Dice().Range(0, 2) == 0);
  const int32_t right = door + door_size, left = door - statue_size;
  for (const int32_t cell : {goes_right ? right : left, goes_right ? left : right})
    if (cell >= 0 && cell + statue_size <= room._cellCount && !IsTaken(room, cell, statue_size)) return cell;
  return {};
}

// All but the first room and the boss's.
std::vector<Room*> EligibleRooms() {
  std::vector<Room*> rooms;
  for (Room& room : DungeonSpawnInfo::Instance()._rooms) rooms.push_back(&room);
  // A single room is kept unless it is the boss's, so the result can be empty; PlanRunObjects
  // deals with that.
  if (rooms.size() > 1) rooms.erase(rooms.begin());
  if (const auto boss = std::ranges::find(rooms, true, &Room::_isBossRoom); boss != rooms.end()) rooms.erase(boss);
  return rooms;
}

bool LeadsToBoss(const Room* room) {
  const auto& all = DungeonSpawnInfo::Instance()._rooms;
  return std::ranges::any_of(room->_doors, [&](const auto& door) {
    const int32_t id = door->_linkedRoomID;
    // The id serves as an index into the rooms, so it is checked against both ends first.
    return id >= 1 && id < std::ssize(all) && all[static_cast<size_t>(id)]._isBossRoom;
  });
}

// Chooses up to one room in seven for statues: the more monsters it has, the likelier.
std::vector<Assignment> AssignStatues(std::vector<Room*> rooms) {
  // Counted before the rooms next to the boss are taken out. Fifteen rooms allow two statues, and
  // six allow none. Each further draw then has one chance in four to take one away, and the first
  // that fails ends this.
  size_t count = rooms.size() / 7;
  while (count > 0 && Dice().Range(0, 4) == 3) --count;

  const auto monsters = [](const Room* room) { return static_cast<int32_t>(room->_monsters.size()); };
  std::erase_if(rooms, LeadsToBoss);
  std::ranges::stable_sort(rooms, std::greater(), monsters);
  std::vector<Assignment> statues;
  for (; count > 0; --count) {
    // Squared, so a room with three monsters weighs 9 against 1 for a room with one. If no room
    // left has monsters, nothing is drawn and the turn is used up.
    const auto chosen = DrawWeighted(rooms, [&](const Room* room) { return monsters(room) * monsters(room); });
    if (chosen == rooms.end()) continue;
    statues.push_back({"", kStatueKey, *chosen});
    // The list is this function's own copy, so a room can be struck off here to keep a second
    // statue from drawing it.
    rooms.erase(chosen);
  }
  return statues;
}

// Deals the run's objects out to the rooms in turn, then moves a few.
std::vector<Assignment> Assign(const std::vector<Room*>& rooms, bool with_statues) {
  // A copy, so the shuffle leaves the order in DungeonInfo alone. The rooms must not be empty,
  // because the dealing below divides by their number: with 3 rooms, objects 0 and 3 both go to
  // the first.
  std::vector<DungeonInfo::MapObjectInfo> objects = DungeonInfo::Instance()._mapObjs;
  Utils::Shuffle(objects);
  std::vector<Assignment> assigned = with_statues ? AssignStatues(rooms) : std::vector<Assignment>();
  for (size_t i = 0; i < objects.size(); ++i)
    assigned.push_back({objects[i]._uid, objects[i]._key, rooms[i % rooms.size()]});
  // Zero to two moves, which make the even dealing a little uneven. A statue can be moved too, and
  // the new room may be the old one.
  for (int32_t moves = Dice().Range(0, 3); moves > 0 && !assigned.empty(); --moves) {
    Assignment& moved = AnyOf(assigned);
    moved.room = AnyOf(rooms);
  }
  return assigned;
}

void PlanRunObjects(bool with_statues) {
  std::vector<Room*> rooms = EligibleRooms();
  // Where there is no other, the first room takes what the server has put into the stage.
  if (rooms.empty() && !DungeonSpawnInfo::Instance()._rooms.empty()) rooms = {&DungeonSpawnInfo::Instance()._rooms[0]};
  if (rooms.empty()) return;

  const bool is_for_beginners = DungeonInfo::Instance().IsForBeginners();
  std::vector<Assignment> refused;
  const std::vector<Assignment> assigned = Assign(rooms, with_statues);
  // Statues go first, as they need cells right beside a door. One that finds no place is dropped
  // and not tried elsewhere, and in a run for beginners none is placed.
  for (const auto& [uid, key, room] : assigned)
    if (key == kStatueKey && !is_for_beginners) AddToRoomSpawnInfo_DevilStatues(uid, key, *room);
  for (const Assignment& one : assigned)
    if (one.key != kStatueKey && !AddToRoomSpawnInfo(one.uid, one.key, *one.room)) refused.push_back(one);

  for (auto one = refused.rbegin(); one != refused.rend(); ++one) {
    Utils::Shuffle(rooms);
    // An object refused by its own room tries all of them in a random order. If none takes it, it
    // is left out of the plan.
    for (Room* room : rooms)
      if (AddToRoomSpawnInfo(one->uid, one->key, *room)) break;
  }
}

void PlanBossRoomObjects(Room& room) {
  const DungeonInfo::BossRoomInfo& boss = DungeonInfo::Instance()._bossRoomInfo;
  std::vector<int32_t> keys = boss._mapObjs;
  std::erase(keys, 0);
  // AnyOf needs at least one entry, so a list with nothing but zeros ends here. The same key may
  // be drawn several times.
  if (keys.empty()) return;
  for (int32_t count = Dice().Range(boss._mapObjCount_min, boss._mapObjCount_max); count > 0; --count)
    AddToRoomSpawnInfo("", AnyOf(keys), room);
}

void PlanCommonObjects(Room& room) {
  const DungeonInfo& run = DungeonInfo::Instance();
  for (int32_t count = Dice().RangeInclusive(run._commMapObjectCount_min, run._commMapObjectCount_max); count > 0;
       --count) {
    const auto drawn = DrawWeighted(run._commonMapObjInfos, [](const auto& entry) { return entry._weight; });
    // One that does not fit is not drawn again, so a crowded room gets fewer than the count.
    if (drawn != run._commonMapObjInfos.end()) AddToRoomSpawnInfo("", drawn->_key, room);
  }
}

}  // namespace

std::shared_ptr<DungeonSpawnInfo::MapObjInfo> NewSpawnInfo(const std::string& uid, int32_t key) {
  const auto* row = RowOf<Table_MapObject>(key);
  if (!row) return nullptr;
  auto object = DungeonSpawnInfo::NewMapObjInfo(row->_type);
  // NewMapObjInfo chooses the record's class by kind, and only an obstacle's has hit points: 8 to
  // 11, as the upper bound is left out.
  if (auto* pile = dynamic_cast<DungeonSpawnInfo::ObstacleInfo*>(object.get())) pile->_hp = Dice().Range(8, 12);
  object->_uid = uid;
  object->_key = key;
  object->_type = row->_type;
  object->_cellSize = Dice().RangeInclusive(row->_cell_min, row->_cell_max);
  return object;
}

bool AddToRoomSpawnInfo(const std::string& uid, int32_t key, Room& room) {
  const auto object = NewSpawnInfo(uid, key);
  if (!object || (MapObjectManager::IsObstacle(object->_type) && room._obstacle)) return false;
  // A background takes no cell, so it is added even to a full room.
  if (object->_type != EMapObjectType::Background) {
    const std::vector<int32_t> cells = FreeStartCells(room, object->_cellSize);
    if (cells.empty()) return false;
    object->_cellID = AnyOf(cells);
  }
  object->_roomID = room._id;
  room.Add(object);
  return true;
}

bool AddToRoomSpawnInfo_DevilStatues(const std::string& uid, int32_t key, Room& room) {
  if (room._isLastRoom || room._doors.empty()) return false;
  // The door with the lowest linked room counts as the way back: with doors to rooms 2 and 4 it is
  // the one to 2. A negative link gives no room, and so no statue.
  const auto door = *std::ranges::min_element(room._doors, {}, &DungeonSpawnInfo::DoorInfo::_linkedRoomID);
  Room* behind = door->_linkedRoomID >= 0 ? DungeonSpawnInfo::Instance().GetRoom(door->_linkedRoomID) : nullptr;
  const auto first = std::dynamic_pointer_cast<Statue>(NewSpawnInfo(uid, key));
  const auto twin = std::dynamic_pointer_cast<Statue>(NewSpawnInfo(uid, key));
  // Both records come from the same key and so have the same class; checking the first covers the
  // twin.
  if (!behind || !first) return false;

  // Both cells are found before either record is added, so a failure leaves the two rooms as they
  // were. The widths are drawn separately and may differ.
  const std::optional<int32_t> here = CellBeside(door->_cellID, room, first->_cellSize);
  const std::optional<int32_t> there = CellBeside(door->_linkedCellID, *behind, twin->_cellSize);
  if (!here || !there) return false;
  // Each statue gets its own place and, as its link, the place of the other, so either can be
  // found from its twin. Only the twin in the room behind starts out released.
  twin->_linkedRoomID = first->_roomID = room._id;
  twin->_linkedCellID = first->_cellID = *here;
  first->_linkedRoomID = twin->_roomID = behind->_id;
  first->_linkedCellID = twin->_cellID = *there;
  twin->_released = true;
  room.Add(first);
  behind->Add(twin);
  return true;
}

}  // namespace MapObjectPlan

// The run's objects come first, so the fillers cannot take their cells. The boss room gets common
// objects as well as its own.
void MapObjectManager::SetSpawnInfos(bool isSpawnDevilStatue) {
  MapObjectPlan::PlanRunObjects(isSpawnDevilStatue);
  for (DungeonSpawnInfo::RoomInfo& room : DungeonSpawnInfo::Instance()._rooms) {
    if (room._isBossRoom) MapObjectPlan::PlanBossRoomObjects(room);
    MapObjectPlan::PlanCommonObjects(room);
  }
}
