/*
 * Shows a hero's tickets and counts the days on which it attends. The count lives in the hero's
 * attendance_reward_loop: one command starts it, another raises it, and both the raising and the
 * plain query answer with the record as it then stands.
 */
#include "core/AtStart.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "server/Command.h"

namespace server {
namespace {

Answer GetTickets(const Call& call) { return Result(call.hero->tickets->ToMap()); }

Answer BeginAttendanceLoop(const Call& call) {
  // Replaces a record that is already there, so the count starts afresh.
  call.hero->attendance_reward_loop = std::make_shared<DBGame_tb_account_attendance_reward>();
  return Result(1);
}

Answer GetAttendanceLoop(const Call& call) {
  const auto& record = call.hero->attendance_reward_loop;
  return record ? Result(record->ToMap()) : engine::ValueMap();
}

// Each day on which the hero is played counts once.
Answer AttendLoop(const Call& call) {
  const auto& record = call.hero->attendance_reward_loop;
  // The record is tested first, so that a hero without one does not use up its first time of the
  // day.
  if (record && call.world.IsFirstToday(call.hero->id, "attendance loop")) ++record->logincount;
  return GetAttendanceLoop(call);
}

AT_START {
  AddCommands({
      {"/player/get_tickets", ForHero(GetTickets)},
      {"/player/make_attendance_reward_loop", ForHero(BeginAttendanceLoop)},
      {"/player/update_attendance_reward_loop", ForHero(AttendLoop)},
      {"/player/get_attendance_reward_loop", ForHero(GetAttendanceLoop)},
  });
}

}  // namespace
}  // namespace server
