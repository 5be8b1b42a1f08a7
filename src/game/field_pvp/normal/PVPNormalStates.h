#pragma once
#include "game/field_pvp/PVPState.h"

class AIPlayer;

// Builds the arena with the hero and the copy in it, and waits for the HUD's count-down.
class PVPNormalState_Enter final : public PVPState_Building {
 public:
  void Enter(const StateParameters&) override;

 private:
  engine::Task<> CoCreateObjects();
  engine::Task<> MakePlayer();
  engine::Task<engine::Ref<AIPlayer>> MakeCopy();
  // Gives both the hit points for a long fight.
  static void AdjustBattleHP(Player& me, AIPlayer& aiplayer);
};

// The fight: hands the player's orders to the hero, ticks both, and looks once a second whether it is over.
class PVPNormalState_Game final : public PVPState {
 public:
  void Enter(const StateParameters&) override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void Tick() override;
  void Tick_Slow() override;
  void Tick_VerySlow() override;
  void LateTick() override;

 private:
  static void OnBtnAction();
  static void OnUseItem(int32_t itemKey);
  void AskToSurrender();
  void CheckPVPFinish();

  float _cool_time_multipler = 1;  // items take so many times as long to be ready again
};

// Shows who has won, and goes back to the lobby. Entered with (true) when the player has given up.
class PVPNormalState_Result final : public PVPState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  static void LetFightersRest();
};
