#include "Sample.h"
#include "ui/settings/events/UIPanel_OfflineReward.h"

static Sample::Show Showing(EUIPanelType type) {
  return [type](UIManager& ui) { ui.ShowPanel(type); };
}

static Sample options("Panel_Option", "do village", Showing(EUIPanelType::Panel_Option));
static Sample linking("Panel_Option:link", "do village\ntap Btn_Setting\ntap _btn_login_link");
static Sample notifications("Panel_SettingNotification", "do village",
                            Showing(EUIPanelType::Panel_SettingNotification));
static Sample channels("Panel_ChangeLocation", "do village\ntap Btn_Channel\nsee en - 1");
static Sample thirty_days("Panel_AttendanceReward", "do village", Showing(EUIPanelType::Panel_AttendanceReward));
static Sample seven_days("Panel_AttendanceLoopReward", "do village", Showing(EUIPanelType::Panel_AttendanceLoopReward));
static Sample fair_days("Panel_AttendanceEvent", "do village", Showing(EUIPanelType::Panel_AttendanceEvent));
static Sample wheel("Panel_Roulette", "do village\ntap Btn_Roulette\nwait 2");
static Sample events("Panel_GlobalEvent", "do village", Showing(EUIPanelType::Panel_GlobalEvent));

static Task<> ShowOfflineReward(Ref<UIManager> ui) {
  const auto reward = co_await ui->GetPanel<UIPanel_OfflineReward>(EUIPanelType::Panel_OfflineReward);
  reward->SetItems(1'284'500, 96'300, 0, 12'000);
  reward->Show();
}
static Sample away("Panel_OfflineReward", "do village", [](UIManager& ui) { Detach(ShowOfflineReward(&ui)); });
