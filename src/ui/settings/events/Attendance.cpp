#include "tables/Attendance.h"

#include "app/assets/ResourceManager.h"
#include "core/Messages.h"
#include "core/time/SecondsSinceStart.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "records/Account.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"
#include "ui/settings/events/AttendanceButtons.h"

namespace {

// A calendar with a reward for each day that the player comes; today's can be claimed, and arrives by mail. This is
// the one of thirty days: the other two only name their own table, record and command.
class UIPanel_AttendanceReward : public UIPanel_Base {
 public:
  // Asks the server for news at most once a minute.
  void Show() override {
    UIPanel_Base::Show();
    if (_time == 0) Init();
    if (SecondsSinceStart() < _time) return;
    _time = SecondsSinceStart() + 60;
    UpdateAttendance(Bind(this, &UIPanel_AttendanceReward::Init));
  }

  // Whether a gift still waits somewhere shows on the HUD.
  void Hide() override {
    using ObserverSystem::Msg::OnHUDNotice;
    const bool was_open = IsOpen();
    UIPanel_Base::Hide();
    if (was_open)
      ObserverSystem::Handler::Broadcast(
          OnHUDNotice(OnHUDNotice::DailyCheck, WaitingDay(TheHero().attendance_reward_loop) != 0));
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _day, _item_wrapper)

 protected:
  virtual void Init() { ShowDays<Table_AttendanceReward>(TheHero().attendance_reward, 30); }
  virtual void UpdateAttendance(std::function<void()> done) {
    WebClientController::UpdateAttendanceReward(std::move(done));
  }

  // Makes a button for each of so many days that has a row. Without a record the calendar closes.
  template <class Table>
  void ShowDays(const auto& record, int32_t days) {
    if (!record) return Hide();
    while (SceneObject* old = _item_wrapper->Child(0)) old->Destroy();
    for (int32_t day = 1; day <= days; ++day)
      if (const auto* row = Table::GetItem(day))
        AddDay(day, *row, StateOfDay(day, record->logincount, record->getcount));
  }

 private:
  void AddDay(int32_t day, const auto& row, AttendanceState state) {
    int32_t level = 0;
    if constexpr (requires { row._level; }) level = row._level;
    const auto* item = Table_Item_Base::GetItem(row._item_id);
    SceneObject& button = Instantiate(*_day, _item_wrapper.get());
    button.name = "Day" + std::to_string(day);
    button.SetActive(true);
    button.GetComponent<UIAttendanceButton>()->Init(
        day, row._item_count, item ? ResourceManager::Instance().LoadSprite(item->_icon) : nullptr,
        state == AttendanceState::Done, state == AttendanceState::Claimable, level);
  }

  Ref<SceneObject> _day, _item_wrapper;
  double _time = 0;  // real time before which the server is not asked again
};
REGISTER_COMPONENT(UIPanel_AttendanceReward);
OPERATIONS(UIPanel_AttendanceReward, OnBtnClose);

// The short calendar that begins again when it is full.
class UIPanel_AttendanceLoopReward final : public UIPanel_AttendanceReward {
  void Init() override {
    using ObserverSystem::Msg::OnHUDNotice;
    using Days = Table_AttendanceReward_Daily;
    ShowDays<Days>(TheHero().attendance_reward_loop, static_cast<int32_t>(Days::_list.size()));
    ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::DailyCheck, false));
  }
  void UpdateAttendance(std::function<void()> done) override {
    WebClientController::UpdateAttendanceLoopReward(std::move(done));
  }
};
REGISTER_COMPONENT(UIPanel_AttendanceLoopReward);

// The calendar of an event.
class UIPanel_AttendanceEvent final : public UIPanel_AttendanceReward {
  void Init() override { ShowDays<Table_AttendanceReward_Event>(TheHero().attendance_event, 30); }
  void UpdateAttendance(std::function<void()> done) override {
    WebClientController::UpdateAttendanceEvent(std::move(done));
  }
};
REGISTER_COMPONENT(UIPanel_AttendanceEvent);

}  // namespace
