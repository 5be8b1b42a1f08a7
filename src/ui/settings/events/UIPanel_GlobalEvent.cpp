/*
 * Shows which daily rewards are waiting and leads to their panels. Show first sets the badges from
 * the records at hand, then asks the server, whose answers set them again. The calendar buttons
 * and the wheel close this panel and open another. The button for the time away fetches the gains
 * first, and this panel closes only if there is something to show.
 */
#include "core/Messages.h"
#include "core/time/SecondsSinceStart.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/GrowthCommands.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/settings/events/UIPanel_OfflineReward.h"

namespace {

// The way to what comes back every day: the three calendars, the wheel, and the gains of the time away.
class UIPanel_GlobalEvent final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    const auto& roulette = TheHero().roulette;
    noti[1]->SetActive(roulette && roulette->remain_nexttime <= 0);
    // Sent at each showing, outside the one-minute limit of AskForNewDay. Until the answer comes,
    // the badge stays as it was.
    WebClientController::GetOfflineInfo(
        Bind(this, [this](const engine::Value& gains) { noti[2]->SetActive(!gains.IsNothing()); }));
    ShowCalendars();
    AskForNewDay();
  }

  void Hide() override {
    using ObserverSystem::Msg::OnHUDNotice;
    UIPanel_Base::Hide();
    ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::GlobalEvent, true));
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  void OnClick_Event_Attendance7Day() { GoTo(EUIPanelType::Panel_AttendanceLoopReward); }
  void OnClick_Event_Attendance30Day() { GoTo(EUIPanelType::Panel_AttendanceReward); }
  void OnClick_Event_Fair() { GoTo(EUIPanelType::Panel_AttendanceEvent); }
  void OnClick_Event_Roulette() { GoTo(EUIPanelType::Panel_Roulette); }

  void OnClick_Event_OfflineReward() {
    PlayButtonSound();
    WebClientController::GetOfflineRewards(Bind(this, [this](const auto& gains, int32_t time_away) {
      // A null list means failure. An empty one still goes to ShowGains, which explains why there
      // is nothing.
      if (gains) return Detach(ShowGains(*gains, time_away));
      Tell(420 /* That didn't work. */);
    }));
  }

  FIELDS(UIPanel_Base, noti)

 private:
  void ShowCalendars() {
    const DBGame_tb_player& hero = TheHero();
    noti[0]->SetActive(WaitingDay(hero.attendance_reward_loop) != 0);
    noti[3]->SetActive(WaitingDay(hero.attendance_reward) != 0);
    noti[4]->SetActive(WaitingDay(hero.attendance_event) != 0);
  }

  // Midnight may have passed since the calendars were last read. Asks the server at most once a minute.
  void AskForNewDay() {
    if (SecondsSinceStart() < _fresh_until) return;
    // Set when asking, not when answered: opened at 100 seconds, the panel asks again from 160 on,
    // even if no answer came.
    _fresh_until = SecondsSinceStart() + 60;
    const auto show = Bind(this, &UIPanel_GlobalEvent::ShowCalendars);
    const DBGame_tb_player& hero = TheHero();
    // A calendar without a record is not asked for. Each answer redraws all three badges, so the
    // order of the answers doesn't matter.
    if (hero.attendance_reward_loop) WebClientController::UpdateAttendanceLoopReward(show);
    if (hero.attendance_reward) WebClientController::UpdateAttendanceReward(show);
    if (hero.attendance_event) WebClientController::UpdateAttendanceEvent(show);
  }

  void GoTo(EUIPanelType panel) {
    OnBtnClose();
    OpenPanel(panel);
  }

  Task<> ShowGains(std::vector<std::shared_ptr<DBGame_tb_player_offline_reward>> gains, int32_t time_away) {
    // An item may come in several rows. Gold rows of 300 and 200 with bonuses of 50 and 0 add up
    // to 500 and 50.
    std::map<int32_t, int64_t> amounts, bonuses;
    for (const auto& gain : gains) {
      amounts[gain->item_id] += gain->item_count;
      bonuses[gain->item_id] += gain->bonus_count;
    }
    // operator[] gives 0 for an item that had no row. Either experience or gold is enough to go
    // on; a bonus alone is not.
    if (amounts[ItemId::kExperience] <= 0 && amounts[ItemId::kGold] <= 0) {
      const int32_t why = time_away < 10 ? 3211 /* You've only just left! */ : 2439 /* nothing for you yet */;
      co_return Tell(why);
    }
    const auto reward =
        co_await UIManager::Instance()->GetPanel<UIPanel_OfflineReward>(EUIPanelType::Panel_OfflineReward);
    // Without the reward panel this one stays open, since Hide comes last.
    if (!reward) co_return;
    reward->SetItems(amounts[ItemId::kExperience], amounts[ItemId::kGold], bonuses[ItemId::kExperience],
                     bonuses[ItemId::kGold]);
    reward->Show();
    Hide();
  }

  double _fresh_until = 0;             // by SecondsSinceStart
  // 0 is the short calendar, 1 the wheel, 2 the time away, 3 the thirty days and 4 the event; the
  // code relies on these places.
  std::vector<Ref<SceneObject>> noti;  // the badges, in the order of the buttons
};
REGISTER_COMPONENT(UIPanel_GlobalEvent);
OPERATIONS(UIPanel_GlobalEvent, OnBtnClose, OnClick_Event_Attendance7Day, OnClick_Event_Attendance30Day,
           OnClick_Event_Fair, OnClick_Event_Roulette, OnClick_Event_OfflineReward);

}  // namespace
