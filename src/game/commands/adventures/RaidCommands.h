#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_dungeon_reward;
struct DBGame_tb_raid_rankreward;

// The world raid and its exchange. These commands show no refusals: their callers do.
namespace WebClientController {

// Loads the hero's `raid` and `raid_myinfo`.
void Raid_GetInfo(int32_t dungeon_id, int32_t stage_no, Callback<bool> callback = {});
// Loads the hero's `raid_rank` and `raid_rank_myinfo`.
void Raid_GetRank(Callback<bool> callback = {});
// Reports the end of a run. The callback gets its reward; none when the server did not take the report.
void Raid_Clear(int32_t total_damage, Callback<std::shared_ptr<DBGame_tb_dungeon_reward>> callback = {});
// Collects the reward for last week's rank; none when there is none.
void RaidStore_GetPrevWeekReward(Callback<std::shared_ptr<DBGame_tb_raid_rankreward>> callback = {});

// Each brings the hero's `raid_store` up to date.
void RaidStore_GetItems(Callback<bool> callback = {});
void RaidStore_Buy(int32_t id, Callback<bool> callback = {});
void RaidStore_Refresh(Callback<bool> callback = {});

}  // namespace WebClientController
