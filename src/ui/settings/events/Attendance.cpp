#include "tables/Attendance.h"

#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "game/items/ItemTool.h"
#include "records/Account.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

using WebClientController::TheHero;

// What a day of a calendar gives, and the level that it takes.
struct CalendarDay {
  int32_t number, item_id, item_count, level = 0;
};

// The days that the hero has come in this round, and those that it has claimed.
struct CalendarCounts {
  int32_t logincount;
  int32_t* getcount;
};

template <class Record>
std::optional<CalendarCounts> CountsOf(const std::shared_ptr<Record>& record) {
  if (!record) return std::nullopt;
  return CalendarCounts{record->logincount, &record->getcount};
}

// Days without a row are left out.
template <class Table>
std::vector<CalendarDay> DaysOf(int32_t last) {
  std::vector<CalendarDay> days;
  for (int32_t number = 1; number <= last; ++number) {
    const auto* row = Table::GetItem(number);
    if (!row) continue;
    days.push_back({number, row->_item_id, row->_item_count});
    if constexpr (requires { row->_level; }) days.back().level = row->_level;
  }
  return days;
}

// A calendar with a reward for each day that the player comes; today's can be claimed, and arrives by mail. This is
// the one of thirty days: the other two only name their own table, record and commands.
class UIPanel_AttendanceReward : public UIPanel_Base {
 public:
  // Asks the server for news at most once a minute.
  void Show() override {
    UIPanel_Base::Show();
    if (_time == 0) Init();
    if (engine().clock.real_time <= _time) return;
    _time = engine().clock.real_time + 60;
    UpdateAttendance(Bind(this, &UIPanel_AttendanceReward::Init));
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  virtual std::optional<CalendarCounts> Counts() const { return CountsOf(TheHero().attendance_reward); }
  virtual void Claim(std::function<void(bool)> done) { WebClientController::GetAttendanceReward(std::move(done)); }
  virtual bool ClaimsByItself() const { return false; }

  FIELDS(UIPanel_Base, _day, _item_wrapper)

 protected:
  virtual void Init();
  virtual std::vector<CalendarDay> Days() const { return DaysOf<Table_AttendanceReward>(30); }
  virtual void UpdateAttendance(std::function<void()> done) {
    WebClientController::UpdateAttendanceReward(std::move(done));
  }

 private:
  Ref<SceneObject> _day, _item_wrapper;
  double _time = 0;  // real time before which the server is not asked again
};
REGISTER_COMPONENT(UIPanel_AttendanceReward);
OPERATIONS(UIPanel_AttendanceReward, OnBtnClose);

// The short calendar that begins again when it is full.
class UIPanel_AttendanceLoopReward final : public UIPanel_AttendanceReward {
  std::optional<CalendarCounts> Counts() const override { return CountsOf(TheHero().attendance_reward_loop); }
  void Claim(std::function<void(bool)> done) override { WebClientController::GetAttendanceLoopReward(std::move(done)); }
  bool ClaimsByItself() const override { return true; }
  std::vector<CalendarDay> Days() const override {
    return DaysOf<Table_AttendanceReward_Daily>(static_cast<int32_t>(Table_AttendanceReward_Daily::_list.size()));
  }
  void UpdateAttendance(std::function<void()> done) override {
    WebClientController::UpdateAttendanceLoopReward(std::move(done));
  }
  void Init() override {
    using ObserverSystem::Msg::OnHUDNotice;
    UIPanel_AttendanceReward::Init();
    ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::DailyCheck, false));
  }
};
REGISTER_COMPONENT(UIPanel_AttendanceLoopReward);

class UIPanel_AttendanceEvent final : public UIPanel_AttendanceReward {
  std::optional<CalendarCounts> Counts() const override { return CountsOf(TheHero().attendance_event); }
  void Claim(std::function<void(bool)> done) override { WebClientController::GetAttendanceEvent(std::move(done)); }
  std::vector<CalendarDay> Days() const override { return DaysOf<Table_AttendanceReward_Event>(30); }
  void UpdateAttendance(std::function<void()> done) override {
    WebClientController::UpdateAttendanceEvent(std::move(done));
  }
};
REGISTER_COMPONENT(UIPanel_AttendanceEvent);

// A day of a calendar.
class UIAttendanceButton final : public Component {
 public:
  void Init(UIPanel_AttendanceReward& board, const CalendarDay& day, AttendanceState state) {
    _board = &board;
    _level = day.level;
    _no->SetText(std::to_string(day.number));
    _item_text_value->SetText(engine::Format("{0:N0}", day.item_count));
    ItemTool::SetItemIcon(nullptr, _item_icon.get(), day.item_id);
    ShowState(state);
    StartRoutine(CoBlink(day.number));
    if (_rewardable && board.ClaimsByItself())
      CallLater("claim", 1, [this] {
        if (_rewardable) OnClick();
      });
  }

  void OnClick() {
    PlayButtonSound();
    if (TheHero().stat->level < _level)
      return UIManager::PopupMessageBox(engine::Format("{0} ({1})",
                                                       TableManager::GetString(433 /* Your level is too low. */),
                                                       TableManager::GetString(527 /* You need level {0}. */, _level)));
    if (!std::exchange(_rewardable, false))
      return UIManager::PopupMessageBox(TableManager::GetString(2002 /* You can't take that one today. */));
    _board->Claim([board = _board, day = Ref(this)](bool is_paid) {
      if (!is_paid || !board) return;
      if (const auto counts = board->Counts()) *counts->getcount = counts->logincount;
      if (day) day->ShowState(AttendanceState::Done);
      UIOneLineNotice::Noti_Received_Mailitem();
    });
  }

  FIELDS(Component, _no, _item_text_value, _item_icon, _bg, _btn_take, _check)

 private:
  void ShowState(AttendanceState state) {
    _rewarded = state == AttendanceState::Done;
    _rewardable = state == AttendanceState::Claimable;
    _bg->color = _rewarded ? Color::Hex(0xD88098) : Color::Hex(0xB8F0D0);
    _item_icon->effects.grey = _rewarded ? 1 : 0;
    if (_rewarded) _item_text_value->color = GlobalColors::Gray;
    _check->SetActive(_rewarded);
    _btn_take->SetActive(_rewardable);
  }

  // A wave runs over the days that are still to come.
  Task<> CoBlink(int32_t number) {
    co_await engine::Seconds(0.2 * number);
    while (!_rewarded) {
      ScaleTo(_item_icon->object(), 1.0f, 0.2f).From(1.1f);
      co_await engine::Seconds(1.2);
    }
  }

  Ref<Text> _no, _item_text_value;
  Ref<Image> _item_icon, _bg;
  Ref<SceneObject> _btn_take, _check;
  Ref<UIPanel_AttendanceReward> _board;
  int32_t _level = 0;
  bool _rewarded = false, _rewardable = false;
};
REGISTER_COMPONENT(UIAttendanceButton);
OPERATIONS(UIAttendanceButton, OnClick);

void UIPanel_AttendanceReward::Init() {
  const auto counts = Counts();
  if (!counts) return Hide();
  while (SceneObject* old = _item_wrapper->Child(0)) old->Destroy();
  for (const CalendarDay& day : Days()) {
    SceneObject& button = Instantiate(*_day, _item_wrapper.get());
    button.name = "Day" + std::to_string(day.number);
    button.SetActive(true);
    button.GetComponent<UIAttendanceButton>()->Init(*this, day,
                                                    StateOfDay(day.number, counts->logincount, *counts->getcount));
  }
}

}  // namespace
