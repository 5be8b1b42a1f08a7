// The three calendars of attendance.
#include "core/AtStart.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "tables/Attendance.h"

namespace server {
namespace {

// A calendar moves on by one day for each day on which the hero is played, but waits for a reward that was not claimed.
template <class Calendar>
void Attend(Calendar& calendar, size_t days) {
  // Equal counts mean that the current day's reward was claimed. At 3 and 3 the calendar moves on
  // to day 4; with 3 days reached and 2 claimed it stays. After the last row it stands still.
  if (calendar.getcount == calendar.logincount && static_cast<size_t>(calendar.logincount) < days)
    ++calendar.logincount;
}

void AttendAll(World&, HeroRecord& hero) {
  DBGame_tb_account_attendance_reward& loop = *hero.attendance_reward_loop;
  // The loop begins again once its last reward is claimed. This must come before Attend, which
  // then raises logincount from 0 to 1 on the same new day; the other way round the hero would be
  // left on day 0. The other two calendars have no such restart and end with their tables.
  if (static_cast<size_t>(loop.getcount) >= Table_AttendanceReward_Daily::_list.size())
    loop.getcount = loop.logincount = 0;
  Attend(loop, Table_AttendanceReward_Daily::_list.size());
  Attend(*hero.attendance_reward, Table_AttendanceReward::_list.size());
  Attend(*hero.attendance_event, Table_AttendanceReward_Event::_list.size());
}

// Only reads the calendar that the member pointer names. Asking never moves it on; AttendAll does
// that on a new day.
template <auto kCalendar>
Answer GetCalendar(const Call& call) {
  return Result(((*call.hero).*kCalendar)->ToMap());
}

template <auto kCalendar, class Table>
Answer ClaimDay(const Call& call) {
  auto& calendar = *((*call.hero).*kCalendar);
  const auto* day = Table::GetItem(calendar.logincount);
  if (!day || calendar.getcount >= calendar.logincount) return CodedResult(0);
  // Tables whose rows have no _level skip this test at compile time. A hero of too low a level
  // gets -1 before anything is written, so the reward keeps waiting for him.
  if constexpr (requires { day->_level; })
    if (call.hero->stat->level < day->_level) return CodedResult(-1);
  // Closes the day against a second claim, and makes the counts equal again, without which Attend
  // would not move on.
  calendar.getcount = calendar.logincount;
  SendLetter(call.world, call.hero->id, Letter::Attendance, MakeItems(call.world, {{day->_item_id, day->_item_count}}));
  return CodedResult(1);
}

AT_START {
  constexpr auto kMonth = &HeroRecord::attendance_reward, kLoop = &HeroRecord::attendance_reward_loop;
  constexpr auto kEvent = &HeroRecord::attendance_event;
  AddCommands({
      {"/player/update_attendance_reward", ForHero(GetCalendar<kMonth>)},
      {"/player/attendance_reward", ForHero(ClaimDay<kMonth, Table_AttendanceReward>)},
      {"/player/make_attendance_reward_loop", ForHero(GetCalendar<kLoop>)},  // every hero is born with one
      {"/player/get_attendance_reward_loop", ForHero(GetCalendar<kLoop>)},
      {"/player/update_attendance_reward_loop", ForHero(GetCalendar<kLoop>)},
      {"/player/attendance_reward_loop", ForHero(ClaimDay<kLoop, Table_AttendanceReward_Daily>)},
      {"/player/update_attendance_event", ForHero(GetCalendar<kEvent>)},
      {"/player/attendance_event", ForHero(ClaimDay<kEvent, Table_AttendanceReward_Event>)},
  });
  Whenever().new_day.Add(AttendAll);
}

}  // namespace
}  // namespace server
