/*
 * Asks a fallen hero about getting up again, in two prompts that report to a callback set by their
 * owner. The first locks its buttons for two seconds, then runs a gauge down frame by frame, and
 * time running out counts as a no. While it counts, the clock has another fixed step, which Hide
 * puts back. The second has no clock and waits for a button.
 */
#include "ui/hero/prompts/RevivePrompts.h"

#include "data/GlobalData.h"
#include "game/hero/Revival.h"
#include "game/items/ItemTool.h"
#include "game/shop/ADManagerWrapper.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_PlayerRevive);
OPERATIONS(UIPanel_PlayerRevive, OnBtnConfirm, OnBtnCancel, OnClick_ViewRewardAD);
REGISTER_COMPONENT(UIPanel_PlayerReviveWithReward);
OPERATIONS(UIPanel_PlayerReviveWithReward, OnBtnConfirm, OnBtnCancel);

// ---- Against the clock ----

void UIPanel_PlayerRevive::Show() {
  constexpr double kLockedSeconds = 2;
  constexpr int32_t kFeather = 1321;
  UIPanel_Base::Show();
  const int32_t feather = Revival::FeatherInBags();
  // Without a feather in the bags the number is 0: the icon falls back to item 1321 and the button
  // for using one disappears.
  ItemTool::SetItemIcon(nullptr, _icon.get(), feather ? feather : kFeather);
  _btn_use->SetActive(feather != 0);
  _text_offer->SetText(TableManager::GetString(feather ? 242049 /* A feather will … */ : 242082 /* A film will … */));
  _btn_view_rewardad_revive->SetActive(Revival::IsFilmReady());
  SetButtonInteractable(false);
  _gauge->fill = 1;
  // A timer left from an earlier Show would unlock the buttons too soon.
  _unlock.Stop();
  _unlock = engine().scheduler.CallLater(
      this, kLockedSeconds, [this] { BeginCountDown(); }, 0, true);
}

void UIPanel_PlayerRevive::BeginCountDown() {
  SetButtonInteractable(true);
  _remainTime = _maxTime;
  _isUpdate = true;
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
}

void UIPanel_PlayerRevive::OnFrame() {
  if (!_isUpdate) return;
  _remainTime -= engine().clock.frame_time;
  // With 10 seconds in all and 4 gone, the gauge stands at 0.6. The clamp holds it at 0 in the
  // frame that passes the end.
  _gauge->fill = std::clamp(_remainTime / _maxTime, 0.0f, 1.0f);
  if (_remainTime < 0) Answer(ReviveType::NO);
}

void UIPanel_PlayerRevive::Hide() {
  _unlock.Stop();
  _isUpdate = false;
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
  UIPanel_Base::Hide();
}

void UIPanel_PlayerRevive::Answer(ReviveType answer) {
  // Emptied before the call, so that a second answer finds nothing left to call.
  if (const auto onResult = std::exchange(_onResult, nullptr)) onResult(answer);
  Hide();
}

Task<bool> UIPanel_PlayerRevive::HideByBackButton() {
  OnBtnCancel(false);
  co_return true;
}

void UIPanel_PlayerRevive::OnBtnConfirm() {
  PlayButtonSound();
  Answer(ReviveType::USE_ITEM);
}

void UIPanel_PlayerRevive::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  Answer(ReviveType::NO);
}

void UIPanel_PlayerRevive::OnClick_ViewRewardAD() {
  PlayButtonSound();
  _isUpdate = false;
  _btn_view_rewardad_revive->SetActive(false);
  ADManagerWrapper::Show(Bind(this, [this](const std::string& type, int32_t amount) {
    // No type or no amount means no reward: the prompt stays open with its clock stopped, and the
    // other buttons still answer.
    if (type.empty() || amount <= 0) return;
    if (const auto onResult = _onResult) onResult(ReviveType::REWARDAD);
    Hide();
  }));
}

// ---- Yes or no ----

void UIPanel_PlayerReviveWithReward::Show() {
  UIPanel_Base::Show();
  _btnYes->interactable = true;
}

void UIPanel_PlayerReviveWithReward::OnBtnConfirm() {
  PlayButtonSound();
  if (!_onResult) return;
  // The prompt stays up after a yes, so the button is locked until the next Show.
  _btnYes->interactable = false;
  std::exchange(_onResult, nullptr)(true);
}

void UIPanel_PlayerReviveWithReward::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  if (const auto onResult = std::exchange(_onResult, nullptr)) onResult(false);
  Hide();
}
