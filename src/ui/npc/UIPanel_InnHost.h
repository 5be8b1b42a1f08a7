#pragma once
#include "ui/npc/UIPanel_NpcMenu.h"

// The innkeeper's menu.
class UIPanel_InnHost final : public UIPanel_NpcMenu {
 public:
  std::function<void()> _eventInnSleep;  // the player has taken a bed
};
