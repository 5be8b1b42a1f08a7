#pragma once
#include "ui/framework/UIPanel_Base.h"

// A curtain of any colour, in game time.
class UIPanel_FadeInOut final : public UIPanel_Base {
 public:
  using Done = std::function<void()>;
  // Covers the screen.
  void StartFadeOut(Color color, float time, bool isAutoHide = true, Done onComplete = {});
  // Shows it again.
  void StartFadeIn(Color color, float time, bool isAutoHide = true, Done onComplete = {});
  // Both, with a pause between them. It is always hidden at the end.
  void StartFadeOutIn(Color color, float time_out, float time_in, float time_delay, Done onComplete = {});

  FIELDS(UIPanel_Base, _img)

 private:
  engine::Tween Fade(Color color, float from, float to, float time);
  Ref<Image> _img;
};
