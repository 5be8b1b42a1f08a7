#pragma once
#include "engine/core/Task.h"
#include "game/commands/StageCommands.h"
#include "ui/stages/StageRules.h"

// The ways from a screen into a stage. Those of the village itself are RegionManager's.
namespace StageEntry {

// Asks the server to let the hero in, and then leaves for the stage. `stayed` runs when the hero may not go, and the
// player has been told why. An answer that makes no sense signs the player out.
void Enter(const StageRules::Stage& stage, WebClientController::Boosts boosts = {}, std::function<void()> stayed = {});
// Leaves for the stage that the server has let the hero into.
void GoToDungeon();

// Has the server clear a stage with so many tickets, and shows what that gave. `done` runs after every answer; false
// if nothing was sent, because the bags are too full.
bool MopUp(const StageRules::Stage& stage, int32_t tickets, std::function<void()> done);

}  // namespace StageEntry
