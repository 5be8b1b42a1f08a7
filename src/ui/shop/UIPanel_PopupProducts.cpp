/*
 * Opens and closes the showcase. Closing lifts the pause held under the Option owner and, if the
 * toggle is on, first stores the player's wish not to see it for a day.
 */
#include "ui/shop/UIPanel_PopupProducts.h"

#include "core/GameUtils.h"
#include "core/time/TimeScaler.h"
#include "engine/storage/Preferences.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_PopupProducts);
OPERATIONS(UIPanel_PopupProducts, OnClick_Close);

void UIPanel_PopupProducts::ShowForce() {
  if (_template_GoToEvent) _template_GoToEvent->Destroy();
  // The base's Show is called by name because this class's own Show hides the panel.
  UIPanel_Base::Show();
}

void UIPanel_PopupProducts::Hide() {
  UIPanel_Base::Hide();
  TimeScaler::Instance()->Resume(TimeScaler::EPauseOwnerType::Option);
}

Task<bool> UIPanel_PopupProducts::HideByBackButton() {
  OnClick_Close(false);
  co_return true;
}

void UIPanel_PopupProducts::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  // With the toggle off nothing is written, so a lock stored earlier stays as it is.
  if (_toggleLockForOneDay->IsOn()) {
    engine::Preferences& preferences = engine().Get<engine::Preferences>();
    preferences.SetInt("POPUP_PRODUCT_LOCK_FOR_ONE_DAY", 1);
    preferences.SetString("POPUP_PRODUCT_LOCK_FOR_ONE_DAY_DATE",
                          engine::DateTime::FromSeconds(GameUtils::GetCurrentTimestamp()).Format());
  }
  Hide();
}
