/*
 * Turns the key of a table row into a live map object: CoSpawn finds the row, TakeFromPool picks
 * the class for its kind, and the object is handed on after Init_WithTable has been awaited.
 * Doors, the portal and the reward chest take the same path and then have their class checked by
 * ExpectKind. SpawnDungeonObjects works through the plan in DungeonSpawnInfo, so SetSpawnInfos has
 * to run first; items and quest keys are added from DungeonInfo. Static village objects sit in a
 * list of their own, which the lookups by kind and the quest marks walk through.
 */
#include "game/map/objects/MapObjectManager.h"

#include "core/EnumName.h"
#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Rows.h"
#include "engine/value/TextFormat.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/items/ItemTool.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Obstacle.h"
#include "game/map/objects/Props.h"
#include "records/Quest.h"

using namespace engine;

REGISTER_COMPONENT(MapObjectManager);

void MapObjectManager::OnCreated() {
  EntityManager::OnCreated();
  pEntityType(EEntityType::MapObject);
}

// ---- Kinds ----

bool MapObjectManager::IsObstacle(EMapObjectType type) {
  // AddToRoomSpawnInfo asks this to keep a room to one obstacle, so a kind added here also falls
  // under that limit.
  return type == EMapObjectType::Garbages || type == EMapObjectType::StoneHeap;
}

// Compares a range of enum values, so the kinds from Door_Up to Door_Boss_Boss must stay together
// in the enum, with nothing but doors between them. The golden doors lie outside the range and are
// named one by one.
bool MapObjectManager::IsDoor(EMapObjectType type) {
  return (type >= EMapObjectType::Door_Up && type <= EMapObjectType::Door_Boss_Boss) ||
         type == EMapObjectType::GoldenDoor_Opened || type == EMapObjectType::GoldenDoor_Closed;
}

int32_t MapObjectManager::GetMapObjectKey(EMapObjectType type) {
  const auto* row = FindMapObject(type);
  return row ? row->_key : 0;
}

// The four ordinary doors look different from run to run, so their rows come from DungeonInfo,
// which must be filled before. Boss and golden doors have fixed rows.
int32_t MapObjectManager::GetDoorKey(EMapObjectType doorType) {
  const DungeonInfo& run = DungeonInfo::Instance();
  switch (doorType) {
    case EMapObjectType::Door_Up: return run._doorKey_up;
    case EMapObjectType::Door_Down: return run._doorKey_down;
    case EMapObjectType::Door_Inside: return run._doorKey_in;
    case EMapObjectType::Door_Outside: return run._doorKey_out;
    case EMapObjectType::Door_Boss_Lock: return static_cast<int32_t>(EMapObjectKey::Door_Boss_Lock);
    case EMapObjectType::Door_Boss_Boss: return static_cast<int32_t>(EMapObjectKey::Door_Boss_Open);
    case EMapObjectType::GoldenDoor_Opened: return static_cast<int32_t>(EMapObjectKey::Door_Golded_Opened);
    case EMapObjectType::GoldenDoor_Closed: return static_cast<int32_t>(EMapObjectKey::Door_Golded_Closed);
    default: return 0;
  }
}

// Gives an object that is not set up yet; CoSpawn has to call Init_WithTable on it. The class
// chosen here must agree with the casts made later: ExpectKind refuses a door, portal or chest of
// another class, and SpawnPlanned gives a collider to an Obstacle only.
MapObject& MapObjectManager::TakeFromPool(EMapObjectType type) {
  const std::string name = EnumName(type);
  // Asked before the switch, because one class serves the whole range of door kinds.
  if (IsDoor(type)) return EntityManager::Spawn<Door>(name);
  switch (type) {
    case EMapObjectType::TreasureBox: return EntityManager::Spawn<TreasureBox>(name);
    case EMapObjectType::TreasureBox_Gold: return EntityManager::Spawn<TreasureBox_Gold>(name);
    case EMapObjectType::TreasureBox_Cursed: return EntityManager::Spawn<TreasureBox_Cursed>(name);
    case EMapObjectType::TreasureBox_Platinum: return EntityManager::Spawn<TreasureBox_Platinum>(name);
    case EMapObjectType::BookShelf: return EntityManager::Spawn<BookShelf>(name);
    case EMapObjectType::Shelf: return EntityManager::Spawn<Shelf>(name);
    case EMapObjectType::Stuff: return EntityManager::Spawn<Stuff>(name);
    case EMapObjectType::Sack: return EntityManager::Spawn<Sack>(name);
    case EMapObjectType::GemInBrick: return EntityManager::Spawn<GemInBrick>(name);
    case EMapObjectType::GemInPyramidCoffin: return EntityManager::Spawn<GemInPyramidCoffin>(name);
    case EMapObjectType::ElderBook: return EntityManager::Spawn<ElderBook>(name);
    case EMapObjectType::FallenAngel: return EntityManager::Spawn<FallenAngel>(name);
    case EMapObjectType::Statue_Dungeon:
    case EMapObjectType::Boss_Dungeon:
    case EMapObjectType::Casket:
    case EMapObjectType::DungeonNpc_GoblinShop: return EntityManager::Spawn<Curiosity>(name);
    case EMapObjectType::Books: return EntityManager::Spawn<Books>(name);
    case EMapObjectType::Lantern: return EntityManager::Spawn<Lantern_Oil>(name);
    case EMapObjectType::Garbages: return EntityManager::Spawn<Garbages>(name);
    case EMapObjectType::StoneHeap: return EntityManager::Spawn<StoneHeap>(name);
    case EMapObjectType::BladeTrap: return EntityManager::Spawn<BladeTrap>(name);
    case EMapObjectType::PollutedFloor: return EntityManager::Spawn<PollutedFloor>(name);
    case EMapObjectType::Background: return EntityManager::Spawn<MapObjBackground>(name);
    case EMapObjectType::Portal: return EntityManager::Spawn<PortalObject>(name);
    case EMapObjectType::Devil_Statue: return EntityManager::Spawn<DevilStatue>(name);
    case EMapObjectType::RewardGoldBox: return EntityManager::Spawn<RewardGoldBox>(name);
    // A kind without a class of its own still works as a plain MapObject.
    default: return EntityManager::Spawn<MapObject>(name);
  }
}

