/*
 * Fills in one day of a calendar and turns a click on it into a claim. Init hands the day's state
 * to ShowState and starts the pulse; the subclasses pass Claim their own command and record. When
 * the server agrees, Claim updates the record and calls ShowState again, which also ends the
 * pulse. Claim is a template defined here and not in the header, so the classes that call it are
 * here too.
 */
#include "ui/settings/events/AttendanceButtons.h"

#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "records/Account.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/UISound.h"

OPERATIONS(UIAttendanceButton, OnClick);

void UIAttendanceButton::Init(int32_t day, int32_t count, engine::SpritePointer icon, bool rewarded, bool rewardable,
                              int32_t level) {
  _level = level;
  _no->SetText(std::to_string(day));
  _item_text_value->SetText(engine::Format("{0:N0}", count));
  _item_icon->SetSprite(std::move(icon));
  ShowState(rewarded, rewardable);
  StartRoutine(CoBlink(day));
}

void UIAttendanceButton::ShowState(bool rewarded, bool rewardable) {
  _rewarded = rewarded;
  _rewardable = rewardable;
  _bg->color = rewarded ? _redBg : _greenBg;
  _item_icon->effects.grey = rewarded ? 1 : 0;
  if (rewarded) _item_text_value->color = GlobalColors::Gray;
  _check->SetActive(rewarded);
  _btn_take->SetActive(rewardable);
}

// A wave runs over the days that are still to come.
Task<> UIAttendanceButton::CoBlink(int32_t day) {
  // Day 1 first pulses after 0.2 seconds, day 2 after 0.4. With 1.2 seconds between pulses, days
  // six apart move together: day 7 starts at 1.4.
  co_await engine::Seconds(0.2 * day);
  while (!_rewarded) {
    ScaleTo(_item_icon->object(), 1.0f, 0.2f).From(1.1f);
    co_await engine::Seconds(1.2);
  }
}

// The calendar may have been built anew when the answer comes.
template <class Record>
void UIAttendanceButton::Claim(void (*command)(std::function<void(bool)>),
                               std::shared_ptr<Record> DBGame_tb_player::*record) {
  // The flag is cleared before the command goes out, so a second click while the answer is on its
  // way gets the message and sends nothing.
  if (!std::exchange(_rewardable, false)) return TellInBox(2002 /* You can't take that one today. */);
  // Keeps the parent and the name, not this button: after a rebuild the name finds the new button
  // of the same day.
  command([record, days = Ref(object().Parent()), name = object().name](bool is_paid) {
    if (!is_paid) return;
    // Looks the record up again when the answer comes. With logincount 5 and getcount 4, getcount
    // becomes 5.
    if (const auto& counts = TheHero().*record) counts->getcount = counts->logincount;
    const SceneObject* day = days ? days->Find(name) : nullptr;
    if (day) day->GetComponent<UIAttendanceButton>()->ShowState(true, false);
    UIOneLineNotice::Noti_Received_Mailitem();
  });
}

namespace {

// A day of the thirty, which may ask for a level.
class UIAttendanceRewardItem final : public UIAttendanceButton {
  void OnClick() override {
    PlayButtonSound();
    // Tested before Claim, so a click refused for the level leaves _rewardable set.
    if (TheHero().stat->level >= _level)
      return Claim(WebClientController::GetAttendanceReward, &DBGame_tb_player::attendance_reward);
    TellInBox(engine::Format("{0} ({1})", TableManager::GetString(433 /* Your level is too low. */),
                             TableManager::GetString(527 /* You need level {0}. */, _level)));
  }
};
REGISTER_COMPONENT(UIAttendanceRewardItem);

// A day of the short calendar. Today's claims itself after a second.
class UIAttendanceRewardLoopItem final : public UIAttendanceButton {
  void Init(int32_t day, int32_t count, engine::SpritePointer icon, bool rewarded, bool rewardable, int32_t) override {
    UIAttendanceButton::Init(day, count, std::move(icon), rewarded, rewardable, 0);
    if (!rewardable) return;
    // Checks _rewardable again, as the player may have clicked within that second; OnClick would
    // then only bring up the refusal.
    CallLater("claim", 1, [this] {
      if (_rewardable) OnClick();
    });
  }

  void OnClick() override {
    PlayButtonSound();
    Claim(WebClientController::GetAttendanceLoopReward, &DBGame_tb_player::attendance_reward_loop);
  }
};
REGISTER_COMPONENT(UIAttendanceRewardLoopItem);

// A day of an event's calendar.
class UIAttendanceEventItem final : public UIAttendanceButton {
  void OnClick() override {
    PlayButtonSound();
    Claim(WebClientController::GetAttendanceEvent, &DBGame_tb_player::attendance_event);
  }
};
REGISTER_COMPONENT(UIAttendanceEventItem);

}  // namespace
