#include "game/dungeon/ActionTarget.h"

#include "app/scenes/Scenes.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/travel/MapObjectUses.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Props.h"
#include "game/monsters/Monster.h"

// That by which the hero came into a stage or onto a floor.
static bool IsDeadEnd(const Door& door) {
  const MapRoom* room = door.FindRoom();
  return door.pLinkedRoomID() < 0 && room && !room->pIsLastRoom() && !IsInVillage() &&
         DungeonInfo::Instance()._dungeonType != EDungeonType::BossRush;
}

// Of the locked ones only that to a tower's next floor opens, for who has the key.
static bool LetsPass(const Door& door) {
  if (door.pIsStop() || IsDeadEnd(door)) return false;
  return !door.pIsLock() || (DungeonInfo::Instance()._haveDoorKey && door.pLinkedRoomID() < 0);
}

bool IsBarred(const Character& hero, float way) {
  constexpr float kArmsLength = 0.25f;
  const MapRoom* room = hero.FindRoom();
  const float ahead = hero.GetPosV2().x + std::clamp(way, -kArmsLength, kArmsLength);
  return room && room->IsCollisionObstacle(EEntityType::Player, hero.pTeam(), ahead, {});
}

static bool FacesHeap() {
  const Player* hero = Player::Instance();
  return hero && IsBarred(*hero, hero->GetDirection());
}

static bool IsWorthSearching(const AvailableInterativeMapObject& prop) {
  const MapRoom* room = prop.FindRoom();
  return room && (prop.HoldsSomething() || (prop.HasSomethingToOffer() && !FacesHeap())) &&
         std::ranges::all_of(room->pMonsters(), &Monster::IsDied_EnterPortal);
}

bool CallsForAction(const MapObject* thing) {
  if (const auto* door = dynamic_cast<const Door*>(thing)) return LetsPass(*door) && !FacesHeap();
  const auto* prop = dynamic_cast<const AvailableInterativeMapObject*>(thing);
  return prop && IsWorthSearching(*prop);
}

// A question would keep the hero from going home until somebody answers it, and a curse could still cost him the victory.
static bool PutsVictoryAtRisk(const MapObject& thing) {
  const DungeonClearManager* score = DungeonClearManager::Instance();
  return score && score->GetIsSuccess() && thing.GetQuestProbeKey() == 0 &&
         (AsksBeforeUse(thing) || thing.pType() == EMapObjectType::TreasureBox_Cursed);
}

AvailableInterativeMapObject* FindThingToSearch(const MapRoom* room) {
  if (!room) return nullptr;
  for (MapObject* thing : room->pMapObjects()) {
    auto* prop = dynamic_cast<AvailableInterativeMapObject*>(thing);
    if (prop && prop->HoldsSomething() && !prop->_isAsked && !PutsVictoryAtRisk(*prop)) return prop;
  }
  return nullptr;
}

bool HoldsQuestFind(const MapRoom& room) {
  return std::ranges::any_of(room.pMapObjects(), [](const MapObject* thing) { return thing->GetQuestProbeKey() != 0; });
}