// ---- Spawning ----

Job<Ref<MapObject>> MapObjectManager::Spawn(int32_t key, int32_t cellSize) { return Start(CoSpawn(key, cellSize)); }

// The common path of all spawning here. Null means that the key has no row or that the row has no
// kind; both are found out before anything is taken from the pool, so nothing has to be put back.
Task<Ref<MapObject>> MapObjectManager::CoSpawn(int32_t key, int32_t cellSize) {
  const auto* row = RowOf<Table_MapObject>(key);
  if (!row) co_return nullptr;
  if (row->_type == EMapObjectType::None) {
    EditorDebug::Log(Format("MapObject type error(key = {0})", key));
    co_return nullptr;
  }
  // Kept in a handle through the wait, and read from it again afterwards, since other code runs
  // while Init_WithTable is awaited.
  const Spawned<MapObject> thing = &TakeFromPool(row->_type);
  co_await thing->Init_WithTable(key, cellSize);
  co_return thing.get();
}

// Gives the object as a T. One of another class is logged and put away.
template <class T>
static T* ExpectKind(const Ref<MapObject>& thing) {
  // A cast of null gives null, so a spawn that has already failed passes through without a second
  // message. Only an object that exists but has the wrong class is logged and despawned.
  T* kind = dynamic_cast<T*>(thing.get());
  if (thing && !kind) {
    EditorDebug::LogError(Format("MapObject type error(key = {0})", thing->pTableInfo()->_key));
    thing->Despawn();
  }
  return kind;
}

// The arguments of SpawnDoor as one value, of which the coroutine keeps its own copy through its
// waits. SpawnDoor fills it by position: the first five fields are all int32_t, so a changed order
// would still compile and would mix up rooms and cells.
struct MapObjectManager::DoorOrder {
  int32_t key, roomID, cellID, linkedRoomID, linkedCellID;
  bool isLock;
  int32_t cellSize;
};

Job<Ref<Door>> MapObjectManager::SpawnDoor(int32_t key, int32_t roomID, int32_t cellID, int32_t linkedRoomID,
                                           int32_t linkedCellID, bool isLock, int32_t cellSize) {
  return Start(CoSpawnDoor({key, roomID, cellID, linkedRoomID, linkedCellID, isLock, cellSize}));
}

// Resolves the kind to a row at the time of the call, not when the door is ready. A kind that is
// no door goes on as key 0.
Job<Ref<Door>> MapObjectManager::SpawnDoor(EMapObjectType doorType, int32_t roomID, int32_t cellID,
                                           int32_t linkedRoomID, int32_t linkedCellID, bool isLock, int32_t cellSize) {
  return SpawnDoor(GetDoorKey(doorType), roomID, cellID, linkedRoomID, linkedCellID, isLock, cellSize);
}

// Link, lock and place are set once the look has been loaded and the class is known to be right.
// An object of another class has been despawned by ExpectKind, so null is all that is left to
// return.
Task<Ref<Door>> MapObjectManager::CoSpawnDoor(DoorOrder order) {
  Door* door = ExpectKind<Door>(co_await CoSpawn(order.key, order.cellSize));
  if (!door) co_return nullptr;
  door->pLinkedRoomID(order.linkedRoomID);
  door->pLinkedCellID(order.linkedCellID);
  door->Lock(order.isLock);
  door->SetMapRoomID_CellID(order.roomID, order.cellID);
  co_return door;
}

