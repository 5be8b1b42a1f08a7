/*
 * Holds one room: its measures, the places of its cells, and the entities in it, sorted into lists
 * by class. The template must hang below the object before the component is added, and Init must
 * succeed before anything else is asked of the room. AddEntity and RemoveEntity keep the lists and
 * the parent of an entity in step, while a Lodger beside each filed entity clears the lists when
 * it is destroyed. The collision queries, the renderer switch and the fade all work from those
 * lists.
 */
#include "game/map/MapRoom.h"

#include "app/camera/SpriteOrderLayer.h"
#include "core/EnumName.h"
#include "engine/core/BoxCollider.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/value/TextFormat.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/projectiles/Projectile.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/RoomScenery.h"
#include "game/map/drops/DropItem.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/Monster.h"

using namespace engine;

// Calls `act` for each component of the class from `root` down, inactive ones included.
template <class T, class F>
static void ForEachBelow(const SceneObject& root, F act) {
  root.Visit<T>(true, [&](T& found) { return act(found), true; });
}

// ---- Setting up ----

void MapRoom::OnCreated() {
  // Looked up once, here, so a RoomInfo that is added later is not found and Init fails.
  _roomInfo = object().GetComponentInChildren<Duskmere::RoomInfo>(true);
  _tranEntities = &object().AddChild("Entities");
}

bool MapRoom::Init(int32_t region_id, int32_t id, int32_t depth, int32_t level, int32_t floor, int32_t cellCount,
                   bool isBoss, bool isExtra, bool isLastRoom, Vec2 pos) {
  if (!_roomInfo) {
    LogError("map", Format("No Room INFO, id = {0}", id));
    return false;
  }
  _region = region_id, _id = id, _depth = depth, _level = level, _floor = floor, _cellCount = cellCount;
  _isBoss = isBoss, _isExtra = isExtra, _isLastRoom = isLastRoom;
  _height = _roomInfo->height;
  _padding_width = _roomInfo->padding_width;
  _padding_height = _roomInfo->padding_height;
  // Needs the count of cells and the padding from above.
  RefreshWidth();
  object().SetLocalPosition(pos);

  // Deeper rooms and higher floors are drawn first.
  const int32_t offset = 10000 - floor * 10 - depth * 1000;
  for (const Renderer* renderer : object().GetComponentsInChildren<Renderer>(true))
    SpriteSortingOrderHelper::Need(renderer->object()).SetOrderOffset(offset);
  // Taken once width and position are final. Contains uses this copy, so it keeps its answer while
  // a passage moves or scales the room.
  _fixedRect = pRect();
  return true;
}

static void SetLocalX(SceneObject& part, float x) {
  part.SetLocalPosition({x, part.LocalPosition().y, part.LocalPosition().z});
}

void MapRoom::RefreshWidth() {
  constexpr float kOverlap = 0.2f;  // under the posts at both ends
  // The left end is the room's origin, so the stretched parts are centred on half the width and
  // the right post stands at the full width. Both paddings are part of the width but not of the
  // cells.
  _width = static_cast<float>(_cellCount) * CELL_WIDTH + _padding_width * 2;
  for (SceneObject* part : {_roomInfo->wall(), _roomInfo->top(), _roomInfo->bottom()}) {
    if (!part) continue;
    SetLocalX(*part, _width / 2);
    // Only the width is set; the height stays as it is drawn.
    ForEachBelow<SpriteRenderer>(*part, [&](auto& sprite) { sprite.size = {_width + kOverlap, sprite.DrawnSize().y}; });
  }
  if (SceneObject* right = _roomInfo->right()) SetLocalX(*right, _width);

  // Runs after the stretching above, so that the colliders of tiled sprites take the new size.
  ForEachBelow<SpriteRenderer>(_roomInfo->object(), [](const SpriteRenderer& sprite) {
    if (sprite.mode != SpriteMode::Tiled) return;
    for (BoxCollider* box : sprite.object().GetComponentsInChildren<BoxCollider>()) box->size = sprite.DrawnSize();
  });
}

// ---- Places ----

// It is where the room stands in its layer, which only moves for the look of a passage.
Rect MapRoom::pRect() const {
  const Vec3 place = object().LocalPosition();
  return {place.x, place.y, _width, _height};
}

// The middle of the cell on the floor: cell 3 lies 3.5 cell widths from the left. With the check,
// a cell outside the room gives (0, 0); without it, the row of cells is simply continued beyond
// the ends.
Vec2 MapRoom::GetCellPos(int32_t cellID, bool isOverCheck) const {
  if (isOverCheck && (cellID < 0 || cellID >= _cellCount)) return {};
  return {pLeft() + static_cast<float>(cellID) * CELL_WIDTH + CELL_HALF_WIDTH, GetPos_Bottom()};
}

