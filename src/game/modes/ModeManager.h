#pragma once
#include "core/FSM.h"
#include "engine/core/Engine.h"

// Runs a mode of play: it owns the mode's states, and hands the frames and the slow ticks to the current one. `Base` is
// the component that the manager is apart from that.
template <class EState, class Base>
class ModeManager : public Base {
 public:
  FSMSystem<EState> _fsm;

  bool IsIn(EState state) const { return _fsm.GetCurrentState() && _fsm.GetCurrentStateID() == state; }

  void OnFrame() override { TickState(&FSMState<EState>::Tick); }
  void OnLateFrame() override { TickState(&FSMState<EState>::LateTick); }

 protected:
  // Begins the ticks that come ten times a second, and once a second.
  void StartSlowTicks() {
    engine::Scheduler& scheduler = this->engine().scheduler;
    scheduler.Repeat(engine::Segment::Slow, this, [this] { TickState(&FSMState<EState>::Tick_Slow); });
    scheduler.Run(engine::Segment::Slow, this, CoTickVerySlow());
  }

 private:
  void TickState(void (FSMState<EState>::*tick)()) {
    if (FSMState<EState>* state = _fsm.GetCurrentState()) (state->*tick)();
  }
  engine::Task<> CoTickVerySlow() {
    for (;;) {
      TickState(&FSMState<EState>::Tick_VerySlow);
      co_await engine::Seconds(1);
    }
  }
};
