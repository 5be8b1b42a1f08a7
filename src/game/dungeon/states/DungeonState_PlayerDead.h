#pragma once
#include "game/dungeon/states/DungeonState.h"

// The hero has fallen. In a dungeon or a tower the player may spend a feather or watch a film, and the fight goes on where
// it stood. Else a dungeon can be tried again; in a tower or a field the run is over.
class DungeonState_PlayerDead final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  engine::Task<> CoInfiniteDungeonProcess();
  engine::Task<> CoFieldProcess();
  engine::Task<> CoPlayerDeadProcess();
  // Both give whether the hero may get up. What it costs has then been paid.
  engine::Task<bool> CoOfferFeatherOrFilm();
  engine::Task<bool> CoOfferFeather();
  void GoOn();
  void EndRun();
  void TryAgain();
};

// Stands the hero up, in full health, in the room before the one where it fell, and goes back to the game.
class DungeonState_Retry final : public DungeonState {
 public:
  void Enter(const StateParameters& parameters) override;
};