Vec2 MapRoom::GetPos_CenterBottom() const {
  return {pLeft() + static_cast<float>(_cellCount) * CELL_HALF_WIDTH, GetPos_Bottom()};
}

// An offset of 0 gives the right border of the last cell, not its middle; each step of the offset
// goes one cell to the left.
Vec2 MapRoom::GetPos_AtLastCell(int32_t offset) const {
  return {pLeft() + static_cast<float>(_cellCount - offset) * CELL_WIDTH, GetPos_Bottom()};
}

bool MapRoom::Contains(float x, float y) const {
  // The right and top edges are left out, so a point on the border of two adjoining rooms belongs
  // to only one of them.
  return x >= _fixedRect.x && x < _fixedRect.Right() && y >= _fixedRect.y && y < _fixedRect.Top();
}

// ---- Who is here ----

// Stands beside an entity that has been filed, and takes it out of its room's lists when it is destroyed.
class MapRoom::Lodger final : public Component {
 public:
  ~Lodger() override { Leave(); }
  static Lodger& Of(const Entity& entity) {
    Lodger* lodger = entity.GetComponent<Lodger>();
    return lodger ? *lodger : entity.object().AddComponent<Lodger>();
  }
  void Leave() {
    // The room is cleared before the lists are touched, so leaving twice does no harm. If the room
    // has gone first, the Ref is empty and there is nothing to take out.
    if (const Ref<MapRoom> left = std::exchange(room, nullptr)) left->Unfile(entity);
  }

  Ref<MapRoom> room;
  const Entity* entity = nullptr;
};

// Gives it another parent, at the same place in the world and the same depth within the parent.
static void Rehang(Entity& entity, SceneObject* parent) {
  const auto* thing = dynamic_cast<const MapObject*>(&entity);
  // Static objects are part of the room's template and stay where it put them.
  if (thing && thing->IsStaticObject()) return;
  // Keeping the place in the world would shift the local z when one of the layers is parked, 500
  // units away. So z is noted before the change and put back after it.
  const float z = entity.object().LocalPosition().z;
  entity.object().SetParent(parent);
  entity.SetZOrder(z);
}

void MapRoom::AddEntity(Entity* entity) {
  if (!entity) return;
  Lodger& lodger = Lodger::Of(*entity);
  const bool is_filed = lodger.room == this;
  // Filing twice in the same room would double the entries, and an entity without a type has no
  // lists to go to. Both are logged and change nothing in the lists.
  if (is_filed || entity->pEntityType() == EEntityType::None)
    return LogError("map", Format("{0} {1} {2}", entity->object().name, EnumName(entity->pEntityType()), is_filed));
  // Takes it out of its former room, if any. This must come before the new room is set, because
  // Leave clears that field.
  lodger.Leave();
  lodger.room = this;
  lodger.entity = entity;
  File(*entity);
  SortFigures(entity->pEntityType());
  Rehang(*entity, _tranEntities.get());
  // Brings the newcomer in line with whether this room is drawn at the moment.
  EnableEntityRenderer(entity);
}

void MapRoom::RemoveEntity(Entity* entity) {
  Lodger* lodger = entity ? entity->GetComponent<Lodger>() : nullptr;
  // A request for an entity that is filed in another room, or in none, is ignored.
  if (!lodger || lodger->room != this) return;
  lodger->Leave();
  SortFigures(entity->pEntityType());
  const Map* map = object().GetComponentInParent<Map>();
  // Moves it up to the map, so that it no longer hangs below this room and its layer.
  Rehang(*entity, map ? &map->object() : nullptr);
}

// Appends the entity to each list of whose class it is.
template <class... T>
static void FileIn(Entity& entity, std::vector<T*>&... lists) {
  const auto file = [&]<class Kind>(std::vector<Kind*>& list) {
    // A cast that fails just skips the list: a map object that is no door lands only among the map
    // objects.
    if (Kind* kind = dynamic_cast<Kind*>(&entity)) list.push_back(kind);
  };
  (file(lists), ...);
}

