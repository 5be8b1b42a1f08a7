#pragma once
#include "game/commands/Command.h"
#include "game/commands/adventures/StageCommands.h"

struct DBGame_tb_player_stage;

// What the commands of stages, towers and the raid have in common.
namespace WebClientController {

// The run being played; a blank one outside of any.
const DBGame_tb_player_stage& CurrentStage();
// Its "dungeon_id" and "stage_no", as texts.
Params CurrentStageParams();
// Makes the run of a reply the current one. False when the entry was refused.
bool TakeEntry(const Reply& reply);
// Records the clear of the current stage and credits what it gave. None when the reply has no result.
std::shared_ptr<DBGame_DungeonClear_Result> CreditClear(const Reply& reply);

// ---- Analytics. A level is called like its stage, or `name`; a stage that does not exist is not logged. ----

void LogLevelStart(std::string_view content, int32_t dungeon_id, int32_t stage_no);
// Of the current stage.
void LogLevelEnd(std::string_view content, bool success, std::string_view name = {});
// The milestones of the road: when a clear is reported, and when the server has taken it.
void LogClearReported(int32_t dungeon_id, int32_t stage_no, bool killed_boss);
void LogClearAccepted(int32_t dungeon_id, int32_t stage_no);

}  // namespace WebClientController
