/*
 * Tests coroutines that live as long as their owner and are resumed by the engine's frames. The
 * Actor's routines append to a list held by the fixture, and the tests compare that list after a
 * given number of frames. Starting a routine runs it at once up to its first real wait; from there
 * on only Advance moves it. Much of the rest concerns endings: stopped routines, dead owners,
 * failures, and who still hears of a result.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

using namespace engine;

namespace {

// An actor whose coroutines write down what they do.
class Actor : public Component {
 public:
  // Must be set before a routine speaks; the fixture's Make does that.
  std::vector<std::string>* said = nullptr;
  void Say(std::string text) { said->push_back(std::move(text)); }

  Task<int> CoQuick(int value) { co_return value; }
  Task<int> CoSlow(int value) {
    co_await NextFrame();
    co_return value;
  }
  Task<> CoFail() {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }
  Task<> CoAdd() {
    Say(std::to_string(co_await CoQuick(1)));
    Say(std::to_string(co_await CoSlow(2)));
  }
  Task<> CoEndsItself() {
    // The inner task stops the routines of the actor they share, so the outer one must not go on
    // either.
    co_await CoStopsAll();
    Say("never");
  }
  Task<> CoStopsAll() {
    co_await NextFrame();
    // Stopping does not cut off the running code: it goes on to its next wait and is not resumed
    // from there.
    StopRoutines();
    Say("last words");
    co_await NextFrame();
    Say("never");
  }
  Task<> CoForever() {
    for (;;) co_await NextFrame();
  }
  Task<> CoWaitFor(Ref<Actor> other) {
    const int result = co_await other->CoSlow(5);
    Say("went on with " + std::to_string(result));
  }
  Task<> CoTimes() {
    co_await Seconds(0.25);
    Say("game");
  }
  Task<> CoRealTimes() {
    co_await RealSeconds(0.25);
    Say("real");
  }
  Task<> CoUntil(std::shared_ptr<bool> flag) {
    // The condition refers to the parameter, which lives in the coroutine's frame and so lasts as
    // long as the wait.
    co_await Until([&] { return *flag; });
    Say("true");
  }
  Task<> CoUntilStopped() {
    int asked = 0;
    co_await Until([&] {
      // Stops the routine that is waiting on this very condition and then answers true. The stop
      // must win over the answer.
      if (++asked == 2) StopRoutines();
      return asked == 2;
    });
    Say("never");
  }
  Task<> CoSteps() {
    for (const char* step : {"1", "2", "3"}) {
      co_await NextFrame();
      Say(step);
    }
    co_await Seconds(0.15);
    Say("waited");
    co_await NextFrame();
    Say("end");
  }
  Task<> CoMany(int count) {
    int sum = 0;
    for (int i = 0; i < count; ++i) sum += co_await CoQuick(1);
    Say(std::to_string(sum));
  }
  Task<> CoCatch() {
    try {
      co_await CoFail();
    } catch (const std::exception& error) {
      Say(error.what());
    }
  }
};

struct TaskTest : testing::Test {
  Engine engine;
  std::vector<std::string> said;
  // Make uses the engine and the list, and members are set up in the order of their declaration,
  // so this one has to stay below both.
  Actor& actor = Make("actor");

  Actor& Make(const char* name) {
    Actor& made = engine.Create(name).AddComponent<Actor>();
    made.said = &said;
    return made;
  }
  void Frames(int count, double seconds = 0.1) {
    for (int i = 0; i < count; ++i) engine.Advance(seconds);
  }
  using Said = std::vector<std::string>;
};

TEST_F(TaskTest, FinishedAwaitsGoOnInTheSameCallAndWaitsTakeOneFrame) {
  actor.StartRoutine(actor.CoAdd());
  // Before any frame: awaiting a task that is already finished does not give up the turn.
  EXPECT_EQ(said, Said{"1"});
  Frames(1);
  EXPECT_EQ(said, (Said{"1", "2"}));
}

TEST_F(TaskTest, ManyFinishedAwaitsDoNotDeepenTheStack) {
  // If each finished await resumed its waiter in a deeper call, this many would overflow the
  // stack.
  actor.StartRoutine(actor.CoMany(100000));
  EXPECT_EQ(said, Said{"100000"});
}

TEST_F(TaskTest, ARoutineMayStopItself) {
  actor.StartRoutine(actor.CoEndsItself());
  Frames(4);
  EXPECT_EQ(said, Said{"last words"});
}

TEST_F(TaskTest, RoutinesEndWithDeactivationButNotWithDisabling) {
  Job<> job = actor.StartRoutine(actor.CoForever(), "walk");
  // Disabling the component leaves its routines running; only an inactive object, here through its
  // parent, ends them.
  actor.SetEnabled(false);
  Frames(2);
  EXPECT_FALSE(job.Done());
  SceneObject& parent = engine.Create("parent");
  actor.object().SetParent(&parent);
  parent.SetActive(false);
  EXPECT_TRUE(job.Done());
  LogCapture log;
  // On an inactive object a routine is refused with a line in the log, and its job is done from
  // the beginning.
  EXPECT_TRUE(actor.StartRoutine(actor.CoForever()).Done());
  EXPECT_TRUE(log.Contains("inactive"));
}

TEST_F(TaskTest, StoppingANameEndsAllOfIt) {
  Job<> a = actor.StartRoutine(actor.CoForever(), "walk"), b = actor.StartRoutine(actor.CoForever(), "walk"),
        c = actor.StartRoutine(actor.CoForever(), "talk");
  actor.StopRoutine("walk");
  EXPECT_TRUE(a.Done() && b.Done());
  EXPECT_FALSE(c.Done());
}

TEST_F(TaskTest, WhoAwaitsATaskOfADeadObjectGoesOnEmpty) {
  Actor& other = Make("other");
  actor.StartRoutine(actor.CoWaitFor(&other));
  other.object().Destroy();
  Frames(1);
  // The other's task ends with its object, but its waiter is not left hanging: it goes on with a
  // default value, 0 for an int.
  EXPECT_EQ(said, Said{"went on with 0"});
}

TEST_F(TaskTest, JobsOutliveTheirWaitersAndManyMayAwaitThem) {
  Job<int> job = Start(actor.CoSlow(7));
  std::vector<int> results;
  struct Waiter : TaskOwner {
    std::vector<int>& results;
    explicit Waiter(std::vector<int>& results) : results(results) {}
    Task<> Wait(Job<int> job) { results.push_back(co_await job); }
  };
  Waiter first(results);
  auto dead = std::make_unique<Waiter>(results);
  Start(first.Wait(job));
  Start(first.Wait(job));
  Start(dead->Wait(job));
  // Ends the third waiter before the job is done, so only two results arrive. The job itself
  // belongs to the actor and is not harmed.
  dead.reset();
  Frames(1);
  EXPECT_EQ(results, (std::vector{7, 7}));
  EXPECT_EQ(job.Result(), 7);
  // The job is finished but keeps its result, so a late waiter gets it within Start.
  Start(first.Wait(job));
  EXPECT_EQ(results.size(), 3u);
}

TEST_F(TaskTest, ErrorsReachTheAwaiterOrTheLog) {
  actor.StartRoutine(actor.CoCatch());
  LogCapture log;
  // Nobody awaits this one, so its error goes to the log; in CoCatch it is thrown again at the
  // co_await.
  actor.StartRoutine(actor.CoFail());
  Frames(1);
  EXPECT_EQ(said, Said{"broken"});
  EXPECT_TRUE(log.Contains("broken"));
}

TEST_F(TaskTest, AllKeepsTheOrderAndLeavesFailedOnesEmpty) {
  struct Group : TaskOwner {
    Task<int> Fail() {
      co_await NextFrame();
      throw std::runtime_error("broken");
    }
    Task<> Gather(Ref<Actor> actor, std::shared_ptr<std::vector<int>> results) {
      std::vector<Task<int>> tasks;
      tasks.push_back(actor->CoSlow(1));
      tasks.push_back(Fail());
      tasks.push_back(actor->CoQuick(3));
      *results = co_await All(std::move(tasks));
    }
  } group;
  auto results = std::make_shared<std::vector<int>>();
  LogCapture log;
  Start(group.Gather(&actor, results));
  Frames(1);
  // Results stand in the order of the tasks, not of their endings: the quick one finishes first
  // but stays third, and the failed one leaves a 0.
  EXPECT_EQ(*results, (std::vector{1, 0, 3}));
}

TEST_F(TaskTest, PausedGameTimeStopsWaitsInGameTimeOnly) {
  engine.clock.time_scale = 0;
  actor.StartRoutine(actor.CoTimes());
  actor.StartRoutine(actor.CoRealTimes());
  // 0.5 s of real time and none of game time, so only the wait in real time is over.
  Frames(5);
  EXPECT_EQ(said, Said{"real"});
  engine.clock.time_scale = 1;
  // Game time has reached 0.2 s of the 0.25; the third frame passes it.
  Frames(2);
  EXPECT_EQ(said.size(), 1u);
  Frames(1);
  EXPECT_EQ(said, (Said{"real", "game"}));
}

TEST_F(TaskTest, ConditionsAreAskedAtOnceAndThenEveryFrame) {
  auto flag = std::make_shared<bool>(true);
  actor.StartRoutine(actor.CoUntil(flag));
  EXPECT_EQ(said.size(), 1u);
  *flag = false;
  actor.StartRoutine(actor.CoUntil(flag));
  Frames(3);
  EXPECT_EQ(said.size(), 1u);
  *flag = true;
  Frames(1);
  EXPECT_EQ(said.size(), 2u);
}

TEST_F(TaskTest, AConditionMayEndItsOwnRoutine) {
  const Job<> job = actor.StartRoutine(actor.CoUntilStopped());
  // The condition is asked once at the start and a second time in the first frame, where it stops
  // the routine.
  Frames(2);
  EXPECT_TRUE(job.Done());
  EXPECT_TRUE(said.empty());
}

TEST_F(TaskTest, WaitsOfAllKindsFollowEachOther) {
  actor.StartRoutine(actor.CoSteps());
  // Three frames bring a step each. The wait of 0.15 s needs two frames of 0.1 s, so the fourth
  // adds nothing, the fifth "waited" and the sixth "end".
  for (const size_t count : {1u, 2u, 3u, 3u, 4u, 5u}) {
    Frames(1);
    EXPECT_EQ(said.size(), count);
  }
}

TEST_F(TaskTest, APlainObjectMayEndWithinItsOwnTask) {
  struct Mortal : TaskOwner {
    Task<> CoEnd(std::shared_ptr<std::unique_ptr<Mortal>> self) {
      co_await NextFrame();
      // Destroys the owner whose task is running at this moment. After this line the coroutine
      // must not touch its object again.
      self->reset();
    }
  };
  const auto mortal = std::make_shared<std::unique_ptr<Mortal>>(std::make_unique<Mortal>());
  Detach((*mortal)->CoEnd(mortal));
  Frames(2);
  EXPECT_FALSE(*mortal);
  // The coroutine's frame holds the other copy of the pointer, so a count of 1 proves that the
  // frame was freed.
  EXPECT_EQ(mortal.use_count(), 1) << "the task is gone, too";
}

TEST_F(TaskTest, DetachedTasksAndBoundCallbacksEndWithTheSpawn) {
  Detach(actor.CoTimes());
  int calls = 0;
  auto bound = Bind(&actor, [&](int n) { return calls += n; });
  EXPECT_EQ(bound(2), 2);
  actor.object().EndSpawns();
  // Once the spawn has ended, a bound callback no longer runs its body and returns an empty value.
  EXPECT_EQ(bound(2), 0);
  Frames(5);
  EXPECT_TRUE(said.empty());
  EXPECT_EQ(calls, 2);
}

TEST_F(TaskTest, CallsByNameRepeatUntilCancelled) {
  int calls = 0;
  actor.CallLater(
      "tick", 0.2, [&] { ++calls; }, 0.1);
  // The frames end at 0.125, 0.25, 0.375 and 0.5 s. The call is first due at 0.2, so the last
  // three make one call each.
  Frames(4, 0.125);
  EXPECT_EQ(calls, 3);
  EXPECT_TRUE(actor.IsCallPending("tick"));
  actor.CancelCall("tick");
  EXPECT_FALSE(actor.IsCallPending("tick"));
  Frames(4);
  EXPECT_EQ(calls, 3);
}

TEST_F(TaskTest, TheSlowSegmentPassesEveryTenthOfASecond) {
  int frames = 0, slow = 0;
  engine.scheduler.Repeat(Segment::Frame, &actor, [&] { ++frames; });
  engine.scheduler.Repeat(Segment::Slow, &actor, [&] { ++slow; }, {.tag = "slow", .unless_running = true});
  // The tag is already running, so this repeat is dropped; otherwise the slow count would be about
  // twice as high.
  engine.scheduler.Repeat(Segment::Slow, &actor, [&] { ++slow; }, {.tag = "slow", .unless_running = true});
  Frames(16, 0.03125);
  // One call at once on starting the repeat and one for each of the 16 frames.
  EXPECT_EQ(frames, 17);
  // Half a second holds about five tenths, and the call at the start makes six.
  EXPECT_NEAR(slow, 6, 1);
  engine.scheduler.Stop("slow");
  const int before = slow;
  Frames(8);
  EXPECT_EQ(slow, before);
}

}  // namespace
