#pragma once
#include "engine/core/Task.h"

namespace engine {

// When the scheduler's work goes on.
enum class Segment {
  Frame,  // every frame
  Slow,   // every 0.1 s
};

struct ScheduleOptions {
  std::string tag;
  bool unless_running = false;  // do nothing while one of the same owner and tag runs
  bool ends_with_deactivation = false;
  bool real_time = false;  // waits count real time; a slow one also passes while the game is paused
};

// Runs tasks apart from the objects' own routines. They end with their owner, or are stopped by owner or tag.
class Scheduler {
 public:
  // Without an owner it runs until it is done.
  Job<> Run(Segment segment, TaskOwner* owner, Task<> task, ScheduleOptions options = {});
  // Calls again at every pass of the segment.
  Job<> Repeat(Segment segment, TaskOwner* owner, std::function<void()> call, ScheduleOptions options = {});
  // Calls once after a delay, or again after each interval. It ends only with the owner, or when stopped.
  Job<> CallLater(TaskOwner* owner, double delay, std::function<void()> call, double interval = 0, bool real = false);

  bool IsRunning(const TaskOwner* owner, std::string_view tag) const;
  void Stop(std::string_view tag);

 private:
  friend class Engine;
  void Pass(const Engine& engine);

  RoutineList _frame, _slow, _slow_real;
  double _next_slow = 0, _next_slow_real = 0;
  std::vector<std::weak_ptr<Routine>> _tagged;
};

}  // namespace engine
