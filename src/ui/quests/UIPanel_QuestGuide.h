#pragma once
#include "enums/World.h"
#include "ui/framework/UIPanel_Base.h"

// Arrows that lead the hero to somebody in the village.
class UIPanel_QuestGuide final : public UIPanel_Base {
 public:
  // `None` hides the arrows.
  void SetTarget(EMapObjectType target);
  void ShowGoToNpc();
};
