/*
 * Starts tasks as routines that wait in one of three lists, which `Pass` resumes: the frame list
 * at every pass, the slow ones when game time or real time has reached their next moment. Routines
 * from `Run` are also remembered weakly, so they can be found or stopped by tag without being kept
 * alive. Plain callbacks are wrapped in coroutines that log exceptions, so a failing call does not
 * end the repetition.
 */
#include "engine/core/Scheduler.h"

#include "engine/core/Engine.h"

namespace engine {
namespace {

constexpr double kSlowInterval = 0.1;

Task<> Again(Unowned, std::function<void()> call) {
  for (;;) {
    try {
      call();
    } catch (...) {
      LogException("scheduled call");
    }
    co_await NextFrame();
  }
}

}  // namespace

Task<> CallAfter(Unowned, double delay, std::function<void()> call, double interval, bool real) {
  co_await Seconds(delay, real);
  for (;;) {
    try {
      call();
    } catch (...) {
      LogException("delayed call");
    }
    if (interval <= 0) break;
    co_await Seconds(interval, real);
  }
}

Job<> Scheduler::Run(Segment segment, TaskOwner* owner, Task<> task, ScheduleOptions options) {
  if (options.unless_running && IsRunning(owner, options.tag)) {
    // A job that is already closed lets whoever awaits it go on at once.
    Job<> none;
    none.Close();
    return none;
  }
  Routine::Rules rules{.starter = owner, .ends_with_deactivation = options.ends_with_deactivation};
  rules.real_time = options.real_time;
  rules.segment = segment == Segment::Frame ? &_frame : options.real_time ? &_slow_real : &_slow;
  rules.name = std::move(options.tag);
  Job<> job = StartWith(std::move(rules), std::move(task));
  // Empty if the task was done within its first stretch. During that stretch `IsRunning` does not
  // find it yet.
  if (auto routine = job.CurrentRoutine()) {
    std::erase_if(_tagged, [](const auto& old) { return old.expired(); });
    _tagged.push_back(routine);
  }
  return job;
}

Job<> Scheduler::Repeat(Segment segment, TaskOwner* owner, std::function<void()> call, ScheduleOptions options) {
  return Run(segment, owner, Again(Unowned{}, std::move(call)), std::move(options));
}

// This is not entered in `_tagged`, so it is stopped through the returned job, not by tag.
Job<> Scheduler::CallLater(TaskOwner* owner, double delay, std::function<void()> call, double interval, bool real) {
  return StartWith({.starter = owner}, CallAfter(Unowned{}, delay, std::move(call), interval, real));
}

bool Scheduler::IsRunning(const TaskOwner* owner, std::string_view tag) const {
  for (const auto& entry : _tagged)
    if (auto routine = entry.lock(); routine && routine->IsRunning() && routine->rules().name == tag &&
                                     (!owner || routine->rules().starter == owner))
      return true;
  return false;
}

void Scheduler::Stop(std::string_view tag) {
  // Works on a copy, since stopping destroys frames, and their destructors may start tasks that
  // change the list.
  for (const auto& entry : std::vector(_tagged))
    if (auto routine = entry.lock(); routine && routine->rules().name == tag) routine->Stop();
}

void Scheduler::Pass(const Engine& engine) {
  _frame.RunReady(engine);
  auto slow_pass = [&](RoutineList& list, double& next, double now) {
    if (now < next) return;
    // Due at 1.0 and passed at 1.03, the next is 1.1, which keeps the beat. Passed at 1.25, it is
    // 1.35: missed passes are not made up.
    next = next + kSlowInterval > now ? next + kSlowInterval : now + kSlowInterval;
    list.RunReady(engine);
  };
  slow_pass(_slow, _next_slow, engine.clock.time);
  slow_pass(_slow_real, _next_slow_real, engine.clock.real_time);
}

}  // namespace engine
