#pragma once
#include "engine/core/Task.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Mix.h"

// Movements over time:
//
//   ScaleTo(icon, 1, 0.3f).From(0).With(Ease::OutBack);
//   TweenTo(group, &CanvasGroup::alpha, 0, 0.5f).Delay(3).RealTime().OnEnd(Bind(this, &UINotice::Hide));
//   TweenValue<int64_t>(this, old_gold, gold, 1, [this](int64_t shown) { ShowGold(shown); });
//   co_await MoveTo(hero.object(), door, 1);
//
// Moves.h has those for places, sizes, punches and shakes. A tween runs by itself, also while its target is
// hidden, and ends exactly on its end value. It ends in silence when its target is destroyed or returned to
// its pool. Several may drive one target: of those that move the same value, the newest one shows.
namespace engine {

class Engine;
class SceneObject;
class TweenRun;

// What a tween does, apart from when.
class TweenAction {
 public:
  virtual ~TweenAction() = default;
  // Its time has come, for the first time: remember where things are.
  virtual void Begin() {}
  // 0 at the start, 1 at the end; eases may go beyond both.
  virtual void Apply(float part) = 0;
};

// A handle on a tween. It may be kept for ever and copied; once the tween is over its calls do nothing.
class Tween {
 public:
  static constexpr int32_t kForever = -1;

  Tween() = default;
  // Starts it. It ends with its target, which may be none.
  Tween(TaskOwner* target, std::unique_ptr<TweenAction> action, float seconds);

  // ---- Options, each as good as at once ----
  Tween With(Ease ease) const;  // OutQuad unless set
  Tween Delay(float seconds) const;
  Tween RealTime(bool real = true) const;  // goes on while the game is paused
  // `yoyo`: every second time backwards.
  Tween Loops(int32_t times, bool yoyo = false) const;
  Tween OnStart(std::function<void()> call) const;  // after its delay
  Tween OnStep(std::function<void()> call) const;   // whenever it has moved its target
  Tween OnEnd(std::function<void()> call) const;    // reached or completed; not when killed
  // Stays when it has ended, to be restarted.
  Tween Keep() const;

  bool IsRunning() const;
  void Kill() const;      // stays where it is
  void Complete() const;  // goes to its end, and ends; an endless one to the end of its present loop
  void Restart() const;   // from where it first began, with its delay
  void SetPaused(bool paused) const;

  // `co_await tween`: until it is over, also when it was killed.
  Job<>::Awaiter operator co_await() const;

 protected:
  // None once it is over.
  TweenRun* Run() const;
  TweenAction* Action() const;

 private:
  friend class Sequence;
  template <class F>
  Tween Change(F change) const;
  Ref<TweenRun> _run;
};

// ---- Values ----

template <class V>
class ValueAction : public TweenAction {
 public:
  explicit ValueAction(V to) : _to(std::move(to)) {}
  void StartFrom(V value) {
    _from = value;
    Write(value);
  }
  void Begin() override {
    if (!_from) _from = Read();
  }
  void Apply(float part) override { Write(part == 0 ? *_from : part == 1 ? _to : Mix(*_from, _to, part)); }

 protected:
  virtual V Read() = 0;
  virtual void Write(const V& value) = 0;

 private:
  std::optional<V> _from;
  V _to;
};

template <class V>
class ValueTween : public Tween {
 public:
  using Tween::Tween;
  // Puts the value there at once, also when there is a delay. Comes first, before other options.
  Tween From(V value) const {
    if (TweenAction* action = Action()) static_cast<ValueAction<V>*>(action)->StartFrom(std::move(value));
    return *this;
  }
};

// Moves any value of an object, by the functions that read and write it: `&Slider::Value, &Slider::SetValue`.
template <std::derived_from<TaskOwner> T, class Get, class Set,
          class V = std::remove_cvref_t<std::invoke_result_t<Get&, T&>>>
ValueTween<V> TweenTo(T& target, Get get, Set set, std::type_identity_t<V> to, float seconds) {
  struct Move final : ValueAction<V> {
    Move(T& target, Get get, Set set, V to) : ValueAction<V>(std::move(to)), target(target), get(get), set(set) {}
    V Read() override { return std::invoke(get, target); }
    void Write(const V& value) override { std::invoke(set, target, value); }
    T& target;
    [[no_unique_address]] Get get;
    [[no_unique_address]] Set set;
  };
  return {&target, std::make_unique<Move>(target, get, set, std::move(to)), seconds};
}

// The same for a public field.
template <std::derived_from<TaskOwner> T, class Base, class V>
ValueTween<V> TweenTo(T& target, V Base::*field, std::type_identity_t<V> to, float seconds) {
  return TweenTo(
      target, [field](T& t) { return t.*field; }, [field](T& t, const V& value) { t.*field = value; }, std::move(to),
      seconds);
}

// Hands every value on the way to `set`. It ends with `owner`, which may be none.
template <class V>
ValueTween<V> TweenValue(TaskOwner* owner, V from, V to, float seconds,
                         std::type_identity_t<std::function<void(V)>> set) {
  struct Count final : ValueAction<V> {
    Count(V from, V to, std::function<void(V)> set) : ValueAction<V>(to), from(from), set(std::move(set)) {}
    V Read() override { return from; }
    void Write(const V& value) override { set(value); }
    V from;
    std::function<void(V)> set;
  };
  return {owner, std::make_unique<Count>(from, to, std::move(set)), seconds};
}

// ---- Looking after those that run ----

// Of one target: an object's are those of its place, a component's those of its values.
bool IsTweening(const TaskOwner& target);
void KillTweens(const TaskOwner& target);
void CompleteTweens(const TaskOwner& target);
// Of the object and all its components.
void KillTweensOn(const SceneObject& object);
// Of the whole engine.
void KillAllTweens(Engine& engine);

}  // namespace engine
