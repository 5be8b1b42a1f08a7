/*
 * Turns the clock into movement. Each frame `Update` advances the runs that are neither paused nor
 * at their end; `Advance` hands the time since `began` to `GoTo`, which takes off the delay, finds
 * the loop and the eased part, and applies it. Callbacks may kill, restart or add tweens in the
 * middle of this, so runs that are over leave the list only at the end of `Update`.
 */
#include "engine/tween/TweenRun.h"

namespace engine {

// What is shorter takes no time at all.
constexpr float kShortest = 1e-4f;

// Very short times become 0, for which `GoTo` is at the end as soon as the delay has passed and
// does not divide by `seconds`.
TweenRun::TweenRun(Tweens& home, TaskOwner* target, std::unique_ptr<TweenAction> action, float seconds)
    : action(std::move(action)),
      seconds(seconds > kShortest ? seconds : 0),
      home(home),
      began(home.clock().time),
      _target(target),
      _has_target(target != nullptr),
      _spawn(target ? target->SpawnNumber() : 0) {}

bool TweenRun::HasTarget() const {
  const TaskOwner* there = _target.get();
  return !_has_target || (there && there->SpawnNumber() == _spawn);
}

double TweenRun::Length() const {
  if (loops < 0 && seconds > 0) return std::numeric_limits<double>::infinity();
  return delay + double{seconds} * std::max(loops, 1);
}

void TweenRun::Show(float part) {
  if (action) action->Apply(part);
}

bool TweenRun::Call(std::function<void()>& call) {
  if (call) {
    // It may put another one into its place.
    std::function<void()> running = std::exchange(call, nullptr);
    running();
    if (!call) call = std::move(running);
  }
  return !over && HasTarget();
}

double TweenRun::Now() const { return real_time ? home.clock().real_time : home.clock().time; }

void TweenRun::GoTo(double time) {
  if (over) return;
  const double at = time - delay, before = std::exchange(_at, at);
  if (at < 0) {
    reached = false;
    if (_begun && before >= 0) Show(0);
    return;
  }
  if (!_begun) {
    _begun = true;
    // The start is read only now, so whatever moved the target during the delay counts.
    if (action) action->Begin();
    if (!Call(on_start)) return;
  }
  const bool at_end = time >= Length();
  if (at_end && reached) return;

  int64_t loop = std::max(loops, 1) - 1;
  // With `yoyo` and 2 loops the last is loop 1, which ends at 0, where the first began.
  float part = EndOfLoop(loop);
  if (!at_end) {
    // With 2 seconds a loop, 5 seconds are 2.5 turns: loop 2, half way. With `yoyo`, a quarter
    // into loop 1 is eased at 0.75.
    const double turns = at / seconds;
    loop = static_cast<int64_t>(turns);
    part = static_cast<float>(turns - static_cast<double>(loop));
    part = EaseAt(ease, yoyo && loop % 2 != 0 ? 1 - part : part);
  }
  // A loop that is left shows its end: what a sequence calls there must not be missed.
  const int64_t left = std::exchange(_loop, loop);
  if (loop > left) {
    Show(EndOfLoop(left));
    if (over || !HasTarget()) return;
  }
  Show(part);
  if (on_step && (!HasTarget() || !Call(on_step))) return;
  if (_at != at) return;  // a callback has brought it elsewhere
  // Set before the call: an `on_end` that restarts the tween clears it, and `Advance` then lets it
  // go on.
  reached = at_end;
  if (reached && HasTarget()) Call(on_end);
}

void TweenRun::Advance(bool to_end) {
  if (!HasTarget()) return End();
  // An endless one in loop 3 gets 4 loops, so its length is finite and ends with this loop.
  if (to_end && loops < 0) loops = static_cast<int32_t>(std::min<int64_t>(_loop, 1 << 30)) + 1;
  try {
    GoTo(to_end ? Length() : Now() - began);
  } catch (...) {
    LogException("tween");
    return End();
  }
  if (!reached) return;
  if (!keeps) return End();
  // Emptied before it wakes anyone, so that whoever restarts the tween and waits again gets a new
  // job.
  if (awaited) std::exchange(awaited, std::nullopt)->Close();
}

void TweenRun::Rewind() {
  reached = false;
  _at = 0;
  _loop = 0;
  // Before `Begin` there may be no start value to show.
  if (_begun) Show(0);
}

void TweenRun::End() {
  over = true;
  if (awaited) awaited->Close();
}

Tweens::Tweens() : _engine(Engine::Current()) {
  _engine.On(Phase::Tweens, [this] { Update(); });
}

Tweens& TweensOf(const TaskOwner* target) {
  if (const auto* object = dynamic_cast<const SceneObject*>(target)) return object->engine().Get<Tweens>();
  if (const auto* component = dynamic_cast<const Component*>(target)) return component->engine().Get<Tweens>();
  return Engine::Current().Get<Tweens>();
}

TweenRun& Tweens::Add(std::unique_ptr<TweenRun> run) { return *_runs.emplace_back(std::move(run)); }

std::unique_ptr<TweenRun> Tweens::Take(TweenRun& run) {
  // It was most likely made just now.
  const auto found = std::find_if(_runs.rbegin(), _runs.rend(), [&](const auto& other) { return other.get() == &run; });
  // The empty place stays until `Update` sweeps it, as a loop over the list may be under way.
  return found == _runs.rend() ? nullptr : std::move(*found);
}

void Tweens::Visit(const std::function<void(TweenRun&)>& visit) {
  for (size_t i = 0, count = _runs.size(); i < count; ++i)
    if (_runs[i] && !_runs[i]->over) visit(*_runs[i]);
}

void Tweens::Update() {
  bool have_ended = false;
  for (size_t i = 0, count = _runs.size(); i < count; ++i) {  // those made meanwhile wait for the next frame
    TweenRun* run = _runs[i].get();
    const bool moves = run && !run->paused_at && !run->reached;
    // Paused ones and those kept at their end come here too once their target is gone, to be
    // ended.
    if (run && !run->over && (moves || !run->HasTarget())) run->Advance();
    have_ended |= !_runs[i] || _runs[i]->over;
  }
  if (!have_ended) return;
  // What a callback held may end more of them as it goes.
  std::vector<std::unique_ptr<TweenRun>> ended;
  std::erase_if(_runs, [&](std::unique_ptr<TweenRun>& run) {
    if (run && !run->over) return false;
    ended.push_back(std::move(run));
    return true;
  });
}

}  // namespace engine
