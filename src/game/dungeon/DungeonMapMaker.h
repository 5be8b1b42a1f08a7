#pragma once
#include "engine/core/Geometry.h"
#include "engine/core/Task.h"

// Lays out the rooms of the run and their doors, and builds them. Rooms follow each other up and down stairs, or
// behind doors where there is no space left; side rooms branch off on the way.
namespace DungeonMapMaker {

struct RoomShape {
  engine::Vec2 size;
  float padding_width, padding_height;
};
RoomShape GetRoomInfo(bool is_boss_room, int32_t cellCount);
engine::Vec2 GetRoomSize(bool is_boss_room, int32_t cellCount);

// Adds the rooms and doors to the spawn plan, which must be empty. The first door is the one that the hero came by.
void SetSpawnInfos(bool spawnFirstDoor);

// Builds the planned rooms and their doors in the map, one after the other.
engine::Task<> Make(engine::Unowned, bool loadBackground = true);

}  // namespace DungeonMapMaker
