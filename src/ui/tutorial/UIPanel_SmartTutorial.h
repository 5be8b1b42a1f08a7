#pragma once
#include "tables/NpcQuest.h"
#include "tables/Stage.h"
#include "ui/framework/UIPanel_Base.h"

// Guided play: a finger that leads a new hero through its first missions, and later to whatever a quest asks for.
class UIPanel_SmartTutorial final : public UIPanel_Base {
 public:
  // Stops all guidance, and starts it anew after a second.
  void ForceRestartTutorial();
  // Begins the missions again from the first; for the operators.
  void ResetTutorial();
  // Leads over the world map to a stage, or to the PvP lobby.
  void GuideStage(const Table_Stage_Stage::Values* stage, bool is_pvp);
  // Follows a quest that has just begun.
  void QuestTrackingStart(const Table_NpcQuest::Values* quest);
  // Leads to what the quest needs next.
  void ClickQuestTrackingStart(const Table_NpcQuest::Values* quest);
};
