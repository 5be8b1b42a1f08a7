#pragma once
#include <any>

#include "ui/framework/Widgets.h"

// A button that says which one it is: for lists of answers.
class UIButton_Answer final : public Component {
 public:
  std::function<void(UIButton_Answer&)> eventClick;
  std::any _data;  // what it stands for, as its owner likes
  void OnClick_Item();
};
