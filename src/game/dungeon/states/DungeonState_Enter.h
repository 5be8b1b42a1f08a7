#pragma once
#include "game/dungeon/states/DungeonState_Building.h"

// The first state of a run: it has the stage planned, or waits for the plan of the party's master, builds it, and hands
// over to the game. A boss rush is built by a state of its own.
class DungeonState_Enter final : public DungeonState_Building {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  void NumberAfterPlaceInParty();
  void SetSpawnInfo();
  engine::Task<> CoCreateObjects();
  // Both are false when the party is gone, and the player has been told.
  engine::Task<bool> CoWaitForPlan();
  bool IsPartyStillThere(int32_t text_key);
  engine::Task<> CoFurnishRooms();
  engine::Task<> CoBringHeroes();
  engine::Task<> CoShowStage();
  engine::Task<> CoWaitForFirstLesson();
};