// Gives an object what the server and the quests have put into it.
static void FillFromRun(MapObject& thing, const std::string& uid) {
  const auto& objects = DungeonInfo::Instance()._mapObjs;
  // What quests have put there shares one uid.
  const auto found = std::ranges::find_if(objects, [&](const DungeonInfo::MapObjectInfo& object) {
    // The uid alone would find the first of several quest objects, so the key of the row has to
    // match too. If both agree for more than one entry, the first is taken.
    return object._uid == uid && object._key == thing.pTableInfo()->_key;
  });
  // An object that the run does not list keeps what its own setup gave it.
  if (found == objects.end()) return;
  std::vector<MapObjItemInfo> items;
  for (const auto& item : found->_items)
    items.push_back({item._uid, ItemTool::CreateItem(item._key, item._options), item._count, item._vasted});
  // The items are moved in as one list, and SetItems is not called at all for an entry without
  // items. In the same way a quest key of 0 means none.
  if (!items.empty()) thing.SetItems(std::move(items));
  if (found->_questProbeKey != 0) thing.SetQuestProbeKey(found->_questProbeKey);
}

// Takes the manager and the plan by value, so that the coroutine holds on to both while it waits
// for the look.
static Task<> SpawnPlanned(Ref<MapObjectManager> manager, std::shared_ptr<DungeonSpawnInfo::MapObjInfo> plan) {
  const Ref<MapObject> thing = co_await manager->Spawn(plan->_key, plan->_cellSize);
  if (!thing) co_return;
  auto* pile = dynamic_cast<Obstacle*>(thing.get());
  const auto* pile_plan = dynamic_cast<const DungeonSpawnInfo::ObstacleInfo*>(plan.get());
  // The hit points were drawn with the plan, so both casts must succeed: the object has to be an
  // Obstacle and its plan an ObstacleInfo. Otherwise no collider is made here.
  if (pile && pile_plan) pile->CreateColliderEntity(pile_plan->_hp);
  // Filled first and placed last, so the contents are there by the time the object is given its
  // room and cell.
  FillFromRun(*thing, plan->_uid);
  thing->SetMapRoomID_CellID(plan->_roomID, plan->_cellID);
}

Job<> MapObjectManager::SpawnDungeonObjects() { return Start(CoSpawnDungeonObjects()); }

// Spawns one object after another, each awaited before the next begins.
Task<> MapObjectManager::CoSpawnDungeonObjects() {
  // The plans of all rooms are gathered before the first wait. The shared pointers keep them
  // alive, and the loop below is not disturbed if a room's list changes meanwhile.
  std::vector<std::shared_ptr<DungeonSpawnInfo::MapObjInfo>> plans;
  for (const auto& room : DungeonSpawnInfo::Instance()._rooms)
    plans.insert(plans.end(), room._mapObjs.begin(), room._mapObjs.end());
  for (const auto& plan : plans) {
    // Doors stand in the same room lists as other objects, but need a link and a lock, which
    // SpawnDoor sets.
    if (dynamic_cast<const DungeonSpawnInfo::DoorInfo*>(plan.get())) continue;
    // Caught for each object, so that one that fails to load does not cost the dungeon the rest.
    try {
      co_await SpawnPlanned(this, plan);
    } catch (...) {
      LogException("map object");
    }
  }
}

// ---- The portal and the reward chest ----

Job<> MapObjectManager::SpawnPortal(int32_t roomID, Vec3 position) { return Start(CoSpawnPortal(roomID, position)); }

Task<> MapObjectManager::CoSpawnPortal(int32_t roomID, Vec3 position) {
  // The old portal goes before the new one is loaded, so for the length of the loading none
  // stands. The -1 below has the size drawn from the row.
  DespawnPortal();
  _portal = ExpectKind<PortalObject>(co_await CoSpawn(static_cast<int32_t>(EMapObjectKey::Door_Boss_Prtal), -1));
  if (_portal) _portal->Init(roomID, position);
}

void MapObjectManager::DespawnPortal() {
  if (_portal) _portal->Despawn();
}

Job<> MapObjectManager::SpawnGoldBox(int32_t roomID, Vec3 position) { return Start(CoSpawnGoldBox(roomID, position)); }

// Unlike the portal, a chest that stands is kept, and the new room and position are then ignored.
Task<> MapObjectManager::CoSpawnGoldBox(int32_t roomID, Vec3 position) {
  if (_goldBox) co_return;
  _goldBox = ExpectKind<RewardGoldBox>(co_await CoSpawn(static_cast<int32_t>(EMapObjectKey::Door_RewardGoldBox), -1));
  if (_goldBox) _goldBox->Init(roomID, position);
}

