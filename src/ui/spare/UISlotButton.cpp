/*
 * Switches the marks and the icon of a slot, skipping parts that are not set, and hands taps to
 * eventClick.
 */
#include "ui/spare/UISlotButton.h"

#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UISlotButton);
OPERATIONS(UISlotButton, OnClick_Item);

void UISlotButton::ShowPart(const Ref<SceneObject>& part, bool show) {
  if (part) part->SetActive(show);
}

void UISlotButton::OnStarted() {
  ShowSelected(false);
  ShowAvailable(false);
  SetItemImage();
}

void UISlotButton::OnClick_Item() {
  PlayButtonSound();
  // The copy outlives a listener that replaces eventClick.
  if (const auto listener = eventClick) listener(*this);
}
