/*
 * Drives coroutines that await each other. A routine holds the outermost frame and resumes the
 * innermost, `_leaf`; when that is done, the frame awaiting it goes on. A wait either puts the
 * routine into a list that `RunReady` checks, or gives out a ticket with which it is woken through
 * the engine. Code may stop the very routine it runs in: that is only marked then, and `GoOn`
 * carries it out once the coroutine has suspended. All of this expects a single thread.
 */
#include "engine/core/Task.h"

#include <memory_resource>

#include "engine/core/Engine.h"
#include "engine/core/OwnedTasks.h"

namespace engine {

// Routines and frames lie close together, as many of them are resumed one after the other.
static std::pmr::memory_resource* Memory() {
#ifdef __SANITIZE_ADDRESS__
  return std::pmr::new_delete_resource();  // which the sanitizer watches
#else
  // Never deleted, so frames that are freed while the program ends still find it. It takes no
  // locks.
  static auto* const pool = new std::pmr::unsynchronized_pool_resource;
  return pool;
#endif
}

void* TaskFrame::operator new(size_t size) { return Memory()->allocate(size); }
void TaskFrame::operator delete(void* frame, size_t size) { Memory()->deallocate(frame, size); }

TaskFrame::TaskFrame(TaskOwner* owner) : _owner(owner) {
  if (!owner) return;
  if (!owner->_tasks) owner->_tasks = std::make_unique<OwnedTasks>();
  // Frames form a list linked both ways through themselves, so one can leave it without a search.
  _next = std::exchange(owner->_tasks->frames, this);
  if (_next) _next->_previous = this;
}

TaskFrame::~TaskFrame() { Unlink(); }

void TaskFrame::Unlink() {
  // Also covers a second call, such as the destructor's after an earlier `Unlink`.
  if (!_owner) return;
  (_previous ? _previous->_next : _owner->_tasks->frames) = _next;
  if (_next) _next->_previous = _previous;
  _owner = nullptr;
  _previous = _next = nullptr;
}

std::shared_ptr<Routine> Routine::Start(std::coroutine_handle<> root, TaskFrame& frame, Rules rules) {
  auto routine = std::allocate_shared<Routine>(std::pmr::polymorphic_allocator<Routine>(Memory()));
  routine->_engine = &Engine::Current();
  routine->_root = root;
  routine->_leaf = &frame;
  routine->_rules = std::move(rules);
  frame.routine = routine.get();
  if (!routine->_rules.starter) routine->_rules.starter = routine->_engine;
  auto& tasks = routine->_rules.starter->_tasks;
  if (!tasks) tasks = std::make_unique<OwnedTasks>();
  // Remembers the index, so that `Free` can remove the routine without a search.
  routine->_place = tasks->routines.size();
  tasks->routines.push_back(routine);
  // The first stretch may already finish and free the routine; the local pointer keeps it valid
  // for the return.
  routine->Resume();
  return routine;
}

Routine::~Routine() {
  if (_root) _root.destroy();
}

// Lets one routine run after the other. Those that run right now form a chain: each has started the next one.
class Routine::Turn {
 public:
  Turn() : _outer(std::exchange(_innermost, this)) {}
  ~Turn() { _innermost = _outer; }
  Turn(const Turn&) = delete;

  void Give(Routine& routine) {
    _whose = &routine;
    routine._leaf->handle.resume();
    // After a plain wait for the next frame no coroutine has finished, so `GoOn` is needed only if
    // something interrupted it.
    if (routine._wait != Wait::Frame || routine._interrupted) routine.GoOn();
    _whose = nullptr;
  }
  // Whether its wait is over. The condition that it waits for may also end it.
  bool Asks(Routine& routine, const Clock& clock) {
    // The condition is foreign code that may stop this routine. Being on the chain, the routine is
    // then marked, and not destroyed while its condition still runs.
    _whose = &routine;
    const bool is_ready = routine.IsReady(clock), is_interrupted = routine._interrupted;
    if (is_interrupted) routine.GoOn();
    _whose = nullptr;
    return is_ready && !is_interrupted;
  }
  static bool Has(const Routine& routine) {
    // Looks at the outer turns too: if A starts B and B stops A, A is still on the stack.
    const Turn* turn = _innermost;
    while (turn && turn->_whose != &routine) turn = turn->_outer;
    return turn != nullptr;
  }

