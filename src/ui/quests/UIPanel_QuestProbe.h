#pragma once
#include "ui/framework/UIPanel_Base.h"

// Tells what the hero has found where a quest sent it to search.
class UIPanel_QuestProbe final : public UIPanel_Base {
 public:
  void Init(int32_t questProbeKey);
};
