/*
 * Turns the player's choice into a callback. Giving up hides the panel at once; a restart hides it
 * only after an ad has reported a reward.
 */
#include "ui/stages/results/UIPanel_StageFailed.h"

#include "game/shop/ADManagerWrapper.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/StageWidgets.h"

REGISTER_COMPONENT(UIPanel_StageFailed);
OPERATIONS(UIPanel_StageFailed, OnClick_GiveUp, OnClick_Restart);

void UIPanel_StageFailed::OnClick_GiveUp() {
  PlayButtonSound();
  Hide();
  if (const auto give_up = eventHide_giveup) give_up();
}

void UIPanel_StageFailed::OnClick_Restart() {
  PlayButtonSound();
  if (!ADManagerWrapper::IsReady()) return Tell(312 /* Nothing to see right now */);
  ADManagerWrapper::Show(Bind(this, [this](const std::string& type, int32_t amount) {
    // An empty type or an amount below one counts as no reward, and the panel stays open.
    if (type.empty() || amount <= 0) return;
    Hide();
    if (const auto retry = eventHide_retry) retry();
  }));
}
