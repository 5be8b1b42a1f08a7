#pragma once
#include <condition_variable>

namespace engine {

// Where other threads leave work for the game thread: replies, socket events, the answers of services.
// It is run there once a frame, in order of arrival, so that game code needs no locks.
class Inbox {
 public:
  // From any thread.
  void Post(std::function<void()> work);
  // Game thread: runs what has been posted up to now. What is posted meanwhile comes with the next delivery.
  // Work that throws is logged and does not hold up the rest. A call from inside a delivery does nothing.
  void Deliver();
  // Waits until something is there to deliver, or until the time is up (false): for tests and tools without
  // frames.
  bool Wait(std::chrono::milliseconds longest);

 private:
  std::mutex _lock;
  std::condition_variable _arrived;
  std::vector<std::function<void()>> _posted;
  bool _delivering = false;
};

}  // namespace engine
