/*
 * Checks which taps the guide window lets through, when it unlocks, where its bubble lies and when
 * it gives up. Counters in the callbacks show what got through.
 */
#include "engine/graphics/Screen.h"
#include "tests/ui/framework/PanelTest.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"

namespace {

struct GuideWindowTest : PanelTest {
  SceneObject& control = ui.object().AddChild("Control");
  TutorialButtonGuideWindow& window = TutorialButtonGuideWindow::Make();
  int inside = 0, anywhere = 0;

  GuideWindowTest() { RectTransform::Need(control).SetSize({100, 60}); }
};

TEST_F(GuideWindowTest, ATapBesideTheFocusOnlyNudges) {
  window.SetTarget(&control);
  window._eventClick_Inside = [&] { ++inside; };
  window._eventClick = [&] { ++anywhere; };
  window.OnClick_Outside();
  EXPECT_EQ(anywhere, 0);
  // Two taps, one answer: without repeatClick the window takes only the first.
  window.OnClick_Inside();
  window.OnClick_Inside();
  EXPECT_EQ(inside, 1);
  EXPECT_EQ(anywhere, 1);
}

TEST_F(GuideWindowTest, AnOldWaitDoesNotUnlockTheNextStep) {
  window.SetTarget(&control).SetWaitUntilInteraction(1);
  // Replaces the first wait. At 1.5 seconds the old one would have ended, but the new one lasts
  // until 2.
  window.SetTarget(&control).SetWaitUntilInteraction(2);
  window.repeatClick = true;
  window._eventClick = [&] { ++anywhere; };
  Wait(1.5);
  window.OnClick_Inside();
  EXPECT_EQ(anywhere, 0);
  Wait(1);
  window.OnClick_Inside();
  window.OnClick_Outside();
  EXPECT_EQ(anywhere, 2);
}

TEST_F(GuideWindowTest, OnATallPhoneTheBubbleStaysWithinThePicture) {
  engine.Get<Screen>().SetSize({1080, 2340});
  Wait(0.1);
  control.SetLocalPosition({0, 520, 0});
  window.SetTarget(&control).SetHelperPosition(TutorialButtonGuideWindow::EHelperPosition::RightTop);
  const Rect bubble = player.Find("_heler_right_top")->ScreenRect();
  // A picture 1920 high in the middle of 2340 leaves 210 on either side, so its top is at 2130.
  EXPECT_LE(bubble.Top(), (2340 + 1920) / 2);
}

TEST_F(GuideWindowTest, StepsAsideForAQuestionAndGivesUpWithItsTarget) {
  const Job<bool> tapped = Start(window.AwaitTap(&control, {}));
  Wait(0.5);
  EXPECT_TRUE(window.IsInFront());
  ui.ShowMessageBox("The line is down.");
  Wait(0.5);
  EXPECT_FALSE(window.IsInFront());
  // Hiding the target ends the wait with false, so whoever awaits the tap is not left hanging.
  control.SetActive(false);
  Wait(0.1);
  EXPECT_EQ(tapped.Result(), false);
  EXPECT_FALSE(window.IsRunning());
}

}  // namespace
