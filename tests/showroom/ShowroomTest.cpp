/*
 * Taps through the showroom from its first page to its last, gathering the titles, and fails if
 * two are alike or if anything was logged.
 */
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiDriver.h"
#include "showroom/Showroom.h"

using namespace engine;

namespace {

TEST(ShowroomTest, EveryPageShowsWithoutAMistake) {
  Engine engine;
  LogCapture log;
  OpenShowroom(engine);
  engine.Advance(0.01);
  engine.Advance(0.01);
  Showroom& showroom = *Ref(engine.FindFirst<Showroom>());
  std::set<std::string> titles;
  UiDriver player(engine);
  for (size_t i = 0; i < showroom.pages.size(); ++i) {
    player.Wait(0.1);
    titles.insert(showroom.title->GetText());
    player.Tap("Forth");
  }
  // A set drops repeats, so a tap that fails to turn the page shows up here too.
  EXPECT_EQ(titles.size(), showroom.pages.size());
  for (const std::string& line : log.Lines()) ADD_FAILURE() << line;
}

}  // namespace
