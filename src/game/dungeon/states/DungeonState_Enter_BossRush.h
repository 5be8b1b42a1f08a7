#pragma once
#include "game/dungeon/states/DungeonState_Building.h"

// Builds the four rooms of a boss rush, one behind the other: the start, a passage, the boss's, and one with its
// treasure, whose far door leads to the next boss.
class DungeonState_Enter_BossRush final : public DungeonState_Building {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoCreateObjects();
  engine::Task<> MakeRoom();
  // Gives each chest its cell, and tells how many cells they take together.
  int32_t ReserveChestCells();
  engine::Task<> CoPlaceChests();
  engine::Task<> CoDecorate(int32_t roomID);
  engine::Task<> CoPreloadEffects();

  std::map<size_t, int32_t> treasureBoxCellIDs;  // by the chests' places among the map objects of the run
};
