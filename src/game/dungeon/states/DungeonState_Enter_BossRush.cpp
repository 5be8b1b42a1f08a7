/*
 * Builds a boss rush behind the loading panel and then hands over to the Game state. Enter makes
 * the managers and starts a single coroutine, which does the work in a fixed order: the rooms
 * first, then the hero, the boss, the chests and the decoration, because the later steps place
 * things in rooms that must already stand. The cells of the chests are reserved while the treasure
 * room is being sized, and CoPlaceChests fills them from the same map afterwards.
 */
#include "game/dungeon/states/DungeonState_Enter_BossRush.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "data/lookups/Stages.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/EffectPreloader.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using namespace engine;

namespace {

// The values serve as room ids, as row numbers of the map table and as the order of building, and
// OnwardCell compares them by size, so they must stay consecutive from 0.
enum RushRoom : int32_t { kRushStart, kRushPassage, kRushBoss, kRushTreasure };

// In the first two rooms its cell counts from the left, in the others from the right end.
int32_t OnwardCell(const Table_BossRush_Dungeon_Map::Values& row, const MapRoom& room) {
  // With a _door_2_cell of -3, a boss room of 20 cells has its onward door at cell 17. The count
  // comes from the built room, as the last two rooms don't keep to the size in the table.
  return row._door_2_cell + (room.pID() >= kRushBoss ? room.pCellCount() : 0);
}

std::vector<MapObjItemInfo> ContentsOf(const DungeonInfo::MapObjectInfo& chest) {
  std::vector<MapObjItemInfo> contents;
  // An item that CreateItem can't make is left out, so a chest may hold fewer entries than its
  // info lists.
  for (const auto& item : chest._items)
    if (auto made = ItemTool::CreateItem(item._key, item._options))
      contents.push_back({item._uid, std::move(made), item._count, item._vasted});
  return contents;
}

}  // namespace

void DungeonState_Enter_BossRush::Enter(const StateParameters&) {
  MakeManagers();
  StartRoutine(CoCreateObjects());
}

Task<> DungeonState_Enter_BossRush::CoCreateObjects() {
  co_await ShowLoading();
  _loadingPanel->ShowBossRush(true);
  Say(1964 /* Something large turns over in its sleep... */);
  co_await Seconds(0.4f);

  co_await MakeRoom();
  MakeReferees();
  co_await MakePlayer();
  Advance(1965 /* Marking the way out. */);
  co_await Seconds(0.4f);

  // Only the first monster of the run is spawned, as the boss. With an empty list the building
  // goes on without one.
  if (!Run()._monsters.empty())
    co_await MonsterManager::Instance()->Spawn(*Run()._monsters.front(), kRushBoss, 0, 0, 0, false);
  Advance(1966 /* It has heard you. */);
  co_await Seconds(0.4f);

  co_await CoPlaceChests();
  co_await CoDecorate(kRushPassage);
  co_await CoDecorate(kRushBoss);
  Advance(1967 /* Deep breath... */);
  Me().SetPos(Map::Instance()->GetPos(kRushStart, 3));
  Me().SetDirection(1);
  SpawnPet();
  GameSoundManager::Instance().PlaySFX(sound::Match_Light);
  Advance(150 /* Lighting your lantern... */);
  co_await Seconds(1);
  co_await CoPreloadEffects();

  _loadingPanel->Hide();
  ShowFirstRoom();
  Me()._skillmanager->InitCoolTime();
  co_await UI().ShowPanel(EUIPanelType::Panel_HUD);
  co_await NextFrame();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnDungeonStarted());
  CameraManager::Instance()->ZoomOut(1, 1, 1);
  pFsm().ChangeState(EDungeonState::Game);
}

