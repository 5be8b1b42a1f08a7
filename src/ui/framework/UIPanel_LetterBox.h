#pragma once
#include "ui/framework/UIPanel_Base.h"

// Covers what a screen of another shape has beside, or above and below, the layout. It stays in front of
// everything, and follows changes of the window.
class UIPanel_LetterBox final : public UIPanel_Base {
 public:
  UIPanel_LetterBox() { pTweenFade(false); }
  void Show() override;
  // Only stops following.
  void Hide() override { _following.Stop(); }

  FIELDS(UIPanel_Base, _left, _right, _top, _bottom)

 private:
  Task<> CoFollowScreen();
  void Fit();

  Ref<RectTransform> _left, _right, _top, _bottom;
  Job<> _following;
};
