#pragma once
#include "ui/npc/UIPanel_NpcMenu.h"

// The menu of the vagabond, who knows the roads.
class UIPanel_Vagabond final : public UIPanel_NpcMenu {
 public:
  std::function<void()> eventShowMap;  // the player asks for the map of stages

  void OnClick_ShowMap();
};
