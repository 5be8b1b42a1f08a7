#pragma once
#include "ui/framework/UIPanel_Base.h"

// What the game's masters have to say to everybody, across the top of the screen.
class UIPanel_GMNotice final : public UIPanel_Base {
 public:
  void SetNotice(std::string message);
  // In real time, if `seconds` is above 0. A notice that comes before is not cut short.
  void HideAfter(int32_t seconds);

  FIELDS(UIPanel_Base, _text_notice)

 private:
  Ref<Text> _text_notice;
  Job<> _hiding;
};
