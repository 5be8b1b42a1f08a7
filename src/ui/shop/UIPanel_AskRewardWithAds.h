#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks whether the player wants to watch a film for a reward.
class UIPanel_AskRewardWithAds final : public UIPanel_Base {
 public:
  // Sets the question, and who hears the answer. Call it after Show.
  void Init(std::string text, std::function<void(bool confirmed)> onAnswer);
};
