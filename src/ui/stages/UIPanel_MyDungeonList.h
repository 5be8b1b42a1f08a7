#pragma once
#include "game/commands/StageCommands.h"
#include "tables/Stage.h"
#include "ui/framework/UIPanel_Base.h"

// The map of the world, on which the player picks a stage or another village.
class UIPanel_MyDungeonList final : public UIPanel_Base {
 public:
  // Hears of the stage that the player has confirmed. Whoever opens the map sets it.
  std::function<void(int32_t dungeon_id, const Table_Stage_Stage::Values& stage, WebClientController::Boosts boosts)>
      _eventClickStage;
};
