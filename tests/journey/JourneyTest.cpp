/*
 * Closes the game at different moments of its start, and checks that the script player gives the
 * right verdict on scripts that should pass and scripts that should fail. Each script is written
 * to a temporary folder and played, and the returned bool is compared with the expected one.
 */
#include "Game.h"
#include "Options.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "journey/Journeys.h"

TEST(GameTest, MayBeClosedAtAnyMomentOfItsStart) {
  const std::string folder = testing::TempDir() + "closed";
  // Set before a game exists, so that it keeps its data and settings here and leaves the user's
  // own alone.
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  for (const int frames : {0, 1, 3, 12, 14, 16, 18, 22, 28, 40}) {
    Options options;
    options.headless = true;
    // Destroyed at the end of each round, which is the closing under test. With 0 it goes before a
    // single frame has run; with 40 it has had four seconds.
    Game game(options);
    game.engine().LoadScene(frames < 3 ? "Start" : "Logo");
    for (int i = 0; i < frames; ++i) game.Frame(0.1);
    EXPECT_FALSE(game.engine().IsQuitting());
  }
}

// A journey that went well whatever happened would hide every fault.
TEST(JourneyTest, FailsWhenTheGameDoesNotDoWhatItSays) {
  // A short patience lets the cases that wait in vain fail quickly.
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

// Else a panel that only tests can open would pass for one that players get to.
TEST(JourneyTest, ReachesOnlyWhatFingersLeadTo) {
  // A panel opened by name does not count as reached even while it shows. The option panel does,
  // because a tap on its button led there, and the shortcut used earlier in that script does not
  // spoil it.
  const std::pair<const char*, bool> cases[] = {
      {"open Panel_Quality\nreaches Panel_Quality", false},
      {"open Panel_Quality\nback\ngone Panel_Quality\ntap Btn_Setting\npanel Panel_Option\nreaches Panel_Option", true},
      {"enter 6001\nrun Game\nreaches dungeon 6000", false},
  };
  const std::string folder = testing::TempDir() + "ways";
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  for (const auto& [text, goes_well] : cases) {
    engine::WriteFile(folder + "/case.journey", engine::AsBytes(std::string("do village\n") + text));
    const Options options{.headless = true, .shots = folder, .in_step = true};
    EXPECT_EQ(journey::PlayScript(folder + "/case.journey", options), goes_well) << text;
  }
}
