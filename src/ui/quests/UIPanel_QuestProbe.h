#pragma once
#include "ui/framework/UIPanel_Base.h"

// Tells what the hero has found where a quest sent it to search. The game stands still meanwhile.
class UIPanel_QuestProbe final : public UIPanel_Base {
 public:
  void Init(int32_t questProbeKey);
  void OnBtnClose(bool with_sound = true);

  FIELDS(UIPanel_Base, _desc)

 private:
  Ref<Text> _desc;
};
