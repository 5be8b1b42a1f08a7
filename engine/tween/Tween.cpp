/*
 * Lets handles steer runs that the engine's list of tweens owns. Making a handle puts a run there;
 * options and commands then go through `Change`, which does nothing once the run is over. The
 * functions at the end go through the list instead, so they do not reach runs taken into a
 * sequence.
 */
#include "engine/tween/Tween.h"

#include "engine/tween/TweenRun.h"

namespace engine {

Tween::Tween(TaskOwner* target, std::unique_ptr<TweenAction> action, float seconds) {
  Tweens& home = TweensOf(target);
  _run = &home.Add(std::make_unique<TweenRun>(home, target, std::move(action), seconds));
}

// A run that is over may stay in the list until the next sweep, so a live pointer is not enough.
TweenRun* Tween::Run() const {
  TweenRun* run = _run.get();
  return run && !run->over ? run : nullptr;
}

TweenAction* Tween::Action() const {
  TweenRun* run = Run();
  return run ? run->action.get() : nullptr;
}

template <class F>
Tween Tween::Change(F change) const {
  if (TweenRun* run = Run()) change(*run);
  return *this;
}

Tween Tween::With(Ease ease) const {
  return Change([&](TweenRun& run) { run.ease = ease; });
}
Tween Tween::Delay(float seconds) const {
  return Change([&](TweenRun& run) { run.delay = std::max(seconds, 0.0f); });
}
// The two clocks may show different times, so `began` must be taken anew: called under way, it
// counts from 0 again.
Tween Tween::RealTime(bool real) const {
  return Change([&](TweenRun& run) { run.real_time = real, run.began = run.Now(); });
}
Tween Tween::Loops(int32_t times, bool yoyo) const {
  return Change([&](TweenRun& run) { run.loops = times, run.yoyo = yoyo; });
}
Tween Tween::OnStart(std::function<void()> call) const {
  return Change([&](TweenRun& run) { run.on_start = std::move(call); });
}
Tween Tween::OnStep(std::function<void()> call) const {
  return Change([&](TweenRun& run) { run.on_step = std::move(call); });
}
Tween Tween::OnEnd(std::function<void()> call) const {
  return Change([&](TweenRun& run) { run.on_end = std::move(call); });
}
Tween Tween::Keep() const {
  return Change([&](TweenRun& run) { run.keeps = true; });
}

bool Tween::IsRunning() const {
  const TweenRun* run = Run();
  return run && !run->reached && run->HasTarget();
}

void Tween::Kill() const {
  Change([](TweenRun& run) { run.End(); });
}
void Tween::Complete() const {
  Change([](TweenRun& run) {
    if (!run.reached) run.Advance(true);
  });
}
// The delay counts from `began`, so it is waited for again. After the end this works only with
// `Keep`, since otherwise the run is over.
void Tween::Restart() const {
  Change([](TweenRun& run) {
    run.Rewind();
    run.began = run.Now();
    run.paused_at.reset();
  });
}
void Tween::SetPaused(bool paused) const {
  Change([&](TweenRun& run) {
    // Pausing twice would overwrite the time of the first pause.
    if (paused == run.paused_at.has_value()) return;
    if (paused) {
      run.paused_at = run.Now();
    } else {
      // Leaves out the pause: begun at 10, paused at 12 and resumed at 15, it counts from 13 and
      // is still 2 seconds in.
      run.began += run.Now() - *run.paused_at;
      run.paused_at.reset();
    }
  });
}

Job<>::Awaiter Tween::operator co_await() const {
  // A kept tween at its end is not running either, and nothing would wake the waiter, so it gets a
  // closed job.
  TweenRun* run = IsRunning() ? Run() : nullptr;
  if (!run) {
    Job<> over;
    over.Close();
    return over.operator co_await();
  }
  if (!run->awaited) run->awaited.emplace();
  return run->awaited->operator co_await();
}

bool IsTweening(const TaskOwner& target) {
  bool any = false;
  TweensOf(&target).Visit([&](TweenRun& run) { any |= run.Drives(target) && !run.reached; });
  return any;
}

void KillTweens(const TaskOwner& target) {
  TweensOf(&target).Visit([&](TweenRun& run) {
    if (run.Drives(target)) run.End();
  });
}

void CompleteTweens(const TaskOwner& target) {
  TweensOf(&target).Visit([&](TweenRun& run) {
    if (run.Drives(target) && !run.reached) run.Advance(true);
  });
}

void KillTweensOn(const SceneObject& object) {
  KillTweens(object);
  for (const auto& component : object.Components()) KillTweens(*component);
}

void KillAllTweens(Engine& engine) {
  engine.Get<Tweens>().Visit([](TweenRun& run) { run.End(); });
}

}  // namespace engine
