#pragma once
#include "ui/framework/UIPanel_Base.h"

// Stops the game while it shows, whoever else pauses it.
class UIPanel_BaseTimePaused : public UIPanel_Base {
 public:
  void Show() override;
  void Hide() override;
};
