#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks a fallen hero whether to try again or to give up.
class UIPanel_StageFailed final : public UIPanel_Base {
 public:
  void Show() override;

  // One of them runs when the player has chosen.
  std::function<void()> eventHide_giveup, eventHide_retry;
};
