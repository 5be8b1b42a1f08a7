#pragma once
#include "ui/framework/UIPanel_Base.h"

// The collection book.
class UIPanel_CollectItem final : public UIPanel_Base {
 public:
  std::function<void()> eventRefreshNoti;  // what waits in it has changed
};
