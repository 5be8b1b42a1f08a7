#pragma once
#include "tables/World.h"

// The regions of the world.
namespace WorldManager {

inline constexpr int32_t kWickhollow = 10000, kCoalhearth = 20000, kGreenmantle = 30000;

inline bool IsVillage(int32_t region) {
  return region == kWickhollow || region == kCoalhearth || region == kGreenmantle;
}
// None for a region without a row.
inline const Table_World::Values* GetRegion(int32_t region) { return Table_World::GetItem(region); }
inline const Table_World_Rooms::Values* GetRegionRooms(int32_t region) { return Table_World_Rooms::GetItem(region); }

}  // namespace WorldManager
