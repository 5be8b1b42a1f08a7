/*
 * Checks that the dot on the calendar goes when the day's gifts are taken and returns when a new
 * day begins while the game is running.
 */
#include "engine/ui/UiDriver.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "tests/game/OnServer.h"

namespace {

TEST_F(OnServer, TheEventsWindowTellsOfTheGiftsOfADayThatBeganInTheMeantime) {
  engine::UiDriver player{engine, 0.1};
  // Opens the window anew for each look and closes it again, so the answer never comes from a
  // window left open.
  const auto shows_a_gift = [&] {
    UIManager::Instance()->ShowPanel(EUIPanelType::Panel_GlobalEvent);
    Until([] { return UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_GlobalEvent); });
    Settle();
    const auto& window = *UIManager::Instance()->GetShowingPanel(EUIPanelType::Panel_GlobalEvent);
    const bool has_dot = window.object().FindDeep("Calendar")->FindDeep("Badge")->IsActive();
    UIManager::Instance()->HidePanel(EUIPanelType::Panel_GlobalEvent);
    return has_dot;
  };
  EXPECT_TRUE(shows_a_gift());
  EXPECT_TRUE(Hear<bool>([](auto done) { WebClientController::GetAttendanceLoopReward(done); }));
  WebClientController::UpdateAttendanceLoopReward({});
  Settle();
  EXPECT_FALSE(shows_a_gift());
  SkipTime(server::kDay);
  player.Wait(61);  // it asks once a minute
  EXPECT_TRUE(shows_a_gift());
}

}  // namespace
