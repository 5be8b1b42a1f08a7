#pragma once
#include "game/monsters/states/MonsterState.h"
#include "game/motion/ReactionStates.h"
#include "game/party/Together.h"

// A monster is pushed, pulled and thrown like anybody else. The game master of a party tells where it has ended up.
template <template <class> class Reaction>
class MonsterReaction : public Reaction<EMonsterState> {
 protected:
  void OnArrived(float dx) override { Together::TellStep(*this->_character, dx); }
};

class MonsterState_Knockback final : public MonsterReaction<KnockbackState> {};

class MonsterState_Grab final : public MonsterReaction<GrabState> {};

class MonsterState_Airborne final : public MonsterReaction<AirborneState> {
  void TakeFallDamage(int32_t damage, float direction) override {
    if (Together::DecidesHere()) AirborneState::TakeFallDamage(damage, direction);
  }
};

// Stands helpless, or flees in horror, for as long as a buff has control of it.
class MonsterState_ControlCC final : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate();
  void Suffer();
  void UpdateHorror();

  int32_t _direction = 0;  // of its flight, as the party knows it
};
