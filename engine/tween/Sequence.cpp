/*
 * Plays tweens by the clock of another tween. A sequence is itself a tween, whose action turns the
 * part it is given into a time and brings the run of each step there. Runs put in are taken out of
 * the engine's list, so that from then on they move only through the sequence.
 */
#include "engine/tween/Sequence.h"

#include "engine/tween/TweenRun.h"

namespace engine {

class Sequence::Steps final : public TweenAction {
 public:
  void Add(double at, std::unique_ptr<TweenRun> run) {
    // An endless one would make the length of the sequence infinite too.
    if (run->loops < 0) run->loops = 1;
    last = at;
    length = std::max(length, at + run->Length());
    const auto later = std::find_if(_steps.begin(), _steps.end(), [at](const Step& step) { return step.at > at; });
    _steps.insert(later, {at, std::move(run)});
  }

  void Apply(float part) override {
    const double time = std::clamp(part, 0.0f, 1.0f) * length;
    const size_t count = _steps.size();
    const bool backwards = time < _time;
    _time = time;
    // Whoever began last is taken back first, so that all end where they were.
    for (size_t i = 0; i < count; ++i) {
      // A callback may have ended or restarted the whole.
      if (own->over || !own->HasTarget() || _time != time) return;
      Step& step = _steps[backwards ? count - 1 - i : i];
      // At the end each run gets its own length, as `time - step.at` may be rounded to just below
      // it and miss the end.
      if (step.run->HasTarget()) step.run->GoTo(part >= 1 ? step.run->Length() : time - step.at);
    }
  }

  const TweenRun* own = nullptr;
  double length = 0;  // seconds
  double last = 0;    // when the one put in last begins

 private:
  struct Step {
    double at;
    std::unique_ptr<TweenRun> run;
  };
  std::vector<Step> _steps;  // in the order in which they begin
  double _time = 0;
};

Sequence::Sequence(TaskOwner& owner) : Tween(&owner, std::make_unique<Steps>(), 0) {
  // OutQuad, the default, would bend the clock of all the steps.
  With(Ease::Linear);
  Open()->own = Run();
}

Sequence::Steps* Sequence::Open() const { return static_cast<Steps*>(Action()); }

void Sequence::Put(double at_seconds, std::unique_ptr<TweenRun> run) const {
  Steps* steps = Open();
  if (!steps || !run) return;
  steps->Add(at_seconds, std::move(run));
  // Both lengths grow together, so the time already played stays: 1 second is half of 2, then a
  // quarter of 4.
  Run()->seconds = static_cast<float>(steps->length);
}

void Sequence::Insert(double at_seconds, const Tween& tween) {
  if (TweenRun* run = tween.Run()) Put(at_seconds, run->home.Take(*run));
}

void Sequence::Append(const Tween& tween) {
  if (Steps* steps = Open()) Insert(steps->length, tween);
}

void Sequence::Join(const Tween& tween) {
  if (Steps* steps = Open()) Insert(steps->last, tween);
}

void Sequence::Wait(double seconds) {
  if (Steps* steps = Open())
    Put(steps->length, std::make_unique<TweenRun>(Run()->home, nullptr, nullptr, static_cast<float>(seconds)));
}

// Takes no time, so it is at its end as soon as it begins, which calls `on_end`. That happens
// again only after the clock was taken back before it.
void Sequence::Call(std::function<void()> call) {
  Steps* steps = Open();
  if (!steps) return;
  auto run = std::make_unique<TweenRun>(Run()->home, nullptr, nullptr, 0.0f);
  run->on_end = std::move(call);
  Put(steps->length, std::move(run));
}

}  // namespace engine
