#pragma once
#include "game/hero/states/HeroState.h"

// Falls, and tells the mode with OnAllPlayerDied. The hero stays down until somebody raises it.
class PlayerState_Die final : public HeroState {
 public:
  static constexpr float kSafeSeconds = 5;  // for so long nothing hurts one who was revived

  void OnInited() override;
  void Enter(const StateParameters&) override;
  void Exit() override;

  // Stands it up where it fell, with full HP and MP.
  void Revive_UseReviveScroll();

 private:
  void DoDie();
  void Do_BuffLegendDamageAndKnockbackWhenRevive();
};
