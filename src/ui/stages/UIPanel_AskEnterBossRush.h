#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks whether to spend a ticket on a boss rush, or on its next boss.
class UIPanel_AskEnterBossRush final : public UIPanel_Base {
 public:
  void Init(bool isReEnter, std::function<void(bool enter)> onAnswer);
};
