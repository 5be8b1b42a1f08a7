#include "game/dungeon/DoorLocks.h"

#include "game/dungeon/ActionTarget.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"

bool LeadsToWorkLeft(const Door& door) {
  const DungeonClearManager* score = DungeonClearManager::Instance();
  if (!score) return false;
  std::set<int32_t> seen{door.pRoomID()};
  for (std::vector<int32_t> ahead{door.pLinkedRoomID()}; !ahead.empty();) {
    const MapRoom* room = Map::Instance()->FindRoom(ahead.back());
    ahead.pop_back();
    if (!room || !seen.insert(room->pID()).second) continue;
    if (score->IsNeededForGoal(*room) || HoldsQuestFind(*room)) return true;
    for (const Door* next : room->pDoors()) ahead.push_back(next->pLinkedRoomID());
  }
  return false;
}
