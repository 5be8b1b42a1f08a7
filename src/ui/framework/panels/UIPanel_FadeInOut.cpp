/*
 * The three public calls share one helper that shows the panel, kills the image's running tween
 * and starts a new one from a fixed alpha; they differ in what follows its end.
 */
#include "ui/framework/panels/UIPanel_FadeInOut.h"

REGISTER_COMPONENT(UIPanel_FadeInOut);

engine::Tween UIPanel_FadeInOut::Fade(Color color, float from, float to, float time) {
  Show();
  KillTweens(*_img);
  // The alpha in the caller's `color` has no effect, since `from` replaces it.
  color.a = from;
  _img->color = color;
  return FadeTo(*_img, to, time);
}

void UIPanel_FadeInOut::StartFadeOut(Color color, float time, bool isAutoHide, Done onComplete) {
  Fade(color, 0, 1, time).OnEnd([this, isAutoHide, onComplete] {
    // Hiding comes before the callback, so a callback that shows the panel again is not undone.
    if (isAutoHide) Hide();
    if (onComplete) onComplete();
  });
}

void UIPanel_FadeInOut::StartFadeIn(Color color, float time, bool isAutoHide, Done onComplete) {
  Fade(color, 1, 0, time).OnEnd([this, isAutoHide, onComplete] {
    if (isAutoHide) Hide();
    if (onComplete) onComplete();
  });
}

void UIPanel_FadeInOut::StartFadeOutIn(Color color, float time_out, float time_in, float time_delay, Done onComplete) {
  // Passes false for isAutoHide: the panel has to stay up, opaque, through `time_delay`.
  StartFadeOut(color, time_out, false, [this, color, time_in, time_delay, onComplete] {
    Fade(color, 1, 0, time_in).Delay(time_delay).OnEnd([this, onComplete] {
      Hide();
      if (onComplete) onComplete();
    });
  });
}
