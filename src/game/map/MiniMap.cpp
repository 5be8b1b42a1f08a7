/*
 * Builds a flat model of the map, with a tile for each room and markers on it, and films it with a
 * camera of its own. Each depth lies on its own plane along z, and moving that camera along z
 * chooses the one to be seen. Init makes the camera first, then the tiles, and then places both
 * for the hero's room. From there on messages drive the changes, and the handlers find a tile by
 * room id and a marker by cell in _rooms.
 */
#include "game/map/MiniMap.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/CameraManager.h"
#include "core/Messages.h"
#include "core/UtilsScene.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Texture.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Props.h"

using namespace engine;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(MiniMap);

static constexpr int kMiniMapPixels = 256;
static constexpr float kDepthSpacing = 10;  // along z; the camera sees one depth at a time
static constexpr Color kUnknownTile{0.5f, 0.5f, 0.5f, 0.47f}, kFreeTile{1, 1, 1, 0.7f}, kHeroSymbol{0, 0.65f, 0, 1};

// Tiles and camera share this local z: a room at depth 2 lies at 20, and the camera goes to 20
// when the hero enters it.
static float MiniMapDepthOf(const MapRoom& room) { return static_cast<float>(room.pDepth()) * kDepthSpacing; }

// Gives null if the template could not be loaded, so callers test the result.
static SceneObject* MakeSymbol(prefab id, SceneObject& parent) {
  ResourceManager& resources = ResourceManager::Instance();
  const auto source = resources.LoadAddressable(id).Result();
  return source && *source ? &resources.InstantiatePrefab(**source, &parent) : nullptr;
}

static prefab SymbolOf(EMapObjectType type) {
  switch (type) {
    case EMapObjectType::Door_Up:
    case EMapObjectType::Door_Down:
    case EMapObjectType::Door_Inside:
    case EMapObjectType::Door_Outside: return prefab::DoorSimbol;
    case EMapObjectType::Door_Boss_Lock:
    case EMapObjectType::Door_Boss_Boss: return prefab::BossDoorSimbol;
    case EMapObjectType::TreasureBox_Gold: return prefab::GoldTreasureBoxCloseSimbol;
    default: return prefab::None;
  }
}

void MiniMap::OnCreated() {
  Singleton::OnCreated();
  // OnEvent takes whatever is not one of the first three types for OnDespawnEntiy. A type added
  // here needs its own branch there.
  for (const EType type :
       {EType::OnCameraMoved, EType::OnChangeEndedPlayerMapRoom, EType::OnOpenedGoldTreasureBox, EType::OnDespawnEntiy})
    ObserverSystem::Handler::RegListner(this, type);
  Init();
}

void MiniMap::Init() {
  // With x and y at 0, world coordinates of rooms and cells can be used for the model unchanged.
  object().SetPosition({0, 0, kDepthSpacing});
  // The camera outlives a repeated Init, while tiles and markers are made anew and start unknown.
  if (!_camera) Init_Camera();
  Init_Rooms();
  OnCameraMoved();
  if (const Player* hero = Player::Instance()) OnChangePlayerMapRoom(hero->pRoomID());
}

void MiniMap::Init_Camera() {
  SceneObject* holder = MakeSymbol(prefab::Camera_MiniMap, object());
  _camera = holder ? holder->GetComponent<Camera>() : nullptr;
  if (!_camera) return;
  _camera->target = std::make_shared<Texture>(Picture{kMiniMapPixels, kMiniMapPixels, {}});
  Init_PlayerSimbol();
}

void MiniMap::Init_PlayerSimbol() {
  // As a child of the camera the symbol keeps its place in the picture while the map slides
  // beneath it.
  if (const SceneObject* symbol = MakeSymbol(prefab::PlayerSimbol, _camera->object()))
    if (auto* sprite = symbol->GetComponent<SpriteRenderer>()) sprite->color = kHeroSymbol;
}

void MiniMap::Init_Rooms() {
  _gbjRoomsParent = &Utils::CreateGameObj("Rooms", &object());
  _rooms.clear();
  if (!Map::Instance()) return;
  for (const Ref<MapRoom>& room : Map::Instance()->pRooms()) {
    SceneObject* place = MakeSymbol(prefab::Room, *_gbjRoomsParent);
    auto* sprite = place ? place->GetComponent<SpriteRenderer>() : nullptr;
    if (!sprite) continue;
    sprite->size = room->pRect().Size();
    sprite->color = kUnknownTile;
    place->SetLocalPosition({room->pRect().Center(), MiniMapDepthOf(*room)});
    // The reference stays valid while further rooms are added, as a std::map does not move its
    // elements.
    Room& tile = _rooms[room->pID()] = {place, {}};
    for (const MapObject* thing : room->pMapObjects()) {
      const prefab symbol = SymbolOf(thing->pType());
      // A cell holds one marker, so the first object with a symbol wins and later ones in that
      // cell are passed over.
      if (symbol == prefab::None || tile._mapObjs.contains(thing->pCellID())) continue;
      if (SceneObject* marker = AddMarker(tile, *room, thing->pCellID(), symbol)) marker->SetActive(false);
    }
  }
}

