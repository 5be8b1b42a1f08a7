/*
 * Builds rooms from templates, keeps them in one list and answers questions about them by id.
 * Templates load in coroutines, and a room joins the list only after its Init has succeeded, so
 * its index there is its id and callers have to await one room before ordering the next. Each
 * depth has one layer object with its rooms below it. Show brings one layer to the front, parks
 * the others and switches the renderers room by room. Entities are handed on to the room that
 * their own room id names.
 */
#include "game/map/Map.h"

#include "app/assets/ResourceManager.h"
#include "core/UtilsScene.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/Rows.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/RoomScenery.h"
#include "game/map/objects/MapObjectManager.h"

using namespace engine;

REGISTER_COMPONENT(Map);

// Layers out of view wait here, where the main camera does not see them.
static constexpr float kParkedZ = -500;

// ---- Building ----

struct Map::RoomOrder {
  int32_t region = 0;
  prefab res{};
  int32_t cellCount = 0, depth = 0, level = 0, floor = 0;
  bool isBoss = false, isExtra = false, isLastRoom = false;
  Vec2 pos{};
  int32_t id = -1;
};

// Floors before converting, so that a place just left of the origin gives cell -1 and not 0.
static int32_t CellAt(float x) { return ToInt32(std::floor(x / MapRoom::CELL_WIDTH)); }

// Counts the cells between the template's two markers.
static int32_t MeasureCells(SceneObject& art) {
  constexpr float kMarkersBeyond = 1.28f;
  SceneObject* left = Utils::FindChildByName(&art, "StaticLeft");
  SceneObject* right = Utils::FindChildByName(&art, "StaticRight");
  if (!left || !right) {
    LogError("map", "a room without a count of cells needs StaticLeft and StaticRight");
    return 0;
  }
  // The markers only serve to measure, so they are hidden in the finished room. Their positions
  // can still be read.
  left->SetActive(false);
  right->SetActive(false);
  // A part of a cell counts as a whole one: 3.5 cells between the markers, after the margin, floor
  // to 3 and give 4.
  return CellAt((right->Position() - left->Position()).Length() - kMarkersBeyond) + 1;
}

// Makes the missing layers up to this depth as well, so asking for depth 2 first creates depth_1
// to depth_3. The depth must not be negative; CoAddRoom turns such orders away before they get
// here.
SceneObject& Map::LayerOf(int32_t depth) {
  while (std::ssize(_transDepths) <= depth)
    _transDepths.push_back(&object().AddChild(Format("depth_{0}", _transDepths.size() + 1)));
  return *_transDepths[static_cast<size_t>(depth)];
}

Job<Ref<MapRoom>> Map::AddRoom(int32_t region_id, prefab res, int32_t cellCount, int32_t depth, int32_t level,
                               int32_t floor, bool isBoss, bool isExtra, bool isLastRoom, Vec2 pos, int32_t id) {
  return Start(CoAddRoom({region_id, res, cellCount, depth, level, floor, isBoss, isExtra, isLastRoom, pos, id}));
}

Task<Ref<MapRoom>> Map::CoAddRoom(RoomOrder order) {
  const SceneObject* source = co_await ResourceManager::Instance().LoadAddressable(order.res);
  // Checked after the load, because the count can change during the wait. With two rooms in the
  // list, an id of 2 or -1 passes and 3 is refused. Nothing is awaited from here on, so the count
  // still holds when the room is filed.
  if ((order.id != -1 && order.id != pRoomCount()) || order.depth < 0) {
    LogError("map", "room count error");
    co_return nullptr;
  }
  if (!source) co_return nullptr;
  SceneObject& holder = AddHolder(order);
  // A room is changed too much to be pooled, and so it also keeps its lamps.
  SceneObject& art = Instantiate(*source, &holder);
  if (order.cellCount == 0) order.cellCount = MeasureCells(art);
  co_return SetUpRoom(holder, order);
}

SceneObject& Map::AddHolder(const RoomOrder& order) {
  // Extra wins over boss if both are set. The names count from 1, so Room_1 has the id 0.
  const char* name = order.isExtra ? "ExtraRoom_{0}" : order.isBoss ? "BossRoom_{0}" : "Room_{0}";
  return LayerOf(order.depth).AddChild(Format(name, pRoomCount() + 1));
}

MapRoom* Map::SetUpRoom(SceneObject& holder, const RoomOrder& order) {
  MapRoom& room = holder.AddComponent<MapRoom>();
  // The count before the push below is the id of the new room. A room that fails is destroyed with
  // its holder and never listed, which keeps the ids free of gaps.
  if (!room.Init(order.region, pRoomCount(), order.depth, order.level, order.floor, order.cellCount, order.isBoss,
                 order.isExtra, order.isLastRoom, order.pos)) {
    holder.Destroy();
    return nullptr;
  }
  _map_rooms.push_back(&room);
  return &room;
}

