/*
 * Runs the popups for confirming a match, announcing it and giving up the wait. Answers and
 * cancellations go to callbacks that are taken out before being called, so each is heard at most
 * once.
 */
#include "ui/spare/Matching.h"

#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIPanel_MatchingConfrim);
OPERATIONS(UIPanel_MatchingConfrim, OnBtnConfirm, OnBtnCancel);
REGISTER_COMPONENT(UIPanel_MatchingNotice);
REGISTER_COMPONENT(UIPanel_MatchingCancel);
OPERATIONS(UIPanel_MatchingCancel, OnBtnCancel);

void UIPanel_MatchingConfrim::Show(std::string message, std::string notice) {
  Show();
  // An earlier answer or a run-out gauge has left the buttons disabled.
  EnableButtons(true);
  _msg->SetText(std::move(message));
  _remainTime = _maxTime;
  _gauge->fill = 1;
  UsePanel<UIPanel_MatchingNotice>(EUIPanelType::Panel_MatchingNotice,
                                   [notice](auto& banner) { banner.Show(notice, 3); });
}

void UIPanel_MatchingConfrim::OnFrame() {
  _remainTime -= engine().clock.frame_time;
  _gauge->fill = std::clamp(_remainTime / _maxTime, 0.0f, 1.0f);
  // Running out only disables the buttons; no answer is given. With 4 of 10 seconds left the gauge
  // stands at 0.4.
  if (_remainTime < 0) EnableButtons(false);
}

void UIPanel_MatchingConfrim::Answer(bool accepted) {
  EnableButtons(false);
  // After a yes the callback is gone, so the back button then only hides the popup.
  if (const auto answer = std::exchange(_onResult, nullptr)) answer(accepted);
}

void UIPanel_MatchingConfrim::OnBtnConfirm() {
  PlayButtonSound();
  Answer(true);
  _msg->SetText(TableManager::GetString(617 /* Waiting for the others... */));
}

void UIPanel_MatchingConfrim::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  Answer(false);
  Hide();
}

Task<bool> UIPanel_MatchingConfrim::HideByBackButton() {
  OnBtnCancel(false);
  co_return true;
}

void UIPanel_MatchingNotice::Show(std::string message, float seconds) {
  Show();
  _msg->SetText(std::move(message));
  PlayUISound(sound::Quest_Begin);
  // Without this, a banner shown again 2 seconds into its 3 would vanish after 1.
  CancelCall("Hide");
  CallLater("Hide", seconds, [this] { Hide(); });
}

void UIPanel_MatchingCancel::Show(std::string message, std::function<void()> onCancel) {
  Show();
  _msg->SetText(std::move(message));
  _onCancel = std::move(onCancel);
}

void UIPanel_MatchingCancel::OnBtnCancel() {
  if (const auto cancel = std::exchange(_onCancel, nullptr)) cancel();
  Hide();
}
