/*
 * Claims what the attendance calendars owe and reloads their records into the hero. A claim
 * reports only success and leaves the hero's record untouched, so new counts appear after a
 * reload. The reloads call back without a result, so their callers cannot tell a failure from the
 * callback.
 */
#include "game/commands/rewards/AttendanceCommands.h"

#include "game/commands/Command.h"
#include "records/Account.h"
#include "records/Player.h"

namespace WebClientController {

// The server knows which day is due, whatever it is told.
static Request AttendanceRequest(const char* path) { return {path, Params{{"day", "1"}}}; }

// Success is read from inside the reply's result, not from the reply itself.
static void ClaimAttendance(const char* path, Callback<bool> callback) {
  Send(AttendanceRequest(path), Answer(callback, false),
       [](const Reply& reply, auto& answer) { answer(reply.Result().IsSuccess()); });
}

// The member pointer picks the hero's calendar and also fixes the type that the result is read as.
template <class Calendar>
static void UpdateAttendance(const char* path, std::shared_ptr<Calendar> DBGame_tb_player::*calendar,
                             Callback<> callback) {
  const auto take = [calendar](const Reply& reply) {
    // A failed reload keeps the old record. A successful one puts a new object in its place, so
    // pointers taken earlier still show the old counts.
    if (const auto days = reply.ResultAs<Calendar>()) TheHero().*calendar = days;
  };
  Send(AttendanceRequest(path), take, callback);
}

void GetAttendanceReward(Callback<bool> callback) { ClaimAttendance("/player/attendance_reward", callback); }
void GetAttendanceEvent(Callback<bool> callback) { ClaimAttendance("/player/attendance_event", callback); }
void GetAttendanceLoopReward(Callback<bool> callback) { ClaimAttendance("/player/attendance_reward_loop", callback); }

void UpdateAttendanceReward(Callback<> callback) {
  UpdateAttendance("/player/update_attendance_reward", &DBGame_tb_player::attendance_reward, callback);
}

void UpdateAttendanceEvent(Callback<> callback) {
  UpdateAttendance("/player/update_attendance_event", &DBGame_tb_player::attendance_event, callback);
}

void UpdateAttendanceLoopReward(Callback<> callback) {
  UpdateAttendance("/player/update_attendance_reward_loop", &DBGame_tb_player::attendance_reward_loop, callback);
}

void InitailzingAttendanceRewardLoop(Callback<> callback) {
  Send({"/player/make_attendance_reward_loop"}, nullptr, callback);
}

void GetAttendanceRewardLoop(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    const auto days = reply.ResultAs<DBGame_tb_account_attendance_reward>();
    auto& held = TheHero().attendance_reward_loop;
    // Copies into the existing object instead of swapping the pointer. If the hero has no record
    // yet, the next line adopts the loaded one; if nothing was loaded, neither line changes
    // anything.
    if (days && held) *held = *days;
    if (!held) held = days;
  };
  Send({"/player/get_attendance_reward_loop"}, take, callback);
}

}  // namespace WebClientController
