#pragma once
#include "ui/framework/UIPanel_Base.h"

// An overlay that teaches one thing. It comes and goes without a fade.
class UIPanel_TutorialBase : public UIPanel_Base {
 public:
  UIPanel_TutorialBase() { pTweenFade(false); }
};
