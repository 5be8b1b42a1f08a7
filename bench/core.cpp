/*
 * Prices three things that the engine does for many receivers: frame hooks, routines that wait a
 * frame, and broadcasts. Each figure reaches its receivers in the engine's way and in a plain way,
 * and each receiver does no more than raise a counter, so the ratio shows what the engine adds to
 * a call. All receivers are set up before the timing starts.
 */
#include "bench/Figure.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "engine/core/Engine.h"

using namespace engine;

namespace {

constexpr int kMany = 10000;

class Counter : public Component {
 public:
  int64_t count = 0;
  void OnFrame() override { ++count; }
};

class Crowd : public Component {
 public:
  // Both kinds of routine raise these same counters, so the two sides of the ratio touch the same
  // memory.
  std::vector<int64_t> counts = std::vector<int64_t>(kMany);
  Task<> CoCount(size_t i) {
    for (;;) {
      ++counts[i];
      co_await NextFrame();
    }
  }
};

// The least that a coroutine can be: it counts and suspends.
struct Bare {
  struct promise_type {
    Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
    // A new coroutine stands still before its body, so making one counts nothing and the first
    // resume does.
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() {}
  };
  std::coroutine_handle<promise_type> handle;
};

Bare Count(Crowd& crowd, size_t i) {
  for (;;) {
    ++crowd.counts[i];
    co_await std::suspend_always();
  }
}

struct Ear : ObserverSystem::Listener {
  int64_t count = 0;
  void OnEvent(const ObserverSystem::Msg::Base&) override { ++count; }
};

}  // namespace

FIGURE("a frame of 10,000 components with a frame hook, against 10,000 virtual calls", 2) {
  Engine engine;
  std::vector<Component*> plain;
  for (int i = 0; i < kMany; ++i) plain.push_back(&engine.Create("counter").AddComponent<Counter>());
  engine.Advance(0.01);
  return bench::Ratio([&] { engine.Advance(0.01); },
                      [&] {
                        for (Component* component : plain) component->OnFrame();
                      });
}

FIGURE("resuming 10,000 routines that wait a frame, against 10,000 bare coroutine handles", 3) {
  Engine engine;
  Crowd& crowd = engine.Create("crowd").AddComponent<Crowd>();
  for (size_t i = 0; i < kMany; ++i) crowd.StartRoutine(crowd.CoCount(i));
  std::vector<Bare> plain;
  for (size_t i = 0; i < kMany; ++i) plain.push_back(Count(crowd, i));
  const double ratio = bench::Ratio([&] { engine.Advance(0.01); },
                                    [&] {
                                      for (Bare& bare : plain) bare.handle.resume();
                                    });
  // Bare has no destructor and its routine never returns, so the coroutine frames stay allocated
  // until they are destroyed here.
  for (Bare& bare : plain) bare.handle.destroy();
  return ratio;
}

FIGURE("broadcasting to 100 listeners, against 100 virtual calls", 3) {
  using namespace ObserverSystem;
  Engine engine;
  // Made at full size at once: growing the vector would move the ears away from the registered
  // addresses.
  std::vector<Ear> ears(100);
  std::vector<Listener*> plain;
  for (Ear& ear : ears) {
    Handler::RegListner(&ear, EType::OnLogin);
    plain.push_back(&ear);
  }
  const Msg::OnLogin msg;
  return bench::Ratio([&] { Handler::Broadcast(msg); },
                      [&] {
                        for (Listener* listener : plain) listener->OnEvent(msg);
                      });
}
