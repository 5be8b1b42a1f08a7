#pragma once
#include "game/commands/Callbacks.h"
#include "game/commands/adventures/StageCommands.h"

struct DBGame_tb_player_tomb_raider;

// The endless tower and its weekly twin, climbed floor by floor.
namespace WebClientController {

// Gets the hero's new record of the tower; none when the server did not take the report.
using ClimbCallback = Callback<std::shared_ptr<DBGame_tb_player_tomb_raider>>;
using TowerRankCallback = Callback<std::optional<Records<DBGame_tb_player_tomb_raider>>>;

// Level 1 begins a new climb.
void Infinite_EnterStage(int32_t request_level, EntryCallback callback = {}, bool is_show_loading = true);
void Infinite_ClearStage(int32_t monster_kill_count, ResultCallback callback = {}, bool is_show_loading = true);
void Infinite_Fail(int32_t monster_kill_count, int32_t last_room_index, ClimbCallback callback = {});
// A page of the ranking: `limit` rows after the first `offset`.
void GetTombRader(int32_t offset, int32_t limit, TowerRankCallback callback = {});

// Gets how often the hero may still go down this week: -1 for never, 0 if nobody answers.
void Infinite_GetClimbsLeft_Weekly(Callback<int32_t> callback);
void Infinite_EnterStage_Weekly(int32_t request_level, EntryCallback callback = {}, bool is_show_loading = true);
void Infinite_ClearStage_Weekly(int32_t monster_kill_count, ResultCallback callback = {}, bool is_show_loading = true);
void Infinite_Fail_Weekly(int32_t monster_kill_count, int32_t last_room_index, ClimbCallback callback = {});
void GetTombRader_Weekly(int32_t offset, int32_t limit, TowerRankCallback callback = {});

}  // namespace WebClientController
