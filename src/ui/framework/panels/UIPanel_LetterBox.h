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

  void OnStarted() override {
    if (_auto_show) Show();
  }
  FIELDS(UIPanel_Base, _left, _right, _top, _bottom, _auto_show)

 private:
  Task<> CoFollowScreen();
  void Fit();

  Ref<RectTransform> _left, _right, _top, _bottom;
  bool _auto_show = false;  // as soon as it is active
  Job<> _following;
};
