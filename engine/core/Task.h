#pragma once
#include "engine/core/Ref.h"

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
//
// Parameters are values or Refs. Lambdas that capture are never coroutines: they do not compile.
namespace engine {

class Engine;
class RoutineList;
struct Clock;

// First parameter of a free coroutine that belongs to no object.
struct Unowned {};

template <class T>
constexpr bool kIsRef = false;
template <class T>
constexpr bool kIsRef<Ref<T>> = true;

// One coroutine frame: its place in the chain of frames that await each other, and in its owner's list.
class TaskFrame {
 public:
  std::coroutine_handle<> handle;
  Routine* routine = nullptr;
  TaskFrame* awaiting = nullptr;  // the frame that waits for this one
  std::exception_ptr error;
  bool abandoned = false;  // its owner is gone: it must not run again
  TaskOwner* owner() const { return _owner; }

  static void* operator new(size_t size);
  static void operator delete(void* frame, size_t size);

 protected:
  explicit TaskFrame(TaskOwner* owner);
  ~TaskFrame();

 private:
  friend class TaskOwner;
  void Unlink();
  TaskOwner* _owner;
  TaskFrame* _previous = nullptr;
  TaskFrame* _next = nullptr;
};

// A chain of frames on its way: the outermost task and those it awaits. It resumes the innermost one.
class Routine : public std::enable_shared_from_this<Routine> {
 public:
  // What ends a routine besides its own end; every routine also ends with its `starter`, if it has one.
  struct Rules {
    TaskOwner* starter = nullptr;  // the engine unless set
    bool ends_with_deactivation = false;
    bool ends_with_spawn = false;
    bool real_time = false;          // Seconds() counts real time instead of game time
    RoutineList* segment = nullptr;  // who resumes it; the frame's routines unless set
    std::string name{};
  };

  // Runs the first stretch before it returns.
  static std::shared_ptr<Routine> Start(std::coroutine_handle<> root, TaskFrame& frame, Rules rules);
  ~Routine();

  // A running one is only marked, and freed when it next suspends or returns.
  void Stop();
  bool IsRunning() const { return _root != nullptr && !_stopped; }
  const Rules& rules() const { return _rules; }

  // Used by awaitables. Each wait has a ticket, so that a late wake-up never disturbs the next wait.
  void WaitFrame() {
    if (_wait != Wait::Frame) Join(Wait::Frame);  // who waits frame after frame has its place already
  }
  void WaitSeconds(double seconds, bool real);
  void WaitUntil(bool (*test)(void*), void* data);
  void WaitEndOfFrame();
  uint64_t WaitForWake();
  void Wake(uint64_t ticket);
  // Its innermost frame has returned.
  void WaitForNothing() { _wait = Wait::None; }

  // Used by the await of one task in another: runs `child` at once; true if it has to be waited for.
  bool RunChild(TaskFrame& child, TaskFrame& parent);

 private:
  friend class RoutineList;
  friend class TaskOwner;
  friend class Engine;
  enum class Wait : uint8_t { None, Frame, GameTime, RealTime, Condition, Wake };
  class Turn;

  // Takes its place among those whom the list resumes.
  void Join(Wait wait);
  bool IsReady(const Clock& clock) const;
  void Resume();
  void GoOn();
  // Leaves out the frames whose owner is gone; false if none of the chain remains.
  bool CutAbandoned();
  void Abandon(TaskFrame& frame);
  void Free();

  // What every resumption touches stands together, first.
  TaskFrame* _leaf = nullptr;
  Wait _wait = Wait::None;    // while it runs: the last one, if that was for a frame
  bool _interrupted = false;  // something was stopped while it ran: look before going on
  bool _stopped = false;
  uint64_t _frame = 0;  // in which it joined the list
  uint64_t _ticket = 0;
  RoutineList* _listed = nullptr;  // always the same one
  Engine* _engine = nullptr;

  std::coroutine_handle<> _root;
  double _due = 0;
  bool (*_test)(void*) = nullptr;
  void* _test_data = nullptr;
  size_t _place = 0;  // in the starter's list
  Rules _rules;
};

// Routines that are resumed together, at one place of the frame, in the order in which they began to wait.
class RoutineList {
 public:
  void RunReady(const Engine& engine);

 private:
  friend class Routine;
  std::vector<std::shared_ptr<Routine>> _waiting;
};

template <class T>
struct TaskResult {
  std::optional<T> value;
  template <class U>
  void return_value(U&& result) {
    value.emplace(std::forward<U>(result));
  }
  T Take() { return value ? std::move(*value) : T(); }
};
template <>
struct TaskResult<void> {
  void return_void() {}
  void Take() {}
};

// What may be a parameter of a coroutine: it must still be there when the coroutine goes on.
template <class A>
constexpr bool kOutlivesWait = !std::is_const_v<A> && !std::is_pointer_v<A> && !std::is_same_v<A, std::string_view>;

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
    std::shared_ptr<typename Job::State> state;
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
  struct State {
    bool done = false;
    std::optional<std::conditional_t<std::is_void_v<T>, bool, T>> value;
    std::exception_ptr error;
    std::weak_ptr<Routine> routine;
    std::vector<std::pair<std::weak_ptr<Routine>, uint64_t>> waiters;
  };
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
