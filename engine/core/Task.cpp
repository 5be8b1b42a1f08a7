#include "engine/core/Task.h"

#include "engine/core/Engine.h"
#include "engine/core/OwnedTasks.h"

namespace engine {

TaskFrame::TaskFrame(TaskOwner* owner) : _owner(owner) {
  if (!owner) return;
  if (!owner->_tasks) owner->_tasks = std::make_unique<OwnedTasks>();
  _next = std::exchange(owner->_tasks->frames, this);
  if (_next) _next->_previous = this;
}

TaskFrame::~TaskFrame() { Unlink(); }

void TaskFrame::Unlink() {
  if (!_owner) return;
  (_previous ? _previous->_next : _owner->_tasks->frames) = _next;
  if (_next) _next->_previous = _previous;
  _owner = nullptr;
  _previous = _next = nullptr;
}

std::shared_ptr<Routine> Routine::Start(std::coroutine_handle<> root, TaskFrame& frame, Rules rules) {
  auto routine = std::make_shared<Routine>();
  routine->_engine = &Engine::Current();
  routine->_root = root;
  routine->_leaf = &frame;
  routine->_rules = std::move(rules);
  frame.routine = routine.get();
  if (!routine->_rules.starter) routine->_rules.starter = routine->_engine;
  auto& tasks = routine->_rules.starter->_tasks;
  if (!tasks) tasks = std::make_unique<OwnedTasks>();
  routine->_place = tasks->routines.size();
  tasks->routines.push_back(routine);
  routine->Resume();
  return routine;
}

Routine::~Routine() {
  if (_root) _root.destroy();
}

void Routine::Resume() {
  _wait = Wait::None;
  _running = true;
  for (;;) {
    _leaf->handle.resume();
    if (std::exchange(_interrupted, false)) {
      if (_stopped || !CutAbandoned()) break;
      if (_wait == Wait::None && !_leaf->handle.done()) continue;
    }
    if (!_leaf->handle.done() || !_leaf->awaiting) break;
    _leaf = _leaf->awaiting;
  }
  _running = false;
  if (_stopped || _leaf->handle.done()) Free();
}

bool Routine::CutAbandoned() {
  TaskFrame* highest = nullptr;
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
  if (_running) {
    _interrupted = true;
    return;
  }
  TaskFrame* link = _leaf;
  while (link && link != &frame) link = link->awaiting;
  if (!link) return;  // below one that was left out before
  if (!CutAbandoned())
    Stop();
  else
    Wake(WaitForWake());
}

bool Routine::RunChild(TaskFrame& child, TaskFrame& parent) {
  if (child.abandoned) return false;
  child.routine = this;
  child.awaiting = &parent;
  _leaf = &child;
  // A plain call: handing over from frame to frame would deepen the stack with every finished await.
  child.handle.resume();
  if (_interrupted || !child.handle.done()) return true;
  _leaf = &parent;
  return false;
}

void Routine::Stop() {
  if (!_root) return;
  _stopped = true;
  if (_running)
    _interrupted = true;
  else
    Free();
}

void Routine::Free() {
  const auto self = shared_from_this();
  auto& started = _rules.starter->_tasks->routines;
  started.back()->_place = _place;
  std::swap(started[_place], started.back());
  started.pop_back();
  _leaf = nullptr;
  _wait = Wait::None;
  std::exchange(_root, nullptr).destroy();
}

void Routine::List() {
  _listed = _rules.segment ? _rules.segment : &_engine->routines;
  _listed->_waiting.push_back(shared_from_this());
}

void Routine::WaitFrame() {
  ++_ticket;
  _wait = Wait::Frame;
  _frame = _engine->clock.frame;
  if (!_listed) List();
}

void Routine::WaitSeconds(double seconds, bool real) {
  WaitFrame();
  real |= _rules.real_time;
  _wait = real ? Wait::RealTime : Wait::GameTime;
  _due = (real ? _engine->clock.real_time : _engine->clock.time) + seconds;
}

void Routine::WaitUntil(bool (*test)(void*), void* data) {
  WaitFrame();
  _wait = Wait::Condition;
  _test = test;
  _test_data = data;
}

uint64_t Routine::WaitForWake() {
  _wait = Wait::Wake;
  return ++_ticket;
}

void Routine::WaitEndOfFrame() { _engine->end_of_frame.emplace_back(shared_from_this(), WaitForWake()); }

void Routine::Wake(uint64_t ticket) { _engine->woken.emplace_back(shared_from_this(), ticket); }

bool Routine::IsReady(const Clock& clock) const {
  switch (_wait) {
    case Wait::Frame: return true;
    case Wait::GameTime: return clock.time >= _due;
    case Wait::RealTime: return clock.real_time >= _due;
    case Wait::Condition: break;
    default: return false;
  }
  try {
    return _test(_test_data);
  } catch (...) {
    LogException("condition of a waiting task");
    return false;
  }
}

void RoutineList::RunReady(const Engine& engine) {
  const Clock& clock = engine.clock;
  const size_t count = _waiting.size();  // those who join during the pass wait for the next
  size_t kept = 0;
  for (size_t i = 0; i < count; ++i) {
    Routine* routine = _waiting[i].get();
    if (routine->_frame < clock.frame && routine->IsReady(clock)) routine->Resume();
    if (routine->_wait == Routine::Wait::None || routine->_wait == Routine::Wait::Wake) {
      routine->_listed = nullptr;
      continue;
    }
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
      LogException("task");
    }
  }
}

Task<> All(std::vector<Task<>> tasks) {
  std::vector<Job<>> jobs;
  for (Task<>& task : tasks) jobs.push_back(Start(std::move(task)));
  return AwaitAll(Unowned{}, std::move(jobs));
}

}  // namespace engine
