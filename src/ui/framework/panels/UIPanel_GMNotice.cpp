/*
 * Sets a text and hides it after a delay; SetNotice cancels a pending hide, so HideAfter must be
 * called after it.
 */
#include "ui/framework/panels/UIPanel_GMNotice.h"

REGISTER_COMPONENT(UIPanel_GMNotice);

void UIPanel_GMNotice::SetNotice(std::string message) {
  _hiding.Stop();
  _text_notice->SetText(std::move(message));
}

void UIPanel_GMNotice::HideAfter(int32_t seconds) {
  if (seconds > 0)
    _hiding = engine().scheduler.CallLater(
        this, seconds, [this] { Hide(); }, 0, true);
}
