#pragma once
#include "core/FSM.h"
#include "engine/tween/Moves.h"
#include "game/combat/Character.h"
#include "game/motion/Motion.h"

// What happens to anybody who is pushed, pulled or thrown. `EState` lists the states of that kind of fighter, among
// them `ControlCC` and `Idle`. Register one as it is, or derive from it to hear of the moves:
//
//   _fsm.AddState<KnockbackState<EMonsterState>>(&object(), EMonsterState::Knockback);
template <class EState>
class ReactionState : public FSMState<EState> {
 public:
  void OnInited() override { _character = this->template GetComponent<Character>(); }

 protected:
  // After each frame's move, with the change of x.
  virtual void OnMoved(float /*dx*/) {}
  // When the move is over, with the change of x since the state was entered.
  virtual void OnArrived(float /*dx*/) {}

  // Takes the pose of one who is hit.
  void Flinch(float facing) {
    _start_x = X();
    _character->PlayAnim(ECharacterAnimType::Freeze, true);
    _character->SetDirection(facing);
  }
  void Arrive() { OnArrived(X() - _start_x); }
  // Goes on to the hold of a stun or the like, or is free again. The dead stay as they are.
  void Recover() {
    if (_character->IsDied_EnterPortal()) return;
    this->pFsm().ChangeState(Motion::IsHeld(*_character) ? EState::ControlCC : EState::Idle);
  }
  Motion::Moved Listener() {
    return [this](float dx) { OnMoved(dx); };
  }
  float X() const { return this->object().Position().x; }

  engine::Ref<Character> _character;

 private:
  float _start_x = 0;
};

// Slides back, facing the blow. Entered with (float distance, float direction).
template <class EState>
class KnockbackState : public ReactionState<EState> {
 public:
  void Enter(const StateParameters& parameters) override {
    const float direction = parameters.Get<float>(1);
    this->Flinch(direction < 0 ? 1.0f : -1.0f);
    this->StartRoutine(CoUpdate(parameters.Get<float>(0), direction));
  }

 private:
  engine::Task<> CoUpdate(float distance, float direction) {
    co_await Motion::Slide(this->_character, direction, distance, this->Listener());
    this->Arrive();
    this->Recover();
  }
};

// Is thrown up and lands, losing a share of its highest HP. Entered with (Vec2 force, float share, float direction).
template <class EState>
class AirborneState : public ReactionState<EState> {
 public:
  void Enter(const StateParameters& parameters) override {
    const auto force = parameters.Get<engine::Vec2>(0);
    float direction = parameters.Get<float>(2);
    const float speed_x = force.x * Motion::Side(direction);
    if (speed_x != 0) direction = Motion::Side(speed_x);
    this->Flinch(direction < 0 ? 1.0f : -1.0f);
    this->_character->StartAirborne(force.y);
    this->StartRoutine(CoUpdate(speed_x, parameters.Get<float>(1), direction));
  }

 protected:
  virtual void TakeFallDamage(int32_t damage, float direction) {
    Motion::TakeFallDamage(*this->_character, damage, direction);
  }

 private:
  engine::Task<> CoUpdate(float speed_x, float percentDamage, float direction) {
    co_await Motion::Drift(this->_character, speed_x, this->Listener());
    this->Arrive();
    Motion::ShowLanding(*this->_character);
    if (percentDamage > 0) {
      const auto hp_max = static_cast<float>(this->_character->pStatus().pHpMax_Calculated());
      TakeFallDamage(engine::ToInt32(percentDamage * hp_max), direction);
    }
    this->Recover();
  }
};

// Is pulled to a point, and falls from there if it was in the air. Entered with (float seconds, Ease, float direction,
// Vec2 target).
template <class EState>
class GrabState : public ReactionState<EState> {
 public:
  void Enter(const StateParameters& parameters) override {
    this->Flinch(Motion::Side(parameters.Get<float>(2)));
    _isAirborne = this->_character->pIsAirborne();
    if (_isAirborne) this->_character->StopAirborne();
    _pull = engine::MoveTo(this->object(), parameters.Get<engine::Vec2>(3), parameters.Get<float>(0))
                .With(parameters.Get<engine::Ease>(1))
                .OnStep([this, x = this->X()]() mutable { this->OnMoved(this->X() - std::exchange(x, this->X())); })
                .OnEnd([this] {
                  this->Arrive();
                  this->Recover();
                });
  }
  void Exit() override {
    _pull.Kill();
    if (std::exchange(_isAirborne, false)) this->_character->StartAirborne(0);
    ReactionState<EState>::Exit();
  }

 private:
  engine::Tween _pull;
  bool _isAirborne = false;
};
