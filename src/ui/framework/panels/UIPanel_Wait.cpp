/*
 * Covers the screen at once but lets the loading box grow only after a short delay, and can hide
 * itself by a timer. Show and Hide both cancel that timer.
 */
#include "ui/framework/panels/UIPanel_Wait.h"

#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIPanel_Wait);
REGISTER_COMPONENT(UIPanel_WaitGlobal);

static constexpr float kPatience = 0.3f;  // what is over sooner does not flash on the screen

void UIPanel_Wait::Show() {
  StopTimer();
  UIPanel_Base::Show();
  if (UIManager* manager = UIManager::Instance()) manager->SetAsLastSibling(object());
  if (!_loading_box) return;
  _loading_box->SetActive(_visibleLoadingBar);
  KillTweens(*_loading_box);
  _loading_box->SetLocalScale({0, 0, 1});
  ScaleTo(*_loading_box, 1, 0.2f).With(Ease::OutBack).Delay(kPatience).RealTime();
}

void UIPanel_Wait::Hide() {
  StopTimer();
  UIPanel_Base::Hide();
}

void UIPanel_Wait::HideAfter(double seconds) {
  const double at = engine().clock.real_time + seconds;
  // With a hide due in 5 seconds, a call for 8 changes nothing and one for 2 replaces it.
  if (at >= _hides_at) return;
  StopTimer();
  // Set after StopTimer, which resets it to kNever.
  _hides_at = at;
  _wait_tween = engine().scheduler.CallLater(
      this, seconds, [this] { Hide(); }, 0, true);
}

void UIPanel_Wait::StopTimer() {
  _wait_tween.Stop();
  _hides_at = kNever;
}
