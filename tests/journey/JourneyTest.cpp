#include "Game.h"
#include "Options.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "journey/Journeys.h"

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

// A journey that went well whatever happened would hide every fault.
TEST(JourneyTest, FailsWhenTheGameDoesNotDoWhatItSays) {
  const std::pair<const char*, bool> cases[] = {
      {"scene Logo", true}, {"patience 1\nscene Dungeon", false}, {"patience 1\ntap Nothing", false},
      {"dance", false},     {"trouble nonsense\nwait 1", false},  // an error that it did not expect
  };
  const std::string folder = testing::TempDir() + "scripts";
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  for (const auto& [text, goes_well] : cases) {
    engine::WriteFile(folder + "/case.journey", engine::AsBytes(text));
    EXPECT_EQ(journey::PlayScript(folder + "/case.journey", {.headless = true, .shots = folder}), goes_well) << text;
  }
}