// Each entity goes into _entities, and its type then picks the other lists. AI players are not
// among _players, and types without a case are found in _entities alone. A list that is added here
// must be added to Unfile too, or it would keep pointers to destroyed entities.
void MapRoom::File(Entity& entity) {
  _entities.push_back(&entity);
  switch (entity.pEntityType()) {
    case EEntityType::Player: return FileIn(entity, _characters, _attackableEntities, _players);
    case EEntityType::NetPlayer: return FileIn(entity, _characters, _attackableEntities, _players, _netPlayers);
    case EEntityType::AIPlayer: return FileIn(entity, _characters, _attackableEntities, _aiplayers);
    case EEntityType::Monster:
    case EEntityType::NetMonster: return FileIn(entity, _characters, _attackableEntities, _monsters);
    case EEntityType::DropItem: return FileIn(entity, _dropItems);
    case EEntityType::Projectile: return FileIn(entity, _projectiles);
    case EEntityType::MapObject:
      // The portal filed last counts as the room's portal; it is among the map objects as well.
      if (auto* portal = dynamic_cast<PortalObject*>(&entity)) _portal = portal;
      return FileIn(entity, _mapObjects, _doors);
    case EEntityType::ColliderEntity:
      if (dynamic_cast<ColliderEntity_Obstacle_Damage*>(&entity)) _attackableEntities.push_back(&entity);
      return FileIn(entity, _colliderEntities, _obstacles);
    default: return;
  }
}

void MapRoom::Unfile(const Entity* entity) {
  // Entity is the first base of them all, so the addresses are the same; a cast would look into what may be gone.
  const auto is_it = [entity](const void* filed) { return filed == entity; };
  const auto take_out = [&](auto&... lists) { (std::erase_if(lists, is_it), ...); };
  take_out(_entities, _attackableEntities, _characters, _players, _aiplayers, _netPlayers, _monsters, _mapObjects,
           _doors, _dropItems, _projectiles, _colliderEntities, _obstacles);
  if (is_it(_portal)) _portal = nullptr;
}

// Lets the monster or avatar that came last cover the others of its kind.
void MapRoom::SortFigures(EEntityType kind) {
  const auto sort = [](const auto& figures, int32_t layer) {
    // Three figures get -2, -1 and 0, so the newest always stands at 0 however many there are.
    int32_t order = 1 - static_cast<int32_t>(figures.size());
    for (Entity* figure : figures) figure->SetSortingLayerAndOrder(layer, order++);
  };
  if (kind == EEntityType::NetPlayer) sort(_netPlayers, SpriteOrderLayer::NetPlayer);
  if (kind == EEntityType::Monster || kind == EEntityType::NetMonster) sort(_monsters, SpriteOrderLayer::Monster);
}

// ---- What is in the way ----

// One that a quest has taken away is not there.
static bool Reaches(const MapObject& thing, float x, float range) {
  // Only x counts, and both edges belong to the thing.
  return thing.pLeft() - range <= x && x <= thing.pRight() + range && thing.object().IsActive();
}

MapObject* MapRoom::GetCollisionMapObj_WithPlayer() const {
  const Player* hero = Player::Instance();
  if (!hero) return nullptr;
  const float x = hero->GetPosV2().x;
  // An open portal goes before all else. Shut, it can still be found below like any other thing,
  // in the order of filing.
  if (_portal && _portal->pIsOpen() && Reaches(*_portal, x, 0)) return _portal;
  const auto found = std::ranges::find_if(_mapObjects, [x](const MapObject* thing) { return Reaches(*thing, x, 0); });
  return found == _mapObjects.end() ? nullptr : *found;
}

std::vector<MapObject*> MapRoom::GetCollisionMapObjs_WithPlayer(float range) const {
  std::vector<MapObject*> near;
  const Player* hero = Player::Instance();
  for (MapObject* thing : _mapObjects)
    if (hero && Reaches(*thing, hero->GetPosV2().x, range)) near.push_back(thing);
  return near;
}

std::vector<ColliderEntity_Obstacle*> MapRoom::GetCollisionObstacles(EEntityType entityType, int32_t team, float x,
                                                                     const Box& boxLocalBody) const {
  std::vector<ColliderEntity_Obstacle*> touched;
  for (ColliderEntity_Obstacle* obstacle : _obstacles) {
    if (obstacle->CanPass(entityType, team)) continue;
    const Box body = obstacle->pBoxWorld_Body();
    // The box is relative to x, and edges that just meet count as touching: at x 10 a body from
    // -0.5 to 0.5 touches an obstacle that begins at 10.5. Heights are not compared.
    if (x + boxLocalBody.max_x >= body.min_x && x + boxLocalBody.min_x <= body.max_x) touched.push_back(obstacle);
  }
  return touched;
}

bool MapRoom::IsCollisionObstacle(EEntityType entityType, int32_t team, float x, const Box& boxLocalBody) const {
  return !GetCollisionObstacles(entityType, team, x, boxLocalBody).empty();
}