 private:
  static inline Turn* _innermost = nullptr;
  Turn* _outer;
  const Routine* _whose = nullptr;
};

void Routine::Resume() {
  _wait = Wait::None;
  Turn().Give(*this);
}

// After its innermost frame has waited or returned.
void Routine::GoOn() {
  // If f awaits g and g has finished, `_leaf` becomes f and the loop resumes it. It ends when a
  // frame waits again or the outermost is done.
  for (;; _leaf->handle.resume()) {
    if (std::exchange(_interrupted, false)) {
      if (_stopped || !CutAbandoned()) break;
      // After a cut the awaiting frame goes on right away. If nothing was cut, a wait already
      // begun stays as it is.
      if (_wait == Wait::None && !_leaf->handle.done()) continue;
    }
    if (!_leaf->handle.done() || !_leaf->awaiting) break;
    _leaf = _leaf->awaiting;
  }
  if (_stopped || _leaf->handle.done()) Free();
}

bool Routine::CutAbandoned() {
  TaskFrame* highest = nullptr;
  // Takes the outermost abandoned frame: if a awaits b and b awaits c, with b and c abandoned, a
  // goes on. If the outermost frame of all is abandoned, nobody is left to go on and the routine
  // stops.
  for (TaskFrame* frame = _leaf; frame; frame = frame->awaiting)
    if (frame->abandoned) highest = frame;
  if (!highest) return true;
  _wait = Wait::None;
  _stopped = !highest->awaiting;
  if (!_stopped) _leaf = highest->awaiting;
  return !_stopped;
}

void Routine::Abandon(TaskFrame& frame) {
  frame.abandoned = true;
  if (Turn::Has(*this)) {
    _interrupted = true;
    return;
  }
  TaskFrame* link = _leaf;
  while (link && link != &frame) link = link->awaiting;
  if (!link) return;  // below one that was left out before
  // The awaiting frame goes on through the engine's queue with a fresh ticket, not within this
  // call.
  if (!CutAbandoned())
    Stop();
  else
    Wake(WaitForWake());
}

bool Routine::RunChild(TaskFrame& child, TaskFrame& parent) {
  // False lets the parent go on without suspending, here with an empty result.
  if (child.abandoned) return false;
  child.routine = this;
  child.awaiting = &parent;
  _leaf = &child;
  // A plain call: handing over from frame to frame would deepen the stack with every finished await.
  child.handle.resume();
  // When interrupted, the parent stays suspended, so that `GoOn` can decide what is cut or freed.
  if (_interrupted || !child.handle.done()) return true;
  _leaf = &parent;
  return false;
}

void Routine::Stop() {
  if (!_root) return;
  _stopped = true;
  if (Turn::Has(*this))
    _interrupted = true;
  else
    Free();
}

void Routine::Free() {
  // Leaving the list may drop the last other reference to this routine.
  const auto self = shared_from_this();
  auto& started = _rules.starter->_tasks->routines;
  // The last one takes over the free place: without the first of R0 R1 R2, the list is R2 R1. If
  // this is the last itself, the swap changes nothing.
  started.back()->_place = _place;
  std::swap(started[_place], started.back());
  started.pop_back();
  _leaf = nullptr;
  _wait = Wait::None;
  // `_root` is empty before the frames go, so a `Stop` from one of their destructors returns at
  // once.
  std::exchange(_root, nullptr).destroy();
}

void Routine::Join(Wait wait) {
  _wait = wait;
  // Lets `RunReady` pass over it until the frame number changes.
  _frame = _engine->clock.frame;
  // One that waits again during its own turn keeps its entry and is not listed twice.
  if (_listed) return;
  _listed = _rules.segment ? _rules.segment : &_engine->routines;
  _listed->_waiting.push_back(shared_from_this());
}

void Routine::WaitSeconds(double seconds, bool real) {
  real |= _rules.real_time;
  Join(real ? Wait::RealTime : Wait::GameTime);
  _due = (real ? _engine->clock.real_time : _engine->clock.time) + seconds;
}

void Routine::WaitUntil(bool (*test)(void*), void* data) {
  Join(Wait::Condition);
  _test = test;
  _test_data = data;
}

uint64_t Routine::WaitForWake() {
  _wait = Wait::Wake;
  // Each wait gets a new number, which tells a late wake for an earlier wait from the current one.
  return ++_ticket;
}

void Routine::WaitEndOfFrame() { _engine->end_of_frame.emplace_back(shared_from_this(), WaitForWake()); }

void Routine::Wake(uint64_t ticket) { _engine->woken.emplace_back(shared_from_this(), ticket); }

bool Routine::IsReady(const Clock& clock) const {
  switch (_wait) {
    case Wait::GameTime: return clock.time >= _due;
    case Wait::RealTime: return clock.real_time >= _due;
    case Wait::Condition: break;
    default: return false;
  }
  try {
    return _test(_test_data);
  } catch (...) {
    LogException("condition of a waiting task");
    // A condition that throws counts as not yet met and is asked again.
    return false;
  }
}

void RoutineList::RunReady(const Engine& engine) {
  using Wait = Routine::Wait;
  const Clock& clock = engine.clock;
  const size_t count = _waiting.size();  // those who join during the pass wait for the next
  Routine::Turn turn;
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    // The vector may grow during the pass, but the routine itself stays where it is.
    Routine& routine = *_waiting[i];
    if (routine._frame == clock.frame) {
      // It joined in this very frame.
    } else if (routine._wait == Wait::Frame) {
      turn.Give(routine);
    } else if (turn.Asks(routine, clock)) {
      // Cleared first, so that what stands there afterwards comes from this turn.
      routine._wait = Wait::None;
      turn.Give(routine);
    }
    // Finished, stopped or waiting for a ticket: it leaves the list, and a later wait may list it
    // again.
    if (routine._wait == Wait::None || routine._wait == Wait::Wake) {
      routine._listed = nullptr;
      continue;
    }
    // Closes gaps: if the second of four leaves, the third and fourth move up one. Those who
    // joined meanwhile follow after the erase.
    if (kept != i) _waiting[kept] = std::move(_waiting[i]);
    ++kept;
  }
  _waiting.erase(_waiting.begin() + static_cast<ptrdiff_t>(kept), _waiting.begin() + static_cast<ptrdiff_t>(count));
}

static Task<> AwaitAll(Unowned, std::vector<Job<>> jobs) {
  for (const Job<>& job : jobs) {
    try {
      co_await job;
    } catch (...) {
      // Logged here, so that the remaining jobs are still awaited.
      LogException("task");
    }
  }
}

Task<> All(std::vector<Task<>> tasks) {
  std::vector<Job<>> jobs;
  // The first stretches run now, even before anyone awaits the returned task.
  for (Task<>& task : tasks) jobs.push_back(Start(std::move(task)));
  return AwaitAll(Unowned{}, std::move(jobs));
}

}  // namespace engine
