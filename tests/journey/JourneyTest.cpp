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

TEST(GameTest, MayBeClosedAtAnyMomentOfItsStart) {
  const std::string folder = testing::TempDir() + "closed";
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  for (const int frames : {0, 1, 3, 12, 14, 16, 18, 22, 28, 40}) {
    Options options;
    options.headless = true;
    Game game(options);
    game.engine().LoadScene(frames < 3 ? "Start" : "Logo");
    for (int i = 0; i < frames; ++i) game.Frame(0.1);
    EXPECT_FALSE(game.engine().IsQuitting());
  }
}
