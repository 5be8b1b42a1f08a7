#pragma once
#include "game/hero/states/HeroState.h"

class Door;

// Stands before a boss's door, and goes through at once. Entered with (Ref<Door>).
class PlayerState_AskBossDoor final : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
};

// Takes the hero into the room behind a door, while the game stands still. Entered with (Ref<Door>).
class PlayerState_Door final : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoPassOnSameDepth(engine::Ref<Door> door);
  engine::Task<> CoFade(engine::Vec2 destination);
  engine::Task<> CoClimb(engine::Vec2 destination, bool jumps);
  engine::Vec2 Destination(const Door& door) const;
  void OnDepthPassed();
  void ArriveBehindDoor();
  void ChangeNextState();

  int32_t _from = 0, _to = 0;  // rooms
};