void Map::CreateField_TESTING(int32_t region) {
  constexpr int32_t kCells = 160;
  // Half the strip lies left of the origin. With no padding, set below, 160 cells run from -80 to
  // +80 cell widths.
  const RoomOrder order{.region = region, .cellCount = kCells, .pos = {-kCells * MapRoom::CELL_HALF_WIDTH, 0}};
  SceneObject& holder = AddHolder(order);
  // There is no template here, so the RoomInfo that MapRoom::Init insists on is made by hand,
  // before SetUpRoom.
  auto& measures = holder.AddChild("Field").AddComponent<Duskmere::RoomInfo>();
  measures.padding_width = measures.padding_height = 0;
  SetUpRoom(holder, order);
}

Job<> Map::AddBackground(prefab res) { return Start(CoAddBackground(res)); }

Task<> Map::CoAddBackground(prefab res) {
  ResourceManager& resources = ResourceManager::Instance();
  // Hangs below the map itself and not below a layer, which is why neither Clear nor the parking
  // of layers touches it.
  if (const SceneObject* source = co_await resources.LoadAddressable(res))
    resources.InstantiatePrefab(*source, &object());
}

static Task<> BuildArena(Ref<Map> map, std::optional<Table_FriendlyPVP_Map::Values> row) {
  if (row) co_await map->AddRoom(0, row->_res, row->_cell_size);
}

Job<> Map::CreateMap_FriendlyPVP(const Table_FriendlyPVP_Map::Values* row) {
  // Copies the row, so that the coroutine does not depend on the caller's pointer while it waits.
  return Start(BuildArena(this, row ? std::optional(*row) : std::nullopt));
}

void Map::Clear() {
  // The list is emptied before the first layer goes, so whatever looks at it during the
  // destruction finds no half-destroyed layers. With the rooms cleared too, the next room gets the
  // id 0 again.
  for (const Ref<SceneObject>& layer : std::exchange(_transDepths, {}))
    if (layer) layer->Destroy();
  _map_rooms.clear();
}

// ---- Villages ----

static std::vector<MapObject*> StaticObjectsOf(const MapRoom& room) {
  std::vector<MapObject*> objects = room.object().GetComponentsInChildren<MapObject>(true);
  std::erase_if(objects, [](const MapObject* object) { return !object->IsStaticObject(); });
  return objects;
}

// Moves the room of a house, so that its door lies behind the building's.
static void LineUp(MapRoom& inner, const MapRoom& master) {
  const std::vector<MapObject*> buildings = StaticObjectsOf(master);
  for (const MapObject* door : inner.object().GetComponentsInChildren<MapObject>(true)) {
    const auto building =
        std::ranges::find(buildings, door->_static_connected_parent_mapobject_type, &MapObject::_static_object_type);
    if (building == buildings.end()) continue;
    inner.object().SetPosition(inner.object().Position() + Vec3((*building)->GetPosV2().x - door->GetPosV2().x, 0));
    return;
  }
}

Job<bool> Map::CreateRegion(int32_t region_id) { return Start(CoCreateRegion(region_id)); }

Task<bool> Map::CoCreateRegion(int32_t region_id) {
  co_await ResourceManager::Instance().AssetRefContainer().Prefab.ReadAhead(RegionRooms(region_id));
  Ref<MapRoom> master;
  if (const auto* outside = RowOf<Table_World>(region_id); outside && outside->_res != prefab::None)
    master = co_await AddRoom(region_id, outside->_res, 0);
  if (master) co_await CoSettleStaticObjects(master, true);

  const auto* inside = RowOf<Table_World_Rooms>(region_id);
  for (size_t slot = 0; inside && slot < inside->_res.size(); ++slot) {
    if (inside->_res[slot] == prefab::None) continue;
    // Depth 0 is outdoors, so slot 0 goes to depth 1. An empty slot still keeps its depth: slot 2
    // stands on depth 3 even if slot 1 is empty. Room ids, in contrast, run on without gaps.
    const Ref<MapRoom> room = co_await AddRoom(region_id, inside->_res[slot], 0, static_cast<int32_t>(slot) + 1);
    if (!room) continue;
    if (master) LineUp(*room, *master);
    co_await CoSettleStaticObjects(room, false);
  }
  co_return true;
}

// Puts the buildings and people of a template on their cells, and tells the manager of them.
Task<> Map::CoSettleStaticObjects(Ref<MapRoom> room, bool is_master) {
  const std::vector<MapObject*> found = StaticObjectsOf(*room);
  // Held as Refs, because things or the room itself may be destroyed while a figure is being
  // awaited; each pass checks both again.
  for (const Ref<MapObject>& thing : std::vector<Ref<MapObject>>(found.begin(), found.end())) {
    if (!thing || !room) continue;
    SceneObject& place = thing->object();
    thing->_region = room->pRegion();
    // LineUp may have shifted the room of a house, so its things are counted by their local x,
    // while those outdoors go by their x in the world.
    thing->SetMapRoomID_CellID(room->pID(), CellAt(is_master ? place.Position().x : place.LocalPosition().x));
    if (auto* figure = place.GetComponentInChildren<SkeletonRenderer>(true))
      co_await thing->InitMapObjectWithoutSpawn(figure);
    if (MapObjectManager* manager = MapObjectManager::Instance()) manager->AddRegionObject(thing.get());
  }
}

// ---- Rooms and places ----

