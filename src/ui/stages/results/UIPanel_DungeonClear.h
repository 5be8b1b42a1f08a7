#pragma once
#include "ui/framework/UIPanel_Base.h"

struct DBGame_DungeonClear_Result;

// Tells how a stage has ended and what it gave. Its button broadcasts OnConfirmResult.
class UIPanel_DungeonClear final : public UIPanel_Base {
 public:
  void Show() override;

  std::shared_ptr<DBGame_DungeonClear_Result> _result;  // set it before Show
};
