/*
 * Gives everything placed in a map its room, position, named boxes and sorting. The room number
 * ties an entity to the map's lists, so changes of room leave the old one before the number
 * changes. Boxes are stored relative to the entity and shifted to its position when a world box is
 * asked for.
 */
#include "game/combat/Entity.h"

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "engine/core/BoxCollider.h"
#include "engine/value/Unicode.h"
#include "game/combat/Effects.h"
#include "game/map/Map.h"

using engine::SceneObject;
using engine::Vec3;

namespace {
constexpr char kNoMap[] = "No MAP! Entity.Init을 안하면 생김";  // comes of a missing Entity.Init
}

// ---- Life ----

void Entity::Init(int32_t uniqueKey, EEntityType entityType) {
  _uniqueKey = uniqueKey;
  _entityType = entityType;
  _map = Map::Instance();
}

// The room number is cleared last: leaving the map and the listeners to the broadcast can still
// use it.
void Entity::DespawnEntity() {
  _isSpawned = false;
  RemoveFromMap();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnDespawnEntiy(this));
  _roomID = 0;
}

// ---- Place ----

Map* Entity::pMap() const { return _map ? _map.get() : Map::Instance(); }

MapRoom* Entity::FindRoom() const { return pMap() ? pMap()->FindRoom(_roomID) : nullptr; }

// RemoveFromMap has to run while `_roomID` still names the old room. The depth is local to the
// parent object, so it is written again after joining.
void Entity::SetMapRoom(int32_t roomID) {
  RemoveFromMap();
  _roomID = roomID;
  AddToMap();
  SetZOrder(_zorder);
}

void Entity::AddToMap() {
  if (!pMap()) return EditorDebug::LogError(kNoMap);
  pMap()->AddToMap(this);
}

void Entity::RemoveFromMap() {
  if (!pMap()) return EditorDebug::LogError(kNoMap);
  pMap()->RemoveFromMap(this);
}

// Keeps z, which belongs to SetZOrder.
void Entity::SetPos(float x, float y) { object().SetPosition({x, y, object().Position().z}); }

void Entity::SetZOrder(float zorder) {
  _zorder = zorder;
  object().SetLocalPosition(Vec3(object().LocalPosition().xy(), zorder));
}

float Entity::Gap(const Entity* other) const {
  if (!other) return std::numeric_limits<float>::max();
  const float x = GetPosV2().x, other_x = other->GetPosV2().x;
  const Box body = pBoxWorld_Body(), other_body = other->pBoxWorld_Body();
  // With bodies at -1 to 1 and 8 to 12, the gap is 8 - 1 = 7, whichever of the two asks.
  if (x < other_x) return other_body.min_x - body.max_x;
  if (x > other_x) return body.min_x - other_body.max_x;
  const auto behind_its_front = [x](const Entity& entity, const Box& box) {
    return entity.GetDirection() > 0 ? x - box.max_x : box.min_x - x;
  };
  // At equal x neither is left of the other, so the facing decides. Two bodies from 4 to 6 at x 5,
  // both facing right, give (5 - 6) + (5 - 6) = -2.
  return behind_its_front(*this, body) + behind_its_front(*other, other_body);
}

// ---- Boxes ----

void Entity::RefreshBoxes(float scale_x, float scale_y) {
  _boxes.clear();
  object().Visit<engine::BoxCollider>(true, [&](engine::BoxCollider& collider) {
    SceneObject& holder = collider.object();
    // A collider on the entity's own object is skipped, because switching off its holder would
    // switch off the whole entity.
    if (&holder == &object()) return true;
    const BoxName name(engine::Trim(holder.name));
    // The first collider of a name wins here, whereas SetBox replaces.
    if (!FindBox(name)) _boxes.push_back({name, Box::Of(Utils::GetBox(&collider, {scale_x, scale_y}))});
    holder.SetActive(false);
    return true;
  });
}

void Entity::SetBox(BoxName key, const Box& box) {
  const auto known = std::ranges::find(_boxes, key, &NamedBox::name);
  if (known == _boxes.end())
    _boxes.push_back({key, box});
  else
    known->box = box;
}

// The pointer goes stale as soon as `_boxes` changes, so callers use it at once.
const Box* Entity::FindBox(BoxName key) const {
  for (const NamedBox& named : _boxes)
    if (named.name == key) return &named.box;
  return nullptr;
}

Box Entity::GetBox(BoxName key) const {
  const Box* box = FindBox(key);
  return box ? *box : Box();
}

Box Entity::GetBoxWorld(BoxName key) const {
  const Box* box = FindBox(key);
  // A missing box is not shifted, so it lies at the world's origin and not at the entity.
  return box ? box->Shifted(GetPosV2()) : Box();
}

// ---- Looks ----

void Entity::SetSortingLayerAndOrder(int32_t layer, int32_t order) {
  // Stored before the virtual call, because overrides read these values through SortRenderers.
  _sorting_layer = layer;
  _sorting_order = order;
  ResetSetSortingLayerAndOrder();
}

void Entity::SortRenderers(const SceneObject& root) const { PutOnLayer(root, _sorting_layer, _sorting_order); }
