// The rooms of the first cellar, and what lies in them.
#include "game/dungeon/DungeonMapMaker.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/RoomScenery.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Obstacle.h"
#include "game/tutorial/TutorialManager.h"
#include "tables/Tutorial.h"

using namespace engine;

namespace {

using RoomRow = Table_Tutorial_Map::Values;

// Finds the place at which the door of a room lines up with that of the room before.
Vec2 PlaceAfter(const Rect& before, const RoomRow& before_row, const RoomRow& row) {
  constexpr float kBetweenFloors = 0.6f;
  // Both doors must share one x. With the old room at 10, its door in cell 8 and the new door in
  // cell 1, the new room starts 7 cell widths to the right of 10.
  const float x = before.x + static_cast<float>(before_row._door_2_cell - row._door_1_cell) * MapRoom::CELL_WIDTH;
  if (row._floor == before_row._floor) return {x, before.y};
  if (row._floor > before_row._floor) return {x, before.Top() + kBetweenFloors};
  // A room's y is its lower edge, so a room below must also be lowered by its own height. Under a
  // room at y = 0, one of height 3 goes to -3.6.
  return {x, before.y - kBetweenFloors - DungeonMapMaker::GetRoomSize(false, row._room_size).y};
}

// Room and row are taken by value, so the coroutine has its own copies while it waits for things
// to spawn.
Task<> Furnish(Ref<MapRoom> room, RoomRow row) {
  // The shorter list sets the end, so an id without a cell is ignored. An id of 0 leaves its place
  // empty.
  for (size_t i = 0; i < std::min(row._obj_id.size(), row._obj_cell.size()); ++i) {
    if (row._obj_id[i] == 0) continue;
    const Ref<MapObject> thing = co_await MapObjectManager::Instance()->Spawn(row._obj_id[i]);
    // The cast of a null thing gives null, so a failed spawn passes through here and is skipped
    // again below.
    if (auto* pile = dynamic_cast<Obstacle*>(thing.get()))
      pile->CreateColliderEntity(room->engine().random.RangeInclusive(8, 11));
    if (thing) thing->SetMapRoomID_CellID(room->pID(), row._obj_cell[i]);
  }
}

}  // namespace

// Rooms are made one after another in the order of the table, since the place of each depends on
// the finished room before it. The first stands at the origin.
Task<> TutorialManager::MakeMap() {
  const RoomRow* before_row = nullptr;
  Ref<MapRoom> before;
  for (int32_t level = 0; const RoomRow* row : Table_Tutorial_Map::_list) {
    const Vec2 place = before ? PlaceAfter(before->pRect(), *before_row, *row) : Vec2{};
    const Ref<MapRoom> room = co_await Map::Instance()->AddRoom(0, row->_resource, row->_room_size, row->_depth,
                                                                level++, row->_floor, false, false, false, place);
    StopScrollers(*room, true);
    if (before) {
      MapObjectManager& things = *MapObjectManager::Instance();
      // A passage is two doors, one in each room, each naming the other's room and cell as its
      // goal. They need the ids of both rooms, so they can only be made once the later room
      // exists.
      co_await things.SpawnDoor(before_row->_door_2_id, before->pID(), before_row->_door_2_cell, room->pID(),
                                row->_door_1_cell, false);
      co_await things.SpawnDoor(row->_door_1_id, room->pID(), row->_door_1_cell, before->pID(),
                                before_row->_door_2_cell, false);
    }
    co_await Furnish(room, *row);
    before_row = row;
    before = room;
  }
}

void TutorialManager::StopScrollers(const MapRoom& room, bool stop) {
  for (RoomScroller* scroller : room.object().GetComponentsInChildren<RoomScroller>(true)) scroller->pIsStop(stop);
}

// Gives the first match in the manager's order. The cast is unchecked and relies on the manager
// holding nothing but map objects.
MapObject* TutorialManager::FindMapObject(EMapObjectType type) {
  for (const Ref<Entity>& entity : MapObjectManager::Instance()->pEntities())
    if (auto* thing = static_cast<MapObject*>(entity.get()); thing && thing->pType() == type) return thing;
  return nullptr;
}

void TutorialManager::RedistributeItems() {
  const Inventory& inventory = Inventory::Instance();
  std::vector<std::shared_ptr<Slot>> first_worn, books, others;
  for (const auto& slot : inventory.pEquipSlots())
    if (slot->_itemInfo && first_worn.empty()) first_worn.push_back(slot);
  for (const auto& slot : inventory.pInvenSlots())
    if (slot->_itemInfo) (slot->_itemInfo->Type() == EItemType::SkillBook ? books : others).push_back(slot);

  if (MapObject* shelf = FindMapObject(EMapObjectType::Shelf)) shelf->SetItems(others);
  if (MapObject* chest = FindMapObject(EMapObjectType::TreasureBox)) chest->SetItems(first_worn);
  if (MapObject* bookshelf = FindMapObject(EMapObjectType::BookShelf)) bookshelf->SetItems(books);
  // Emptying comes last because the lists above share these very slots with the inventory. Done
  // earlier, it would hand emptied slots to the shelf, the chest and the bookshelf.
  for (const auto& slot : inventory.pEquipSlots()) slot->Empty();
  for (const auto& slot : inventory.pInvenSlots()) slot->Empty();
}
