#pragma once
#include "game/field_pvp/PVPState.h"

// Lets the player pick a character, builds the arena, reports to the room, and waits for the opponent.
class FriendlyPVPState_Enter final : public PVPState_Building {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoCreateObjects()); }

 private:
  engine::Task<> CoCreateObjects();
  engine::Task<> MakePlayer();
  // These three answer false when the match is off: the player has been told, and is on the way home.
  engine::Task<bool> PickCharacter();
  engine::Task<bool> ReportReady();
  engine::Task<bool> WaitForOpponent();
  // Shows the text of that key, and goes to the village when it has been read. Always false.
  static bool CallOff(int32_t text_key);

  bool _is_picked = false;
};

// A state in which the hero walks and casts as the player asks. This scene has no slow ticks: all three come each frame.
class FriendlyPVPState_Playing : public PVPState {
 public:
  void Enter(const StateParameters&) override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void Tick() override;
};

// The fight. Skills wait for the room's signal, and items are not allowed.
class FriendlyPVPState_Game final : public FriendlyPVPState_Playing {
 public:
  void Enter(const StateParameters& parameters) override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void LateTick() override;

 private:
  void Finish();
};

// Leaves the room, lets the hero walk about for six seconds, and goes home. The HUD shows who has won.
class FriendlyPVPState_Result final : public FriendlyPVPState_Playing {
 public:
  void Enter(const StateParameters& parameters) override;
  void Tick() override;

 private:
  engine::Task<> CoUpdate();
};
