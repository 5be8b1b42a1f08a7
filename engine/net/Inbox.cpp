/*
 * Swaps the whole list out under the lock and runs it with the lock released, so that work can
 * itself post without a deadlock.
 */
#include "engine/net/Inbox.h"

#include "engine/core/Ref.h"

namespace engine {

void Inbox::Post(std::function<void()> work) {
  {
    std::lock_guard guard(_lock);
    _posted.push_back(std::move(work));
  }
  _arrived.notify_one();
}

void Inbox::Deliver() {
  if (_delivering) return;
  std::vector<std::function<void()>> arrived;
  {
    std::lock_guard guard(_lock);
    arrived.swap(_posted);
  }
  _delivering = true;
  for (std::function<void()>& work : arrived) {
    try {
      work();
    } catch (...) {
      LogException("inbox");
    }
    work = nullptr;  // what it held is freed before the next one runs
  }
  _delivering = false;
}

bool Inbox::Wait(std::chrono::milliseconds longest) {
  std::unique_lock guard(_lock);
  // The predicate lets a post made before the wait count, and a spurious wakeup not.
  return _arrived.wait_for(guard, longest, [&] { return !_posted.empty(); });
}

}  // namespace engine