SceneObject* MiniMap::AddMarker(Room& tile, const MapRoom& room, int32_t cellID, prefab symbol) {
  SceneObject* marker = MakeSymbol(symbol, *tile._gbj);
  if (!marker) return nullptr;
  // The tile's z puts the marker on the plane of its depth; GetCellPos knows only x and y.
  marker->SetPosition({room.GetCellPos(cellID), tile._gbj->Position().z});
  tile._mapObjs[cellID] = marker;
  return marker;
}

void MiniMap::OnEvent(const Msg::Base& msg) {
  if (msg._type == EType::OnCameraMoved) return OnCameraMoved();
  if (msg._type == EType::OnChangeEndedPlayerMapRoom)
    return OnChangePlayerMapRoom(msg.As<Msg::OnChangeEndedPlayerMapRoom>()._roomID_2);
  if (msg._type == EType::OnOpenedGoldTreasureBox)
    return OnOpenedGoldTreasureBox(*msg.As<Msg::OnOpenedGoldTreasureBox>()._treasureBoxGold);
  const Character* gone = msg.As<Msg::OnDespawnEntiy>()._entity->AsCharacter();
  // The room's list decides, not the message: with two monsters in the room, the tile stays grey
  // after the first is gone.
  if (gone && gone->IsMonster()) BrightenIfFree(gone->pRoomID());
}

void MiniMap::OnCameraMoved() {
  const CameraManager* cameras = CameraManager::Instance();
  if (!_camera || !cameras) return;
  const Vec2 view = cameras->object().Position().xy();
  // Looks half a unit above the main camera, and keeps z, which belongs to the hero's depth.
  _camera->object().SetPosition({view.x, view.y + 0.5f, _camera->object().Position().z});
}

// Changes only z, as OnCameraMoved looks after x and y. The room's markers appear even if monsters
// keep its tile grey.
void MiniMap::OnChangePlayerMapRoom(int32_t playerRoomID) {
  const MapRoom* room = Map::Instance() ? Map::Instance()->GetRoom(playerRoomID) : nullptr;
  if (!_camera || !room) return;
  _camera->object().SetLocalPosition({_camera->object().Position().xy(), MiniMapDepthOf(*room)});
  BrightenIfFree(playerRoomID);
  if (const auto tile = _rooms.find(playerRoomID); tile != _rooms.end())
    for (const auto& [cell, marker] : tile->second._mapObjs) marker->SetActive(true);
}

bool MiniMap::Uncover() {
  bool was_hidden = false;
  for (const auto& [id, tile] : _rooms) {
    for (const auto& [cell, marker] : tile._mapObjs) {
      // Has to be read before the marker is activated. A second call straight after finds nothing
      // hidden and gives false.
      was_hidden |= !marker->IsActive();
      marker->SetActive(true);
    }
  }
  return was_hidden;
}

void MiniMap::OnOpenedGoldTreasureBox(const TreasureBox_Gold& treasureBoxGold) {
  const auto tile = _rooms.find(treasureBoxGold.pRoomID());
  const MapRoom* room = Map::Instance() ? Map::Instance()->FindRoom(treasureBoxGold.pRoomID()) : nullptr;
  if (tile == _rooms.end() || !room) return;
  // Taking the entry out frees the cell for the open chest's marker, and the extracted node still
  // holds the key for it. The new marker is not hidden, unlike those of Init_Rooms.
  const auto closed = tile->second._mapObjs.extract(treasureBoxGold.pCellID());
  if (!closed) return;
  closed.mapped()->Destroy();
  AddMarker(tile->second, *room, closed.key(), prefab::GoldTreasureBoxOpenSimbol);
}

// A tile never turns grey again until the next Init. A room that had no monsters from the start
// brightens when the hero enters.
void MiniMap::BrightenIfFree(int32_t roomID) {
  const auto tile = _rooms.find(roomID);
  const MapRoom* room = Map::Instance() ? Map::Instance()->FindRoom(roomID) : nullptr;
  if (tile != _rooms.end() && room && room->pMonsters().empty())
    tile->second._gbj->GetComponent<SpriteRenderer>()->color = kFreeTile;
}