MapRoom* Map::FindRoom(int32_t id) const {
  return id >= 0 && id < pRoomCount() ? _map_rooms[static_cast<size_t>(id)].get() : nullptr;
}

MapRoom* Map::GetRoom(int32_t id) const {
  MapRoom* room = FindRoom(id);
  if (!room) LogError("map", Format("Room is NULL (id = {0})", id));
  return room;
}

MapRoom* Map::GetMapRoom(int32_t region_id) const {
  const auto found = std::ranges::find(_map_rooms, region_id, &MapRoom::pRegion);
  return found == _map_rooms.end() ? nullptr : found->get();
}

// The range is added on all four sides: a room from 0 to 20 with a range of 5 reaches from -5 to
// 25. The room itself always counts, and rooms of another depth never do.
static bool IsNear(const MapRoom& other, const MapRoom& room, int32_t range) {
  const Rect rect = room.pRect();
  const auto more = static_cast<float>(range);
  const Rect grown{rect.x - more, rect.y - more, rect.width + 2 * more, rect.height + 2 * more};
  return &other == &room || (other.pDepth() == room.pDepth() && grown.Overlaps(other.pRect()));
}

std::vector<MapRoom*> Map::GetRooms(const MapRoom& room, int32_t range) const {
  std::vector<MapRoom*> near;
  for (const Ref<MapRoom>& other : _map_rooms)
    if (IsNear(*other, room, range)) near.push_back(other.get());
  return near;
}

MapRoom* Map::GetRandomRoom() const {
  std::vector<MapRoom*> rooms;
  // Extra rooms and the last room stay in the draw.
  for (const Ref<MapRoom>& room : _map_rooms)
    if (!room->pIsBoss()) rooms.push_back(room.get());
  return DrawOne(rooms, engine().random);
}

void Map::RefreshMapRect() {
  const Player* hero = Player::Instance();
  // Without a hero or a room for him, the box of the last refresh stays as it was.
  const MapRoom* here = hero ? GetRoom(hero->pRoomID()) : nullptr;
  if (!here) return;
  _mapRect = {};
  for (const Ref<MapRoom>& room : _map_rooms)
    if (room->pDepth() == here->pDepth()) _mapRect = _mapRect.With(room->pRect());
}

Vec2 Map::GetPos(int32_t roomID, int32_t cellID, int32_t size) const {
  const MapRoom* room = GetRoom(roomID);
  if (!room) return {};
  // The middle between the centres of the first and last cell. Three cells from 4 on give the
  // centre of cell 5; two give the border between 4 and 5.
  const Vec2 first = room->GetCellPos(cellID), last = room->GetCellPos(cellID + size - 1);
  return {(first.x + last.x) / 2, first.y};
}

Vec2 Map::GetPos_CenterBottom(int32_t roomID) const {
  const MapRoom* room = GetRoom(roomID);
  return room ? room->GetPos_CenterBottom() : Vec2();
}

Vec2 Map::GetPos_AtFirstCell(int32_t roomID) const {
  const MapRoom* room = GetRoom(roomID);
  return room ? room->GetPos_AtFirstCell() : Vec2();
}

Vec2 Map::GetPos_AtLastCell(int32_t roomID, int32_t offset) const {
  const MapRoom* room = GetRoom(roomID);
  return room ? room->GetPos_AtLastCell(offset) : Vec2();
}

void Map::GetMinMaxXPos(int32_t roomID, float& _xMin, float& _xMax) const {
  // Set first, so that the caller gets 0 and 0 if the room does not exist.
  _xMin = _xMax = 0;
  if (const MapRoom* room = GetRoom(roomID)) room->GetMinMaxXPos(_xMin, _xMax);
}

// ---- Entities ----

void Map::AddToMap(Entity* entity) {
  if (!entity) return;
  if (MapRoom* room = GetRoom(entity->pRoomID())) return room->AddEntity(entity);
  // GetRoom has already logged the id; this line adds whose it was.
  LogError("map", "WRONG ENTITY =" + entity->object().name + " NO Room ID!!");
}

void Map::RemoveFromMap(Entity* entity) {
  // Goes by the entity's present room id, so remove it before giving it a new one. An id without a
  // room is passed over without a log.
  if (MapRoom* room = entity ? FindRoom(entity->pRoomID()) : nullptr) room->RemoveEntity(entity);
}

// ---- View ----

void Map::Show(int32_t roomID, int32_t range) {
  const MapRoom* shown = GetRoom(roomID);
  if (!shown) return;
  for (int32_t depth = 0; depth < std::ssize(_transDepths); ++depth) {
    SceneObject& layer = LayerOf(depth);
    // Rooms leave the renderers of avatars alone, so parking the layer is what takes avatars on
    // other depths out of view.
    layer.SetLocalPosition({layer.LocalPosition().xy(), depth == shown->pDepth() ? 0 : kParkedZ});
  }
  for (const Ref<MapRoom>& room : _map_rooms) room->EnableRenderer(IsNear(*room, *shown, range));
}

void Map::HideAll() {
  for (const Ref<MapRoom>& room : _map_rooms) room->EnableRenderer(false);
}
