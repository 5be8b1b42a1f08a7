#pragma once
#include "ui/framework/Widgets.h"

// The daily and weekly quests.
class UITodayQuest final : public Component {
 public:
  // Tells whether one of them is finished, and its reward not yet taken.
  static bool CanGetReward();
};
