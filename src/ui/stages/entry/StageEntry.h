#pragma once
#include "engine/core/Task.h"
#include "game/commands/adventures/StageCommands.h"
#include "ui/stages/StageRules.h"

// The way into a stage, from whichever screen and scene.
namespace StageEntry {

// Asks the server to let the hero in, tells `answered`, and on success leaves for the stage. The player hears of every
// refusal; after an answer that makes no sense that word leads back to the sign-in.
void Request(int32_t dungeon_id, int32_t stage_no, WebClientController::Boosts boosts,
             WebClientController::EntryCallback answered);
// The same for a screen that only needs to know when the hero stays.
void Enter(const StageRules::Stage& stage, WebClientController::Boosts boosts = {}, std::function<void()> stayed = {});
// Leaves for the stage that the server has let the hero into. A village does that by its own state.
void GoToDungeon();
// Waits for all requests, and then for the bags as the server has them: a run begins with those.
engine::Task<> CoPackBags(engine::Unowned);

// Has the server clear a stage with so many tickets, and shows what that gave. `done` runs after every answer; false
// if nothing was sent, because the bags are too full.
bool MopUp(const StageRules::Stage& stage, int32_t tickets, std::function<void()> done);

}  // namespace StageEntry
