#pragma once
#include "game/hero/states/HeroState.h"
#include "game/motion/ReactionStates.h"

// Pushed, pulled or thrown like anybody else, with the view on it.
class PlayerState_Knockback final : public KnockbackState<EPlayerState> {
  void OnMoved(float dx) override;
};

class PlayerState_Grab final : public GrabState<EPlayerState> {
  void OnMoved(float dx) override;
};

class PlayerState_Airborne final : public AirborneState<EPlayerState> {
  void OnMoved(float dx) override;
};

// Holds a hero for as long as a controlling buff lasts: frozen, fleeing in horror, waddling as a chicken, or spellbound.
class HeroState_ControlCC : public HeroState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;

 protected:
  // Where the chicken wants to go; 0 for nowhere.
  virtual float PolymorphDirection() const = 0;
  // After each step that it takes, and with all 0 when the chicken stands.
  virtual void OnCrept(float /*speed*/, float /*direction*/, float /*dx*/) {}

 private:
  engine::Task<> CoUpdate();
  void Suffer();
  void UpdateHorror();
  void UpdatePolymorph();
  void Creep(float direction, float speed);
};

// The player steers the chicken.
class PlayerState_ControlCC final : public HeroState_ControlCC {
 public:
  void Exit() override;

 private:
  float PolymorphDirection() const override;
  void OnCrept(float speed, float direction, float dx) override;
};