// Has no effect before SpawnGoldBox has finished, since the field is set only after the loading.
// The same holds for CloseGoldBox.
void MapObjectManager::OpenedGoldBox() {
  if (_goldBox) _goldBox->Take();
}

void MapObjectManager::CloseGoldBox() {
  if (_goldBox) _goldBox->Close();
}

// ---- Despawning ----

void MapObjectManager::CountDownSounds(float seconds) {
  // The time is not stopped at zero and runs on into negative values, so zero or less has to be
  // read as ready.
  for (const engine::Ref<Entity>& object : pEntities())
    if (object) static_cast<MapObject&>(*object)._sound_left_time -= seconds;
}

void MapObjectManager::Despawn(Entity* entity) {
  if (!entity || entity->pEntityType() != EEntityType::MapObject) return;
  // The erase also decides the case. An object found in the village list is only struck off it;
  // one that was not there goes on to EntityManager::Despawn. The check of the entity type above
  // is what permits the static_cast.
  if (std::erase(_region_object_entities, static_cast<const MapObject*>(entity)) == 0) EntityManager::Despawn(entity);
}

// Floor traps are ended first through DespawnAtOnce, before the base class clears the others.
void MapObjectManager::DespawnAll() {
  for (const Ref<Entity>& entity : EntityPool::Entities(pEntities()))
    if (auto* trap = dynamic_cast<FloorTrap*>(entity.get())) trap->DespawnAtOnce();
  EntityManager::DespawnAll();
}

// ---- The static objects of a village ----

void MapObjectManager::AddRegionObject(MapObject* object) {
  // Null and repeated objects are ignored. A second entry would show up twice in
  // GetStaticRegionObjectAll and cost UpdateQuestMark another frame.
  if (object && std::ranges::count(_region_object_entities, Ref(object)) == 0)
    _region_object_entities.push_back(object);
}

// Compares _static_object_type, not the kind from the table row. The result keeps the order in
// which the objects were added, so GetStaticRegionObject gives the one added first.
std::vector<MapObject*> MapObjectManager::GetStaticRegionObjectAll(EMapObjectType type) const {
  std::vector<MapObject*> found;
  for (const Ref<MapObject>& thing : _region_object_entities)
    if (thing && thing->_static_object_type == type) found.push_back(thing.get());
  return found;
}

MapObject* MapObjectManager::GetStaticRegionObject(EMapObjectType type) const {
  const std::vector<MapObject*> found = GetStaticRegionObjectAll(type);
  return found.empty() ? nullptr : found.front();
}

// The colour of the mark over an NPC; none if the hero has no business with it. Of several quests the last decides.
static std::optional<Color> QuestMarkOf(const DBGame_tb_player& hero, EMapObjectType npc) {
  std::optional<Color> mark;
  // Set first, so that a quest already begun overrides it below.
  if (HasNewQuest(hero, npc)) mark = GlobalColors::Quest_New;
  for (const auto* quest : hero.GetBeganNpcQuestAll()) {
    const auto progress = hero.GetNpcQuest(quest->_key);
    // A quest whose reward has been taken leaves no mark.
    if (!progress || progress->is_taken_reward) continue;
    // The mark can move from one NPC to another: until the quest is complete it stands over
    // _complete_npc, then over _reward_npc. With an incomplete quest followed by a complete one
    // for the same NPC, the result is Quest_Complete; in the other order it is Quest_InComplete.
    if (!progress->is_complete && quest->_complete_npc == npc) mark = GlobalColors::Quest_InComplete;
    if (progress->is_complete && quest->_reward_npc == npc) mark = GlobalColors::Quest_Complete;
  }
  return mark;
}

// Stops a round that is still going, since two at once could set marks from different states of
// the quests. Twenty objects take twenty frames, so a new call in that time starts again from the
// first.
void MapObjectManager::UpdateQuestMark() {
  _quest_marks.Stop();
  _quest_marks = StartRoutine(COUpdateQuestMark());
}

Task<> MapObjectManager::COUpdateQuestMark() {
  // Walks over a copy, because objects may be added or struck off during the frames between.
  for (const Ref<MapObject>& thing : std::vector(_region_object_entities)) {
    co_await NextFrame();
    // Read anew after each wait, as the chosen hero may have changed or gone; without one the
    // round ends and the remaining marks stay as they are.
    const auto hero = GlobalData::Instance()._selected_player;
    if (!hero) co_return;
    if (!thing || !thing->pTableInfo()) continue;
    const std::optional<Color> mark = QuestMarkOf(*hero, thing->pType());
    // Called without a mark too, so that an old one is taken away.
    thing->SetQuestMark(mark.has_value(), mark.value_or(Color()));
  }
}
