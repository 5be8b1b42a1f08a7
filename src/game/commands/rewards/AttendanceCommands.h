#pragma once
#include "game/commands/Callbacks.h"

// The three calendars that reward coming back. `Get…` claims what is due, `Update…` reloads the record.
namespace WebClientController {

void GetAttendanceReward(Callback<bool> callback = {});
void UpdateAttendanceReward(Callback<> callback = {});

void GetAttendanceEvent(Callback<bool> callback = {});
void UpdateAttendanceEvent(Callback<> callback = {});

// The calendar that begins again when it is full.
void InitailzingAttendanceRewardLoop(Callback<> callback = {});
void GetAttendanceLoopReward(Callback<bool> callback = {});
void UpdateAttendanceLoopReward(Callback<> callback = {});
// Reloads it into the record that the hero already has, so that whoever holds that sees the new counts.
void GetAttendanceRewardLoop(Callback<> callback = {});

}  // namespace WebClientController
