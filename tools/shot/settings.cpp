/*
 * Shows the options, notices, daily rewards, roulette, lock pattern and offline reward. Most
 * samples are a script alone, or a script and a callback that shows one panel. The lock pattern is
 * driven by hand through simulated touches, and the offline reward needs a coroutine, as its panel
 * has to be awaited before it can be filled.
 */
#include "Sample.h"
#include "engine/ui/UiDriver.h"
#include "ui/settings/UIPanel_Option.h"
#include "ui/settings/events/UIPanel_OfflineReward.h"

// Makes the callback for samples that need nothing but a panel shown. The type is captured by
// value, because the callback runs long after this function has returned.
static Sample::Show Showing(EUIPanelType type) {
  return [type](UIManager& ui) { ui.ShowPanel(type); };
}

static Sample options("Panel_Option", "do village", Showing(EUIPanelType::Panel_Option));
static Sample linking("Panel_Option:link", "do village\ntap Btn_Setting\ntap _btn_login_link");
// The script has already opened the options, so the callback only has to press for the languages.
static Sample languages("Panel_Option:language", "do village\ntap Btn_Setting", [](UIManager& ui) {
  Get<UIPanel_Option>(ui, EUIPanelType::Panel_Option).OnClick_LanguagePopup();
});
static Sample notifications("Panel_SettingNotification", "do village",
                            Showing(EUIPanelType::Panel_SettingNotification));
static Sample channels("Panel_ChangeLocation", "do village\ntap Btn_Channel\nsee en - 1");
static Sample thirty_days("Panel_AttendanceReward", "do village", Showing(EUIPanelType::Panel_AttendanceReward));
static Sample seven_days("Panel_AttendanceLoopReward", "do village", Showing(EUIPanelType::Panel_AttendanceLoopReward));
static Sample fair_days("Panel_AttendanceEvent", "do village", Showing(EUIPanelType::Panel_AttendanceEvent));
static Sample wheel("Panel_Roulette", "do village\ntap Btn_Roulette\nwait 2");
static Sample events("Panel_GlobalEvent", "do village", Showing(EUIPanelType::Panel_GlobalEvent));

static Sample prize("Panel_Roulette:prize", "do village\ntap Btn_Roulette\nwait 2\ntap _btn_start\nwait 3");
static Sample console(
    "Panel_Cheater",
    "do village\nprefer SHOW_FRAME_COUNT 1\noperator\ntap Btn_Setting\ntap _btn_console\ntap Btn_Cheat");

static Sample repairs("Panel_Maintenance", "trouble maintenance\ntap Enter\npanel Panel_Maintenance");

static Sample traced("Panel_LockPattern", [](UIManager& ui) {
  Get<UIPanel_Base>(ui, EUIPanelType::Panel_LockPattern).Show();
  engine::UiDriver player(ui.engine());
  // Lets the panel settle before the places of the dots are read from the screen.
  player.Wait(0.2);
  const auto dot = [&](const char* name) { return player.Find(name)->ScreenRect().Center(); };
  // The press is not followed by a release, so the pattern is still being traced when the function
  // ends.
  player.Press(dot("Dot4"));
  // All three places are worked out before the first move. The last lies midway between two dots:
  // for centres at (0, 100) and (100, 0) it is (50, 50), which leaves the line hanging between
  // them.
  for (const Vec2 place : {dot("Dot5"), dot("Dot2"), (dot("Dot2") + dot("Dot6")) * 0.5f}) {
    player.MoveTo(place);
    // A short wait after each move lets the panel take in that place before the next one arrives.
    player.Wait(0.05);
  }
});

static Task<> ShowOfflineReward(Ref<UIManager> ui) {
  const auto reward = co_await ui->GetPanel<UIPanel_OfflineReward>(EUIPanelType::Panel_OfflineReward);
  // The amounts go in before Show. The first is beyond the range of 32 bits, so the parameter and
  // the text must both have room for it.
  reward->SetItems(4'821'284'500, 2'096'300'000, 960'250'000, 412'000'000);
  reward->Show();
}
static Sample away("Panel_OfflineReward", "do village", [](UIManager& ui) { Detach(ShowOfflineReward(&ui)); });