ColliderEntity_Obstacle* MapRoom::GetCollisionLeftObstacle(EEntityType entityType, int32_t team, float x,
                                                           const Box& boxLocalBody) const {
  ColliderEntity_Obstacle* leftmost = nullptr;
  for (ColliderEntity_Obstacle* obstacle : GetCollisionObstacles(entityType, team, x, boxLocalBody))
    if (obstacle->GetPosV2().x <= x && (!leftmost || obstacle->pLeft() < leftmost->pLeft())) leftmost = obstacle;
  return leftmost;
}

ColliderEntity_Obstacle* MapRoom::GetCollisionRightObstacle(EEntityType entityType, int32_t team, float x,
                                                            const Box& boxLocalBody) const {
  ColliderEntity_Obstacle* rightmost = nullptr;
  for (ColliderEntity_Obstacle* obstacle : GetCollisionObstacles(entityType, team, x, boxLocalBody))
    if (obstacle->GetPosV2().x >= x && (!rightmost || obstacle->pRight() > rightmost->pRight())) rightmost = obstacle;
  return rightmost;
}

Job<> MapRoom::UnLockDoor() { return Start(CoUnLockDoor()); }

Task<> MapRoom::CoUnLockDoor() {
  using enum EMapObjectType;
  // Works on a copy, since despawning and spawning change _doors during the loop. The handles are
  // tested on each pass, as a door may have gone during the wait for the one before.
  for (const Spawned<Door>& door : std::vector<Spawned<Door>>(_doors.rbegin(), _doors.rend())) {
    MapObjectManager* manager = MapObjectManager::Instance();
    if (!manager || !door || (door->pType() != Door_Boss_Lock && door->pType() != GoldenDoor_Closed)) continue;
    const EMapObjectType open = door->pType() == Door_Boss_Lock ? Door_Boss_Boss : GoldenDoor_Opened;
    // Read before the despawn, while the door still holds its data; the new door takes over the
    // same cell and link.
    const int32_t cell = door->pCellID(), linked_room = door->pLinkedRoomID(), linked_cell = door->pLinkedCellID();
    door->Despawn();
    co_await manager->SpawnDoor(open, _id, cell, linked_room, linked_cell, false);
  }
}

// ---- View ----

void MapRoom::EnableRenderer(bool enable) {
  // Remembered, so that entities that come in later are shown or hidden like the rest.
  _rendererEnabled = enable;
  // Covers the scenery only. Entities follow one by one below, because some of them are exempt,
  // whereas lights are switched throughout the room.
  ForEachBelow<Renderer>(_roomInfo->object(), [enable](Renderer& renderer) { renderer.SetEnabled(enable); });
  ForEachBelow<Light>(object(), [enable](Light& light) { light.SetEnabled(enable); });
  for (Entity* entity : _entities) EnableEntityRenderer(entity);
}

void MapRoom::EnableEntityRenderer(Entity* entity) {
  switch (entity->pEntityType()) {
    case EEntityType::Player:
    case EEntityType::VillagePlayer:
    case EEntityType::NetPlayer:
    case EEntityType::AIPlayer: return;
    default: break;
  }
  if (const auto* monster = dynamic_cast<const Monster*>(entity)) {
    if (monster->_uiName) monster->_uiName->SetActive(_rendererEnabled);
    // A monster that is not yet spawned, or still waits in SpawnDelay, keeps its renderers as they
    // are, so showing the room does not reveal it early. Its name is switched all the same.
    if (!monster->pIsSpawned() || monster->GetCurrentStateId() == EMonsterState::SpawnDelay) return;
  }
  ForEachBelow<Renderer>(entity->object(), [this](Renderer& renderer) { renderer.SetEnabled(_rendererEnabled); });
}

void MapRoom::SetAlpha(float a) {
  // Remembers a part's value the first time it is seen and returns that one ever after. Fades thus
  // do not add up: a sprite of 0.8 is at 0.4 for 0.5, and then at 0.2 for 0.25, not at 0.1.
  const auto authored = [this](const Component& part, float now) {
    return _opaque.try_emplace(part.Id(), now).first->second;
  };
  const std::vector<SpriteRenderer*> sprites = object().GetComponentsInChildren<SpriteRenderer>(true);
  // Noted before the entities fade, since their SetAlpha may change the same sprites.
  for (const SpriteRenderer* sprite : sprites) authored(*sprite, sprite->color.a);
  for (Entity* entity : _entities) entity->SetAlpha(a);
  // Each sprite was noted above, so the 1 is never used.
  for (SpriteRenderer* sprite : sprites) sprite->color.a = authored(*sprite, 1) * a;
  ForEachBelow<Light>(object(), [&](Light& light) { light.intensity = authored(light, light.intensity) * a; });
  // Everything is back at its own value, so the notes are dropped and the next fade starts from
  // what the parts look like then.
  if (a >= 1) _opaque.clear();
}
