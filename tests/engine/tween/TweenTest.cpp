/*
 * Checks the easing curves, single tweens, sequences and tween components against a clock moved by
 * hand. A tween belongs to a target and runs inside Advance, which sets the value and calls the
 * callbacks; the tests collect these calls as letters in one string, so their order is checked as
 * well. Much of it concerns endings: finished, killed, completed, or cut short because the target
 * is gone or its setter throws.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/tween/Moves.h"
#include "engine/tween/Sequence.h"
#include "engine/tween/TweenPlayer.h"

using namespace engine;

namespace {

struct Glow : Component {
  float alpha = 0;
  int64_t gold = 0;
};

// The engine has to be declared first, as icon and glow are made from it when the members are
// initialised in order.
class TweenTest : public testing::Test {
 protected:
  Engine engine;
  SceneObject& icon = engine.Create("icon");
  Glow& glow = icon.AddComponent<Glow>();
  std::string told;
  std::function<void()> Tell(std::string word) {
    return [this, word] { told += word; };
  }
  float X() const { return icon.LocalPosition().x; }
};

}  // namespace

TEST(Ease, GoesFromOneEndToTheOther) {
  for (int32_t id = 0; id < 40; ++id) {
    const Ease ease = static_cast<Ease>(id);
    EXPECT_NEAR(EaseAt(ease, 0), 0, 1e-3) << id;
    EXPECT_NEAR(EaseAt(ease, 1), 1, 1e-6) << id;
  }
  // The cast ties the number 8 to a cubic curve: 0.5 * 0.5 * 0.5 = 0.125. Data that stores eases
  // as numbers would change its look if the order of the enum changed.
  EXPECT_FLOAT_EQ(EaseAt(static_cast<Ease>(8), 0.5f), 0.125f);
  EXPECT_FLOAT_EQ(EaseAt(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_FLOAT_EQ(EaseAt(Ease::InOutCubic, 0.25f), 0.0625f);
  EXPECT_GT(EaseAt(Ease::OutBack, 0.7f), 1);
  // The first fall of the bounce reaches the end value at 1 / 2.75 of the time, before it springs
  // back.
  EXPECT_FLOAT_EQ(EaseAt(Ease::OutBounce, 1 / 2.75f), 1);
  Ease ease = Ease::Linear;
  EXPECT_TRUE(FromText("InOutFlash", ease));
  EXPECT_EQ(ease, Ease::InOutFlash);
  EXPECT_FALSE(FromText("OutQuick", ease));
}

TEST_F(TweenTest, RunsItsTimeAndEndsExactly) {
  LocalMoveXTo(icon, 0.3f, 1).With(Ease::Linear).OnStart(Tell("a")).OnStep(Tell(".")).OnEnd(Tell("z"));
  LocalMoveYTo(icon, 4, 1).From(2).Delay(1);
  // From takes effect at once, although the tween itself still waits for its delay.
  EXPECT_EQ(icon.LocalPosition().y, 2);
  // A tween started from code goes on while its object is inactive.
  icon.SetActive(false);
  engine.Advance(0.5);
  EXPECT_FLOAT_EQ(X(), 0.15f);
  EXPECT_TRUE(IsTweening(icon));
  engine.Advance(0.6);
  // The time passes the end by 0.1, so the value must be set to the exact goal, compared here
  // without tolerance.
  EXPECT_EQ(X(), 0.3f);
  EXPECT_EQ(told, "a..z");
  engine.Advance(5);
  EXPECT_EQ(icon.LocalPosition(), Vec3(0.3f, 4));
  EXPECT_FALSE(IsTweening(icon));
}

TEST_F(TweenTest, RealOnesGoOnWhileTheGameIsPaused) {
  engine.clock.time_scale = 0;
  TweenTo(glow, &Glow::alpha, 1, 1).RealTime();
  LocalMoveXTo(icon, 1, 1);
  engine.Advance(2);
  EXPECT_EQ(glow.alpha, 1);
  EXPECT_EQ(X(), 0);
}

TEST_F(TweenTest, LoopsForthAndBack) {
  const Tween hover = LocalMoveXTo(icon, 4, 1).With(Ease::Linear).Loops(4, true).OnEnd(Tell("z"));
  engine.Advance(1.25);
  // The second pass runs backwards: a quarter of the way back from 4 is 3.
  EXPECT_FLOAT_EQ(X(), 3);
  engine.Advance(1);
  EXPECT_FLOAT_EQ(X(), 1);
  engine.Advance(2);
  // Four passes are an even number, so the tween ends where it began.
  EXPECT_EQ(X(), 0);
  EXPECT_FALSE(hover.IsRunning());

  const Tween endless = LocalMoveXTo(icon, 4, 1).With(Ease::Linear).Loops(Tween::kForever);
  engine.Advance(1000.5);
  EXPECT_FLOAT_EQ(X(), 2);
  // A tween without an end can still be completed and goes to the end of its pass.
  endless.Complete();
  EXPECT_EQ(X(), 4);
  EXPECT_EQ(told, "z");
}

TEST_F(TweenTest, CountsWholeNumbersToTheLastOne) {
  // A double has no room for 2^60 + 1, so the last value must be the goal itself and not the
  // result of a calculation with fractions.
  const int64_t rich = (int64_t{1} << 60) + 1;
  std::vector<int64_t> shown;
  TweenValue<int64_t>(&glow, 0, rich, 1, [&](int64_t gold) { shown.push_back(gold); }).With(Ease::OutBack);
  for (int i = 0; i < 4; ++i) engine.Advance(0.25);
  EXPECT_EQ(shown.back(), rich);
  // OutBack is at about 1.09 half way through its time; whole numbers may overshoot too.
  EXPECT_GT(shown[1], rich);
}

TEST_F(TweenTest, EndInSilenceWithTheirTarget) {
  SceneObject& other = engine.Create("other");
  LocalMoveXTo(other, 1, 1).OnEnd(Tell("destroyed"));
  LocalMoveXTo(icon, 1, 1).OnEnd(Tell("despawned"));
  engine.Advance(0.5);
  other.Destroy();
  // Giving an object back to its pool ends its tweens as destroying it does: without OnEnd and
  // without a jump to the goal.
  icon.EndSpawn();
  const float left = X();
  engine.Advance(1);
  EXPECT_EQ(told, "");
  EXPECT_EQ(X(), left);
}

TEST_F(TweenTest, KillLeavesAndCompleteArrives) {
  LocalMoveXTo(icon, 1, 1).OnEnd(Tell("x"));
  TweenTo(glow, &Glow::alpha, 1, 1).Delay(3).OnStart(Tell("a")).OnEnd(Tell("z"));
  engine.Advance(0.5);
  KillTweens(icon);
  EXPECT_LT(X(), 1);
  EXPECT_TRUE(IsTweening(glow));
  // The tween is still in its delay, yet completing it tells both its start and its end.
  CompleteTweens(glow);
  EXPECT_EQ(glow.alpha, 1);
  EXPECT_EQ(told, "az");
  TweenTo(glow, &Glow::alpha, 0, 1);
  // KillTweens above left the tween of glow alone, but this one also reaches the components on the
  // object.
  KillTweensOn(icon);
  engine.Advance(2);
  EXPECT_EQ(glow.alpha, 1);
}

TEST_F(TweenTest, AreSafeInsideTheirOwnCallbacks) {
  Tween tween;
  // The callback replaces itself while it runs, ends its own tween and adds a hundred more, so the
  // player can rely neither on the function nor on its list staying in place during a call.
  tween = LocalMoveXTo(icon, 1, 1).OnStep([&] {
    tween.OnStep(Tell("changed"));
    KillAllTweens(engine);
    for (int i = 0; i < 100; ++i) LocalMoveYTo(icon, 1, 1);
  });
  LocalMoveXTo(icon, 5, 1).OnEnd([] { throw std::runtime_error("never heard"); });
  engine.Advance(0.5);
  EXPECT_FALSE(tween.IsRunning());
  LocalMoveXTo(icon, 5, 0.1f).OnEnd([&] { icon.Destroy(true); });
  LogCapture log;
  TweenValue<float>(nullptr, 0, 1, 1, [](float) { throw std::runtime_error("broken setter"); });
  for (int i = 0; i < 5; ++i) engine.Advance(0.5);
  // Five steps but one line in the log: a tween whose setter throws is dropped and not tried
  // again.
  EXPECT_EQ(log.Lines().size(), 1u);
  EXPECT_TRUE(log.Contains("broken setter"));
}

TEST_F(TweenTest, WakeTheirAwaiterHoweverTheyEnd) {
  struct Waiter : Component {
    std::string told;
    Task<> CoWait(Tween tween, char word) {
      co_await tween;
      told += word;
    }
  };
  // The waiter is on an object of its own, so its routines survive when icon is destroyed.
  Waiter& waiter = engine.Create("waiter").AddComponent<Waiter>();
  const Tween killed = LocalMoveXTo(icon, 1, 5);
  waiter.StartRoutine(waiter.CoWait(LocalMoveXTo(icon, 1, 1), 'e'));
  waiter.StartRoutine(waiter.CoWait(killed, 'k'));
  waiter.StartRoutine(waiter.CoWait(LocalMoveXTo(icon, 1, 5), 'd'));
  const Tween paused = LocalMoveXTo(icon, 1, 5);
  paused.SetPaused(true);
  waiter.StartRoutine(waiter.CoWait(paused, 'p'));
  // An empty tween has nothing to wait for, so the routine runs through within StartRoutine.
  waiter.StartRoutine(waiter.CoWait(Tween(), 'n'));
  EXPECT_EQ(waiter.told, "n");
  engine.Advance(1);
  EXPECT_EQ(waiter.told, "ne");
  killed.Kill();
  engine.Advance(0.1);
  EXPECT_EQ(waiter.told, "nek");
  // This ends the last two: one was still running, the other paused and so unable to end by time.
  icon.Destroy();
  engine.Advance(0.1);
  engine.Advance(0.1);
  EXPECT_EQ(waiter.told, "nekdp");
}

TEST_F(TweenTest, BlowsEndWhereTheyBegan) {
  icon.SetLocalPosition({3, 4});
  ShakePosition(icon, {0.5f, 0}, 0.3f, 30);
  PunchScale(icon, {0.2f, 0.2f, 0}, 0.3f, 1);
  engine.Advance(0.06);
  EXPECT_NE(X(), 3);
  EXPECT_EQ(icon.LocalPosition().y, 4);
  engine.Advance(0.09);
  // At half of the 0.3 seconds a single punch is at its peak of 1 + 0.2.
  EXPECT_NEAR(icon.LocalScale().x, 1.2f, 1e-3);
  engine.Advance(1);
  EXPECT_EQ(icon.LocalPosition(), Vec3(3, 4));
  EXPECT_EQ(icon.LocalScale(), Vec3(1, 1, 1));

  JumpTo(icon, {5, 4}, 2, 2, 1);
  engine.Advance(0.25);
  // Two jumps in one second: after a quarter the first is at its top, 2 above the line, and x has
  // gone a quarter of the way from 3 to 5.
  EXPECT_EQ(icon.LocalPosition(), Vec3(3.5f, 6));
  engine.Advance(1);
  EXPECT_EQ(icon.LocalPosition(), Vec3(5, 4));
}

TEST_F(TweenTest, SequencesPlayInOrderBackwardsAndAgain) {
  // One round takes three seconds: a move to 10 with the glow beside it, a call, a pause of one
  // second, and a move from 10 to 30. The second round runs back.
  Sequence banner(icon);
  banner.Append(LocalMoveXTo(icon, 10, 1).With(Ease::Linear));
  banner.Join(TweenTo(glow, &Glow::alpha, 1, 0.5f));
  banner.Call(Tell("in "));
  banner.Wait(1);
  banner.Append(LocalMoveXTo(icon, 30, 1).With(Ease::Linear).OnEnd(Tell("out ")));
  banner.Loops(2, true);
  // Keep lets the sequence be restarted after it has ended.
  banner.OnEnd(Tell("end")).Keep();

  engine.Advance(0.5);
  EXPECT_FLOAT_EQ(X(), 5);
  EXPECT_EQ(glow.alpha, 1);
  engine.Advance(1);
  EXPECT_EQ(X(), 10);
  engine.Advance(1);
  EXPECT_FLOAT_EQ(X(), 20);
  engine.Advance(1);
  // At 3.5 seconds it is half a second into the way back, the mirror of 2.5. Calls are told on the
  // way forth only.
  EXPECT_FLOAT_EQ(X(), 20);  // on its way back
  EXPECT_EQ(told, "in out ");
  engine.Advance(2);
  EXPECT_FLOAT_EQ(X(), 5);
  engine.Advance(2);
  EXPECT_EQ(X(), 0);
  EXPECT_EQ(told, "in out end");

  icon.SetLocalPosition({99, 0});
  banner.Restart();
  // Restart puts the target back to the start the sequence remembers, not to where it has been
  // moved since.
  EXPECT_EQ(X(), 0);
  // One large step must still tell each call in its order.
  engine.Advance(10);
  EXPECT_EQ(told, "in out endin out end");
}

TEST_F(TweenTest, LoopingSequencesCallEveryTimeRound) {
  Sequence pulse(icon);
  pulse.Append(LocalMoveXTo(icon, 1, 0.4f));
  pulse.Call(Tell("beat "));
  pulse.Loops(3);
  for (int i = 0; i < 20; ++i) engine.Advance(0.1);
  // The call lies at the very end of the round of 0.4 seconds and must be told once each time, not
  // lost or doubled where the rounds meet.
  EXPECT_EQ(told, "beat beat beat ");
}

TEST_F(TweenTest, AuthoredOnesArePlayedResetAndSwitchedOff) {
  PositionTween& finger = icon.AddComponent<PositionTween>();
  finger.to = {8, 0};
  finger.ease = Ease::Linear;
  finger.loops = Tween::kForever;
  engine.Advance(0.5);
  // The first Advance only starts the component; this one brings the tween of one second half way
  // to 8.
  engine.Advance(0.5);
  EXPECT_FLOAT_EQ(X(), 4);
  finger.SetEnabled(false);
  engine.Advance(10);
  EXPECT_FLOAT_EQ(X(), 4);
  finger.SetEnabled(true);
  finger.from = {4, 0};
  engine.Advance(0.25);
  // It goes on from half way with the new start: 4 + 4 * 0.75 = 7.
  EXPECT_FLOAT_EQ(X(), 7);

  finger.Reset();
  engine.Advance(0.25);
  // Reset goes to the start and stays there until Restart.
  EXPECT_EQ(X(), 4);
  finger.Restart();
  icon.SetActive(false);
  engine.Advance(1);
  icon.SetActive(true);
  engine.Advance(0.5);
  EXPECT_FLOAT_EQ(X(), 6);

  icon.EndSpawns();  // back to its pool, and out again
  icon.SetActive(false);
  icon.SetActive(true);
  engine.Advance(0.25);
  // After its return to the pool it plays from the beginning: a quarter of the way from 4 to 8.
  EXPECT_FLOAT_EQ(X(), 5);
}
