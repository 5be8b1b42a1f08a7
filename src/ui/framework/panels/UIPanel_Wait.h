#pragma once
#include "ui/framework/UIPanel_Base.h"

// Covers the screen while the game waits for a request. UIManager::ShowWait shows it.
class UIPanel_Wait : public UIPanel_Base {
 public:
  UIPanel_Wait() { pTweenFade(false); }

  // Whether the next Show has the loading bar.
  void VisibleLoadingBar(bool visible) { _visibleLoadingBar = visible; }
  void Show() override;
  void Hide() override;
  // In real time. The earliest of several counts.
  void HideAfter(double seconds);
  // Forgets them all, as Show does.
  void StopTimer();

  FIELDS(UIPanel_Base, _loading_box)

 private:
  static constexpr double kNever = std::numeric_limits<double>::infinity();

  Ref<SceneObject> _loading_box;
  bool _visibleLoadingBar = true;
  Job<> _wait_tween;
  double _hides_at = kNever;
};

// The same for longer flows, which UIManager::ShowWaitGlobal brackets.
class UIPanel_WaitGlobal final : public UIPanel_Wait {};
