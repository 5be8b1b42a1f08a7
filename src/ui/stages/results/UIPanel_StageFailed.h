#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks a fallen hero whether to watch a film and try again, or to give up.
class UIPanel_StageFailed final : public UIPanel_Base {
 public:
  // One of them runs when the player has chosen.
  std::function<void()> eventHide_giveup, eventHide_retry;

  void OnClick_GiveUp();
  void OnClick_Restart();
};
