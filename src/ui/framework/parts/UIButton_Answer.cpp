/*
 * Passes a press on to the owner's callback, after the sound.
 */
#include "ui/framework/parts/UIButton_Answer.h"

#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIButton_Answer);
OPERATIONS(UIButton_Answer, OnClick_Item);

void UIButton_Answer::OnClick_Item() {
  PlayButtonSound();
  // A copy is called, so the listener may replace or clear eventClick while it runs.
  if (const auto listener = eventClick) listener(*this);
}
