#pragma once
#include "engine/core/Engine.h"
#include "engine/tween/Tween.h"

namespace engine {

class Tweens;

// One tween on its way: what `Tween` is a handle of.
class TweenRun final : public TaskOwner {
 public:
  TweenRun(Tweens& home, TaskOwner* target, std::unique_ptr<TweenAction> action, float seconds);
  ~TweenRun() override { End(); }

  // Brings it to a time after its creation. Only sequences ever take one back.
  void GoTo(double time);
  double Length() const;  // with its delay; endless ones last for ever
  // One step by its clock, or to its end.
  void Advance(bool to_end = false);
  // To where it first began.
  void Rewind();
  double Now() const;  // by its clock
  // Ends it where it is, and wakes who waits for it.
  void End();
  // Its target is there, and in the same spawn.
  bool HasTarget() const;
  bool Drives(const TaskOwner& owner) const { return _target == &owner; }

  std::unique_ptr<TweenAction> action;  // none: it only waits and calls
  float seconds;                        // of one loop
  float delay = 0;
  int32_t loops = 1;
  Ease ease = Ease::OutQuad;
  bool yoyo = false;
  bool real_time = false;
  bool keeps = false;
  std::function<void()> on_start, on_step, on_end;

  Tweens& home;
  double began;
  std::optional<double> paused_at;
  bool reached = false;  // its end
  bool over = false;     // never to move again
  std::optional<Job<>> awaited;

 private:
  float EndOfLoop(int64_t loop) const { return yoyo && loop % 2 != 0 ? 0.0f : 1.0f; }
  void Show(float part);
  // False if it is over after that.
  bool Call(std::function<void()>& call);

  Ref<TaskOwner> _target;
  bool _has_target;
  uint32_t _spawn;
  double _at = 0;  // where it was brought last, without the delay
  int64_t _loop = 0;
  bool _begun = false;
};

// All tweens of one engine, a service: engine.Get<Tweens>().
class Tweens {
 public:
  Tweens();

  TweenRun& Add(std::unique_ptr<TweenRun> run);
  // Gives one away, to a sequence.
  std::unique_ptr<TweenRun> Take(TweenRun& run);
  const Clock& clock() const { return _engine.clock; }
  // Those that are not over; `visit` may end any, and start more.
  void Visit(const std::function<void(TweenRun&)>& visit);

 private:
  void Update();

  Engine& _engine;
  std::vector<std::unique_ptr<TweenRun>> _runs;  // the oldest first; none where one was taken
};

Tweens& TweensOf(const TaskOwner* target);

}  // namespace engine
