#pragma once
#include "engine/core/Routine.h"

// Coroutines of the game. A member function of a TaskOwner that returns `Task<T>` may wait:
//
//   Task<> UIPanel_Reward::CoShow(int32_t count) {
//     co_await Seconds(0.5f);
//     auto icon = co_await LoadIcon();       // goes on in the same call if nothing had to be waited for
//   }
//
// Who starts it decides how long it lives:
//   co_await f()             as part of the waiting task
//   Start(f())               until done, whoever waits for it; any number may await the returned Job
//   StartRoutine(f())        (components) until stopped, or the object or any parent is deactivated
//   Detach(f())              until done, or the owner or its spawn ends
//   scheduler.Run(...)       see Scheduler.h
// In all of them the first stretch runs inside the call, and a task ends with the object whose member it is.
// Whoever awaits a task that was stopped goes on with an empty result.
// Parameters are values or Refs. Lambdas that capture are never coroutines: they do not compile.
//
// g++ 12 destroys some things twice that are made within the `co_await` that uses them, without a warning: a struct in
// braces, and a lambda that captures by value. So make them a line before, give the struct a constructor or nothing to
// destroy, and let the lambda capture by reference, as what the coroutine holds outlives the wait. `co_return a && co_await f()`
// calls f in any case, and wants two steps, too. tests/tools/house_test finds the lambdas and the last.
namespace engine {

// First parameter of a free coroutine that belongs to no object.
struct Unowned {};

template <class T = void>
class [[nodiscard]] Task {
 public:
  struct promise_type : TaskFrame, TaskResult<T> {
    promise_type() : TaskFrame(nullptr) {}
    template <class Self, class... Args>
    explicit promise_type(Self& self, Args&...) : TaskFrame(OwnerOf(self)) {
      static_assert((kOutlivesWait<Args> && ...),
                    "Parameters of coroutines are values or Refs, never const references, views or pointers");
    }
    template <class Self>
    static TaskOwner* OwnerOf(Self& self) {
      if constexpr (std::is_same_v<Self, Unowned>)
        return nullptr;
      else if constexpr (kIsRef<std::remove_const_t<Self>>)
        return self.get();  // a free coroutine on behalf of somebody
      else {
        static_assert(std::derived_from<Self, TaskOwner>,
                      "A coroutine is a member of a TaskOwner, or its first parameter is a Ref or Unowned");
        return const_cast<std::remove_const_t<Self>*>(&self);
      }
    }
    Task get_return_object() {
      auto self = std::coroutine_handle<promise_type>::from_promise(*this);
      this->handle = self;
      return Task(self);
    }
    struct Return : std::suspend_always {
      void await_suspend(std::coroutine_handle<promise_type> h) noexcept { h.promise().routine->WaitForNothing(); }
    };
    std::suspend_always initial_suspend() noexcept { return {}; }
    Return final_suspend() noexcept { return {}; }
    void unhandled_exception() { this->error = std::current_exception(); }
  };

  Task(Task&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Task() {
    if (_handle) _handle.destroy();
  }

  struct Awaiter {
    promise_type& child;
    bool await_ready() const { return false; }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> parent) {
      return parent.promise().routine->RunChild(child, parent.promise());
    }
    T await_resume() {
      if (child.error) std::rethrow_exception(child.error);
      return child.Take();
    }
  };
  Awaiter operator co_await() && { return Awaiter{_handle.promise()}; }

  // For those who start routines: gives the frame away.
  std::coroutine_handle<promise_type> Release() { return std::exchange(_handle, nullptr); }
  TaskOwner* Owner() const { return _handle.promise().owner(); }

 private:
  explicit Task(std::coroutine_handle<promise_type> handle) : _handle(handle) {}
  std::coroutine_handle<promise_type> _handle;
};

// Work on its way whose result any number may await, now or later. `Start` makes one; a callback can finish
// one that was opened by hand:  Job<int> job;  Ask([job](int n) mutable { job.Finish(n); });  co_await job;
template <class T = void>
class Job {
  struct State {
    bool done = false;
    std::optional<std::conditional_t<std::is_void_v<T>, bool, T>> value;
    std::exception_ptr error;
    std::weak_ptr<Routine> routine;
    std::vector<std::pair<std::weak_ptr<Routine>, uint64_t>> waiters;
  };

 public:
  Job() : _state(std::make_shared<State>()) {}

  bool Done() const { return _state->done; }
  // Stops the work; whoever awaits it goes on with an empty result.
  void Stop() {
    if (auto routine = _state->routine.lock()) routine->Stop();
    Close();
  }
  // The result once done; empty when it was stopped or failed.
  const auto& Result() const { return _state->value; }

