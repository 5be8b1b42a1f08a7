#include "game/dungeon/ActionTarget.h"

#include "app/scenes/Scenes.h"
#include "game/dungeon/DungeonInfo.h"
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

bool LetsPass(const Door& door) {
  if (door.pIsStop() || IsDeadEnd(door)) return false;
  return !door.pIsLock() || (DungeonInfo::Instance()._haveDoorKey && door.pLinkedRoomID() < 0);
}

static bool IsWorthSearching(const AvailableInterativeMapObject& prop) {
  const MapRoom* room = prop.FindRoom();
  return prop.HasSomethingToOffer() && room && std::ranges::all_of(room->pMonsters(), &Monster::IsDied_EnterPortal);
}

bool CallsForAction(const MapObject* thing) {
  if (const auto* door = dynamic_cast<const Door*>(thing)) return LetsPass(*door);
  const auto* prop = dynamic_cast<const AvailableInterativeMapObject*>(thing);
  return prop && IsWorthSearching(*prop);
}
