#pragma once
#include "ui/framework/UIPanel_Base.h"

// The list of channels.
class UIPanel_ChangeLocation final : public UIPanel_Base {
 public:
  std::function<void(const std::string& channel)> eventchangeLocation;  // the player has chosen one
};
