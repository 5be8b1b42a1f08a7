#pragma once
#include "game/dungeon/states/DungeonState.h"

// Signs in by itself and picks the account's first hero, for whoever opens the dungeon scene alone while working on it.
// The game never enters it: add it in DungeonManager::InitStates to use it.
class DungeonState_Connect final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoSignIn();
};
