#include "Journey.h"

// The real client on the real local server, from launch to the village and through every way to fail.
class JourneyTest : public testing::TestWithParam<Journey::Leg> {};

TEST_P(JourneyTest, Arrives) {
  Options options;
  options.shots = "build/journey";
  EXPECT_EQ(Journey::Play(GetParam(), options), "");
}

INSTANTIATE_TEST_SUITE_P(Legs, JourneyTest, testing::ValuesIn(Journey::Legs()), [](const auto& leg) {
  std::string name = leg.param.name;
  std::erase(name, '-');
  return name;
});
