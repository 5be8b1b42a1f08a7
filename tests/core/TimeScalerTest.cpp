/*
 * Drives a TimeScaler in a bare engine and reads the outcome from the clock's time scale, where 0
 * is a standstill and 1 is normal speed. Pauses belong to owners, while slow motions and hit stops
 * act on the same scale, so the tests look at what remains when they overlap. Time moves in steps
 * of 0.0625 s, a power of two, which keeps the sums exact.
 */
#include "core/time/TimeScaler.h"
#include "engine/core/Engine.h"

namespace {

using Owner = TimeScaler::EPauseOwnerType;

struct TimeScalerTest : testing::Test {
  engine::Engine engine;
  TimeScaler& scaler = engine.Create("time").AddComponent<TimeScaler>();
  float Scale() const { return engine.clock.time_scale; }
  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.0625) engine.Advance(0.0625);
  }
};

TEST_F(TimeScalerTest, TimeRunsAgainWhenTheLastOwnerResumes) {
  EXPECT_EQ(TimeScaler::Instance(), &scaler);
  scaler.Pause(Owner::Door);
  scaler.Pause(Owner::MessageBox);
  scaler.Resume(Owner::Door);
  EXPECT_EQ(Scale(), 0);
  scaler.Resume(Owner::MessageBox);
  EXPECT_EQ(Scale(), 1);
}

TEST_F(TimeScalerTest, TheSurroundingsMayForbidAPause) {
  TimeScaler::Around().is_net_playing = [] { return true; };
  scaler.Pause(Owner::Inventory);
  EXPECT_EQ(Scale(), 1);
  // With true the pause gets past is_net_playing; in_village, set further down, stops even that.
  scaler.Pause(Owner::BossKill, true);
  EXPECT_EQ(Scale(), 0);
  scaler.Resume(Owner::BossKill);
  TimeScaler::Around().in_village = [] { return true; };
  scaler.Pause(Owner::BossKill, true);
  EXPECT_FALSE(scaler.IsPoase());
}

TEST_F(TimeScalerTest, SlowMotionReturnsGraduallyAndWaitsForPauses) {
  engine.Advance(0.0625);
  scaler.Set_ForDuration_Slowly(0.5f, 0, 1);
  Pass(0.5);
  EXPECT_GT(Scale(), 0.6f);
  EXPECT_LT(Scale(), 0.9f);
  scaler.Pause(Owner::Option);
  // The return to normal has to stand still here: half of its second is left, and would run out
  // during these 3 s.
  Pass(3);
  EXPECT_EQ(Scale(), 0);
  scaler.Resume(Owner::Option);
  Pass(0.125);
  EXPECT_LT(Scale(), 1);
  Pass(0.5);
  EXPECT_EQ(Scale(), 1);
}

TEST_F(TimeScalerTest, ASlowMotionThatCutsAHitStopShortGivesUpItsPause) {
  scaler.Stiffen(0.5f);
  EXPECT_EQ(Scale(), 0);
  scaler.Set_ForDuration(0.5f, 0.25f);
  EXPECT_FALSE(scaler.IsPoase());
  EXPECT_EQ(Scale(), 0.5f);
  Pass(0.5);
  EXPECT_EQ(Scale(), 1);
  scaler.Stiffen(0.125f);
  Pass(0.125);
  EXPECT_EQ(Scale(), 1);
}

}  // namespace
