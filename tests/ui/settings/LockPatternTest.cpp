/*
 * Draws paths on the lock pattern by pressing, moving and releasing over numbered dots, and counts
 * how often the panel lets the player pass. The path to draw is read from the panel itself.
 * Opening also hands over the action that counts, so it has to be repeated after each pass.
 */
#include "data/tables/TableFolder.h"
#include "tests/ui/framework/PanelTest.h"
#include "ui/settings/events/UIPanel_LockPattern.h"

namespace {

struct LockPattern : PanelTest {
  LockPattern() {
    // Being static, this reads the tables once for the whole run, however many tests build the
    // fixture.
    [[maybe_unused]] static const bool has_tables = (TableFolder::ReadAll(), true);
    engine.clock.SetWallClock(1'800'000'000'000, 0);
    Open();
  }

  void Open() {
    ui.ShowPanel(Panel_LockPattern);
    while (!ui.IsShowingPanel(Panel_LockPattern)) Wait(0.1);
    static_cast<UIPanel_LockPattern*>(ui.GetShowingPanel(Panel_LockPattern))->SetAction([this] { ++passes; });
  }

  std::string Path() { return player.Find("correctMatchPatternNumberText")->GetComponent<Text>()->GetText(); }

  void Trace(const std::string& dots) {
    // Taken by reference because the address tells the first dot, which is pressed, from the later
    // ones. Comparing the characters would press again in a path such as 1 2 1.
    for (const char& dot : dots) {
      const Vec2 place = player.Find(std::string("Dot") + dot)->ScreenRect().Center();
      &dot == dots.data() ? player.Press(place) : player.MoveTo(place);
      Wait(0.05);
    }
    player.Release();
  }

  int passes = 0;
};

TEST_F(LockPattern, OnlyTheWholePathLetsThePlayerPass) {
  // Some of these paths come back to a dot.
  for (int round = 0; round < 8; ++round) {
    // The first two dots are right but not the whole path, so the count has to stay where it was.
    Trace(Path().substr(0, 2));
    player.Tap("btnPassConfirm");
    EXPECT_EQ(passes, round);
    Trace(Path());
    player.Tap("btnPassConfirm");
    EXPECT_EQ(passes, round + 1) << Path();
    Wait(0.2);
    Open();
  }
}

TEST_F(LockPattern, ThreeWrongTracesLockItForAMinuteThatPassesInAPausedGame) {
  // Stops the game's time, so the lock can only run out if it is measured by another clock.
  engine.clock.time_scale = 0;
  for (int i = 0; i < 3; ++i) Trace("5");
  ui.DestroyPanel(Panel_LockPattern);
  Wait(50);
  Open();
  EXPECT_TRUE(player.Find("failDim"));
  // 50 + 12 = 62 seconds are just past the minute. At 50 it was still locked although the panel
  // had been destroyed, so the lock does not live in the panel.
  Wait(12);
  EXPECT_FALSE(player.Find("failDim"));
}

}  // namespace
