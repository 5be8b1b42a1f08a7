#include <thread>

#include "engine/core/Log.h"
#include "engine/net/Inbox.h"

namespace engine {
namespace {

TEST(Inbox, DeliversInOrderAndLeavesNewWorkForTheNextDelivery) {
  Inbox inbox;
  std::string ran;
  inbox.Post([&] {
    ran += 'a';
    inbox.Post([&] { ran += 'c'; });
    inbox.Deliver();
  });
  inbox.Post([&] { ran += 'b'; });
  inbox.Deliver();
  EXPECT_EQ(ran, "ab");
  inbox.Deliver();
  EXPECT_EQ(ran, "abc");
}

TEST(Inbox, FailedWorkIsLoggedAndTheRestRuns) {
  LogCapture log;
  Inbox inbox;
  bool ran = false;
  inbox.Post([] { throw std::runtime_error("broken reply"); });
  inbox.Post([&] { ran = true; });
  inbox.Deliver();
  EXPECT_TRUE(ran);
  EXPECT_TRUE(log.Contains("broken reply"));
}

TEST(Inbox, TakesWorkFromManyThreadsEachInItsOrder) {
  Inbox inbox;
  std::array<int, 4> next{};
  int done = 0;
  std::vector<std::jthread> threads;
  for (int& count : next)
    threads.emplace_back([&inbox, &count, &done] {
      for (int i = 0; i < 500; ++i)
        inbox.Post([&count, &done, i] {
          EXPECT_EQ(count++, i);
          ++done;
        });
    });
  while (done < 2000 && inbox.Wait(std::chrono::seconds(30))) inbox.Deliver();
  EXPECT_EQ(done, 2000);
}

}  // namespace
}  // namespace engine
