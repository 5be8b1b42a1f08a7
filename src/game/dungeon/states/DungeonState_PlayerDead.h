#pragma once
#include "game/dungeon/states/DungeonState.h"

// The hero has fallen. In a dungeon the player may try again; in a tower or a field the run is over.
class DungeonState_PlayerDead final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoInfiniteDungeonProcess();
  engine::Task<> CoFieldProcess();
  engine::Task<> CoPlayerDeadProcess();
  void EndRun();
  void TryAgain();
};

// Stands the hero up, in full health, in the room before the one where it fell, and goes back to the game.
class DungeonState_Retry final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;
};
