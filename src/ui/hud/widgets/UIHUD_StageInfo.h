#pragma once
#include "ui/framework/Widgets.h"

// The title of a stage, across the upper part of the screen.
class UIHUD_StageInfo final : public Component {
 public:
  // Lets it unfold after `delay` real seconds, stay a moment and fade.
  void ShowStageTitleText(std::string message, float duration, float delay);
  // Shows a text that stays.
  void ShowText(std::string message);
  void ShowNextStage();
  void OnClick_DisabledGoToTown();

  FIELDS(Component, _banner, _text_stage_info)

 private:
  Task<> CoShowTitle(std::string message, float delay);
  void Put(std::string message);

  Ref<CanvasGroup> _banner;
  Ref<Text> _text_stage_info;
  Job<> _tweenDelay;
};
