#pragma once
#include "engine/core/Task.h"

namespace engine {

// What runs in an object (frames of its member coroutines) and what was started on it.
struct OwnedTasks {
  TaskFrame* frames = nullptr;
  std::vector<std::shared_ptr<Routine>> routines;
};

}  // namespace engine