// Each room stands so that its door is right behind that of the room before.
Task<> DungeonState_Enter_BossRush::MakeRoom() {
  const auto& rows = Table_BossRush_Dungeon_Map::_list;
  MapObjectManager& objects = *MapObjectManager::Instance();
  Ref<MapRoom> parent;
  for (int32_t id = kRushStart; id <= kRushTreasure && std::cmp_less(id, rows.size()); ++id) {
    const auto& row = *rows[id];
    int32_t cells = row._room_size;
    // The boss's room takes its size from the kind of boss instead of the table, while the
    // treasure room grows by what its chests need.
    if (id == kRushBoss) cells = BossRoomCells(Run()._bossType);
    if (id == kRushTreasure) cells += ReserveChestCells();
    // The chimera makes the heroes jump back.
    const int32_t entry = id == kRushBoss && Run()._bossType == EBossType::Chimera ? 3 : row._door_1_cell;
    const int32_t onward = parent ? OnwardCell(*rows[id - 1], *parent) : 0;
    // If the parent's onward door is at cell 15 and this room's entry at cell 2, the room begins
    // 13 cell widths to the right of its parent, so that both doors share one x. The first room
    // stands at 0.
    const Vec2 pos{parent ? parent->pRect().x - MapRoom::CELL_WIDTH * static_cast<float>(entry - onward) : 0, 0};

    const Ref<MapRoom> room = co_await Map::Instance()->AddRoom(0, row._resource, cells, row._depth, id, row._floor,
                                                                id == kRushBoss, false, false, pos);
    if (!room) co_return;
    if (parent) {
      // A pair of doors is made only once both rooms exist. Thus a middle room gets its entry door
      // first and its onward door in the next round, the order in which CoDecorate reads pDoors().
      co_await objects.SpawnDoor(rows[id - 1]->_door_2_id, id - 1, onward, id, entry, false);
      co_await objects.SpawnDoor(row._door_1_id, id, entry, id - 1, onward, false);
    }
    // The far door is linked to room -1 and cell -1, as no room of this stage lies behind it.
    if (id == kRushTreasure) co_await objects.SpawnDoor(row._door_2_id, id, OnwardCell(row, *room), -1, -1, false);
    parent = room;
  }
}

int32_t DungeonState_Enter_BossRush::ReserveChestCells() {
  constexpr int32_t kFirstCell = 3;
  int32_t taken = 0;
  treasureBoxCellIDs.clear();
  for (size_t i = 0; i < Run()._mapObjs.size(); ++i) {
    const auto* row = Table_MapObject::GetItem(Run()._mapObjs[i]._key);
    // An object without a table row gets no cell and never enters the map, which is why
    // CoPlaceChests can use the row without testing it.
    if (!row) continue;
    // Chests of 2 and 3 cells get the cells 3 and 5, and the room grows by 5.
    treasureBoxCellIDs[i] = kFirstCell + taken;
    taken += row->_cell_max;
  }
  return taken;
}

Task<> DungeonState_Enter_BossRush::CoPlaceChests() {
  for (const auto& [index, cell] : treasureBoxCellIDs) {
    const DungeonInfo::MapObjectInfo& info = Run()._mapObjs[index];
    const Ref<MapObject> object =
        co_await MapObjectManager::Instance()->Spawn(info._key, Table_MapObject::GetItem(info._key)->_cell_min);
    if (!object) continue;
    object->SetItems(ContentsOf(info));
    object->SetMapRoomID_CellID(kRushTreasure, cell);
  }
}

// Puts things between the two doors, until the lot falls on nothing or on something too wide.
Task<> DungeonState_Enter_BossRush::CoDecorate(int32_t roomID) {
  const MapRoom* room = Map::Instance()->GetRoom(roomID);
  // The second door of a room comes with the room after it, so a room at the end of a shortened
  // row stays bare.
  if (!room || room->pDoors().size() < 2) co_return;
  Random& random = engine().random;
  // With doors at cells 2 and 15, last is 14 and the first thing stands somewhere from 3 to 7. A
  // thing 3 cells wide still fits at 11, taking 11 to 13, but at 12 it would end the loop.
  const int32_t last = room->pDoors()[1]->pCellID() - 1;
  for (int32_t cell = room->pDoors()[0]->pCellID() + 1 + random.RangeInclusive(0, 4); cell < last;) {
    const auto* row = Table_MapObject::GetItem(DrawBossRushObject(random));
    if (!row || cell + row->_cell_min > last) co_return;
    const Ref<MapObject> object = co_await MapObjectManager::Instance()->Spawn(row->_key, row->_cell_min);
    if (!object) co_return;
    object->SetMapRoomID_CellID(roomID, cell);
    cell += row->_cell_min + random.RangeInclusive(2, 4);
  }
}

Task<> DungeonState_Enter_BossRush::CoPreloadEffects() {
  EffectPreloader effects(*_poolTrans, EffectPreloader::kBossRush);
  co_await effects.PreloadEffects();
  // The second passes behind the loading panel, which CoCreateObjects hides only after this
  // routine has returned.
  co_await Seconds(1);
  effects.GiveBack();
}
