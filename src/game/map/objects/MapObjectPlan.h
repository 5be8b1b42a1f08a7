#pragma once
#include "game/dungeon/DungeonSpawnInfo.h"
#include "tables/World.h"

// The steps by which MapObjectManager::SetSpawnInfos finds cells for map objects. They only write the plan.
namespace MapObjectPlan {

// Makes the record of one object, with its width and hit points drawn. None without a row.
std::shared_ptr<DungeonSpawnInfo::MapObjInfo> NewSpawnInfo(const std::string& uid, int32_t key);

// Puts an object on free cells of a room, each place as likely. False if it does not fit, or is a second obstacle.
bool AddToRoomSpawnInfo(const std::string& uid, int32_t key, DungeonSpawnInfo::RoomInfo& room);

// Puts a statue beside the door that leads back from the room, and its twin on the other side. False if either has no
// place.
bool AddToRoomSpawnInfo_DevilStatues(const std::string& uid, int32_t key, DungeonSpawnInfo::RoomInfo& room);

}  // namespace MapObjectPlan
