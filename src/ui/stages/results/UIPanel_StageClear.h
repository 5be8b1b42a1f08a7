#pragma once
#include "ui/framework/UIPanel_BaseTimePaused.h"

// Asks how to go on after a cleared stage, while the game stands still. After ten seconds it takes the next stage.
class UIPanel_StageClear final : public UIPanel_BaseTimePaused {
 public:
  std::function<void()> eventContinue, eventGoToVillage, eventNextStage;

  // Also forgets the three callbacks: call it before setting them.
  void ShowNextStageButton(bool visible);
  void Show() override;
  void Hide() override;

  void Click_Continue();
  void Click_GoToVillage() { Leave(eventGoToVillage); }
  void Click_NextStage() { Leave(eventNextStage); }

  FIELDS(UIPanel_BaseTimePaused, _btn_next_stage, _text_countdown)

 private:
  void Leave(std::function<void()> way);
  void ForgetWays() { eventContinue = eventGoToVillage = eventNextStage = nullptr; }
  Task<> CoCountdown();

  Ref<SceneObject> _btn_next_stage;
  Ref<Text> _text_countdown;
  Job<> _countdown;
};
