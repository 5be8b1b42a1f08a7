#pragma once
#include "engine/tween/Tween.h"

namespace engine {

// Tweens one after another and side by side, as one tween with loops, callbacks and a delay of its own:
//
//   Sequence banner(*this);
//   banner.Append(LocalMoveXTo(object(), 0, 0.3f));
//   banner.Wait(2);
//   banner.Append(LocalMoveXTo(object(), 720, 0.3f).OnEnd(Bind(this, &Banner::Hide)));
//
// What is put in goes by the clock of the sequence, and only once each time round.
class Sequence : public Tween {
 public:
  Sequence() = default;
  explicit Sequence(TaskOwner& owner);  // it ends with its owner

  void Append(const Tween& tween);  // after all that is there
  void Join(const Tween& tween);    // together with the one put in last
  void Insert(double at_seconds, const Tween& tween);
  void Wait(double seconds);
  void Call(std::function<void()> call);  // after all that is there

 private:
  class Steps;
  // None once it is over.
  Steps* Open() const;
  void Put(double at_seconds, std::unique_ptr<TweenRun> run) const;
};

}  // namespace engine