  template <class... Value>
  void Finish(Value&&... value) {
    if (Done()) return;
    if constexpr (!std::is_void_v<T>) _state->value.emplace(std::forward<Value>(value)...);
    Close();
  }
  // True if somebody was there to take the error.
  bool Fail(std::exception_ptr error) {
    const bool awaited = !_state->waiters.empty();
    _state->error = error;
    Close();
    return awaited;
  }
  void Close() {
    if (std::exchange(_state->done, true)) return;
    for (auto& [routine, ticket] : std::exchange(_state->waiters, {}))
      if (auto waiting = routine.lock()) waiting->Wake(ticket);
  }

  struct Awaiter {
    std::shared_ptr<State> state;
    bool await_ready() const { return state->done; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> parent) {
      Routine& routine = *parent.promise().routine;
      state->waiters.emplace_back(routine.weak_from_this(), routine.WaitForWake());
    }
    T await_resume() {
      if (state->error) std::rethrow_exception(state->error);
      if constexpr (std::is_void_v<T>)
        return;
      else if constexpr (std::copy_constructible<T>)
        return state->value ? *state->value : T();
      else
        return state->value ? std::move(*state->value) : T();
    }
  };
  Awaiter operator co_await() const { return Awaiter{_state}; }

  void SetRoutine(const std::shared_ptr<Routine>& routine) { _state->routine = routine; }
  std::shared_ptr<Routine> CurrentRoutine() const { return _state->routine.lock(); }

 private:
  std::shared_ptr<State> _state;
};

// The outermost frame of a started task: hands result or error on, also when the task is stopped under way.
template <class T>
Task<> RunJob(Unowned, Task<T> task, Job<T> job) {
  struct Closer {
    Job<T> job;
    ~Closer() { job.Close(); }
  } closer{job};
  try {
    if constexpr (std::is_void_v<T>) {
      co_await std::move(task);
      job.Finish();
    } else {
      job.Finish(co_await std::move(task));
    }
  } catch (...) {
    if (!job.Fail(std::current_exception())) LogException("task");
  }
}

template <class T>
Job<T> StartWith(Routine::Rules rules, Task<T> task) {
  Job<T> job;
  auto root = RunJob(Unowned{}, std::move(task), job).Release();
  job.SetRoutine(Routine::Start(root, root.promise(), std::move(rules)));
  return job;
}

template <class T>
Job<T> Start(Task<T> task) {
  return StartWith({}, std::move(task));
}

// Runs on its own until it is done, or its owner or the owner's spawn ends.
template <class T>
void Detach(Task<T> task) {
  Routine::Rules rules;
  rules.starter = task.Owner();
  rules.ends_with_spawn = true;
  StartWith(std::move(rules), std::move(task));
}

// ---- Waits ----

// `co_await NextFrame()`: exactly one frame.
struct NextFrame {
  bool await_ready() const { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> h) {
    h.promise().routine->WaitFrame();
  }
  void await_resume() {}
};

// After this frame has been drawn.
struct EndOfFrame {
  bool await_ready() const { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> h) {
    h.promise().routine->WaitEndOfFrame();
  }
  void await_resume() {}
};

// Game time: stands still while the game is paused.
struct Seconds {
  double seconds;
  bool real = false;
  explicit Seconds(double seconds, bool real = false) : seconds(seconds), real(real) {}
  bool await_ready() const { return false; }
  template <class P>
  void await_suspend(std::coroutine_handle<P> h) {
    h.promise().routine->WaitSeconds(seconds, real);
  }
  void await_resume() {}
};
inline Seconds RealSeconds(double seconds) { return Seconds(seconds, true); }

// Until the condition holds; it is asked at once, then every frame.
template <class F>
struct Until {
  F condition;
  explicit Until(F condition) : condition(std::move(condition)) {}
  bool await_ready() { return condition(); }
  template <class P>
  void await_suspend(std::coroutine_handle<P> h) {
    h.promise().routine->WaitUntil([](void* self) { return static_cast<Until*>(self)->await_ready(); }, this);
  }
  void await_resume() {}
};

template <class T>
Task<std::vector<T>> AwaitJobs(Unowned, std::vector<Job<T>> jobs) {
  std::vector<T> results;
  for (const Job<T>& job : jobs) {
    T result{};
    try {
      result = co_await job;
    } catch (...) {
      LogException("task");
    }
    results.push_back(std::move(result));
  }
  co_return results;
}

// Starts all at once and waits for the last. Results stand in the order of the tasks; a failed one is empty.
template <class T>
Task<std::vector<T>> All(std::vector<Task<T>> tasks) {
  std::vector<Job<T>> jobs;
  for (Task<T>& task : tasks) jobs.push_back(Start(std::move(task)));
  return AwaitJobs(Unowned{}, std::move(jobs));
}
Task<> All(std::vector<Task<>> tasks);

}  // namespace engine
