#pragma once
#include "engine/core/Ref.h"

// What runs tasks. The game needs only Task.h.
namespace engine {

class Engine;
class RoutineList;
struct Clock;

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

}  // namespace engine
