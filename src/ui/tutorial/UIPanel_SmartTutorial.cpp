#include "ui/tutorial/UIPanel_SmartTutorial.h"

#include "core/ToCome.h"

REGISTER_COMPONENT(UIPanel_SmartTutorial);

void UIPanel_SmartTutorial::ForceRestartTutorial() { ToCome("the guided play's restart"); }
void UIPanel_SmartTutorial::GuideStage(const Table_Stage_Stage::Values*, bool) {
  ToCome("the finger's way to a stage");
}
void UIPanel_SmartTutorial::ClickQuestTrackingStart(const Table_NpcQuest::Values*) {
  ToCome("the tracking of a quest");
}
void UIPanel_SmartTutorial::QuestTrackingStart(const Table_NpcQuest::Values*) { ToCome("following a new quest"); }
void UIPanel_SmartTutorial::ResetTutorial() { ToCome("the reset of the guided play"); }
