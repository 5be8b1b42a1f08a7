#pragma once
#include "engine/core/Task.h"

namespace engine {

// Makes a callback that finishes a job with what it is given, for whoever wants to await that:
//   Job<bool> answer;  Ask(Finisher(answer));  if (co_await answer) …
// A Job<> takes no notice of what the callback is given.
template <class T>
auto Finisher(Job<T> job) {
  return [job](auto&&... result) mutable { job.Finish(std::forward<decltype(result)>(result)...); };
}

}  // namespace engine
