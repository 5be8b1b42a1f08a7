#pragma once
#include "ui/framework/UIPanel_Base.h"

// The shop for soul stones, gold, tickets and packages.
class UIPanel_CashShop final : public UIPanel_Base {
 public:
  // Turns to the page of gold.
  void GoToGold();

  std::function<void()> hideAction;  // runs when it closes
};
