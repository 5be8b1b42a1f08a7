/*
 * Checks how countdowns are put into words, how timestamps follow the local clock, and which clock
 * delayed calls obey. The fixture supplies the unit words through the shared Wording object. The
 * countdown layouts run as one table of functions and results, while the other tests set the
 * engine's wall clock or time scale first and then look at what follows.
 */
#include "core/text/Wording.h"
#include "core/time/TimeUtils.h"
#include "engine/core/Engine.h"

namespace {

struct TimeUtilsTest : testing::Test {
  TimeUtilsTest() {
    Wording::Instance().GetString = [](int32_t key) {
      return std::map<int32_t, std::string>{{534, "left"}, {535, "d"}, {536, "h"},
                                            {537, "m"},    {538, "s"}, {539, "over"}}[key];
    };
  }
  // Wording outlives the fixture, so a lookup left in it would reach tests that run later.
  ~TimeUtilsTest() override { Wording::Instance() = {}; }
  engine::Engine engine;
};

TEST_F(TimeUtilsTest, EachCountdownHasItsLayout) {
  struct Case {
    // A plain function pointer carries no default arguments, so functions that have them are
    // wrapped in captureless lambdas, which convert to this type.
    std::string (*text)(int32_t);
    std::vector<std::pair<int32_t, std::string>> results;
  };
  using namespace TimeUtils;
  // The layouts differ in what they drop. 3700 s is 1 h 1 min 40 s: GetRemainTimeString_4 leaves
  // out the hour and gives 01:40, ConvertToTimeStringWithHours leaves out the seconds and gives
  // 01:01. The limits differ too: at 60 TimeUtils::GetRemainTimeString already says "1 m left",
  // while the one in Utils says "60s left" and changes to minutes at 61.
  const Case cases[] = {
      {[](int32_t t) { return GetRemainTimeString(t); },
       {{0, "over"}, {59, "59 s left"}, {60, "1 m left"}, {3600, "1 h left"}, {90061, "1 d left"}}},
      {[](int32_t t) { return GetRemainTimeString(t, ""); }, {{-1, "over"}, {59, "59 s"}}},
      {GetRemainTimeString_2, {{-1, "00:00"}, {3599, "59:59"}, {3600, "1 h"}, {86400, "1 d"}}},
      {GetRemainTimeString_3, {{0, "00 : 00"}, {61, "01 : 01"}, {3600, "1 h"}}},
      {GetRemainTimeString_4, {{-5, "00:00"}, {3700, "01:40"}}},
      {GetRemainTimeString_5,
       {{-1, "00:00:00"}, {0, "00:00"}, {3599, "59:59"}, {35999, "09:59:59"}, {360000, "100:00:00"}}},
      {GetRemainTimeString_6, {{0, ""}, {59, "00:59"}, {7200, "2h"}, {172800, "2d"}}},
      {GetRemainTimeString_7, {{-1, "00 : 00 : 00"}, {3661, "01 : 01 : 01"}}},
      {GetRemainTimeString_8, {{0, "00:00:00"}, {59, "00:00:59"}}},
      {GetRemainTimeString_9, {{0, "00 : 00"}, {3700, "01 : 40"}}},
      {[](int32_t t) { return GetRemainTimeString_10(t); }, {{59, ""}, {60, "1 m"}}},
      {[](int32_t t) { return GetRemainTimeString_11(t); }, {{-5, "-5 s"}, {86400, "1 d"}}},
      {GetRemainTimeString_12, {{-1, "00:00"}, {0, "00"}, {60, "01"}, {3660, "01:01"}}},
      {ConvertTimeString::ConvertToTimeString, {{65, "01:05"}, {3600, "60:00"}}},
      {ConvertTimeString::ConvertToTimeStringWithHours, {{59, "00:00"}, {3700, "01:01"}}},
      {[](int32_t t) { return Utils::GetRemainTimeString(t); },
       {{-5, "over"}, {60, "60s left"}, {61, "1m left"}, {3600, "60m left"}, {86400, "24h left"}, {86401, "1d left"}}},
      {[](int32_t t) { return Utils::GetRemainTimeString(t, "more"); }, {{59, "59s more"}, {0, "over"}}},
      {Utils::GetRemainTimeString_2, {{59, "00:59"}, {3600, "60:00"}, {3601, "1h"}}},
      {Utils::GetRemainTimeString_3, {{59, "00 : 59"}, {86401, "1d"}}},
      {Utils::GetRemainTimeString_4, {{7200, "120:00"}}},
      {Utils::GetRemainTimeString_5, {{59, "00:59"}, {3600, "1:00:00"}, {90061, "25:01:01"}}},
  };
  for (size_t i = 0; i < std::size(cases); ++i)
    for (const auto& [tick, text] : cases[i].results)
      EXPECT_EQ(cases[i].text(tick), text) << "case " << i << ": " << tick;
}

TEST_F(TimeUtilsTest, TimestampsAreThoseOfTheLocalClock) {
  // The clock takes milliseconds and an offset in seconds: 1,000,999 ms is 1000 whole seconds, and
  // 1000 + 32400 = 33400.
  engine.clock.SetWallClock(1'000'999, 32400);
  EXPECT_EQ(TimeUtils::GetCurrentTimestamp(), 33400);
  EXPECT_EQ(TimeUtils::GetRemainTimeString(0, 33405), "5 s left");
  EXPECT_EQ(Utils::GetRemainTimeString(0, 33405, "more"), "5s more");
  EXPECT_EQ(Utils::ToTimestamp({1970, 1, 2}), 86400);
  EXPECT_EQ(Utils::ToDateTime(86400), engine::DateTime(1970, 1, 2));
  EXPECT_EQ(TimeUtils::GetTimestampSubtract({1970, 1, 1}, {1970, 1, 1, 0, 1}), -60);
}

TEST_F(TimeUtilsTest, DelaysCountGameTimeOrRealTime) {
  int calls = 0;
  engine.clock.time_scale = 0;
  // The ones digit counts the game-time call and the tens digit the real-time one, so 10 and then
  // 11 also show that neither ran twice.
  Start(Utils::DelayCall(1, [&] { calls += 1; }));
  Start(Utils::DelayCall_RealTime(1, [&] { calls += 10; }));
  Start(Utils::DelayCall_RealTime(1, nullptr));
  const auto wait = Start(Utils::WaitForRealSeconds(1)), none = Start(Utils::WaitForRealSeconds(0));
  EXPECT_TRUE(none.Done());
  for (int i = 0; i < 5; ++i) engine.Advance(0.25);
  EXPECT_EQ(calls, 10);
  EXPECT_TRUE(wait.Done());
  engine.clock.time_scale = 1;
  for (int i = 0; i < 5; ++i) engine.Advance(0.25);
  EXPECT_EQ(calls, 11);
}

}  // namespace
