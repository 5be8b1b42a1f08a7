/*
 * Offers the ways on from a cleared stage and runs the callback of the one taken. Show starts a
 * countdown and Hide stops it, so a click also ends the wait. Callbacks run after Hide.
 */
#include "ui/stages/results/UIPanel_StageClear.h"

#include "data/tables/TableManager.h"
#include "ui/framework/UISound.h"
#include "ui/stages/StageWidgets.h"

REGISTER_COMPONENT(UIPanel_StageClear);
OPERATIONS(UIPanel_StageClear, Click_Continue, Click_GoToVillage, Click_NextStage);

void UIPanel_StageClear::ShowNextStageButton(bool visible) {
  _btn_next_stage->SetActive(visible);
  ForgetWays();
}

void UIPanel_StageClear::Show() {
  UIPanel_BaseTimePaused::Show();
  _countdown.Stop();
  _countdown = StartRoutine(CoCountdown());
  SetButtonInteraction(true);
  UseMenuStep(true);
}

void UIPanel_StageClear::Hide() {
  UIPanel_BaseTimePaused::Hide();
  SetButtonInteraction(false);
  _countdown.Stop();
  UseMenuStep(false);
}

Task<> UIPanel_StageClear::CoCountdown() {
  for (int32_t count = 10; count > 0; --count) {
    _text_countdown->SetText(TableManager::GetString(510 /* Onward in {0} */, count));
    co_await engine::RealSeconds(1);
  }
  // Hide stops _countdown, so the handle is emptied first; otherwise this routine would stop
  // itself before reaching the callback.
  _countdown = {};
  Hide();
  if (const auto next = std::exchange(eventNextStage, nullptr)) next();
}

void UIPanel_StageClear::Click_Continue() {
  PlayButtonSound();
  Hide();
  if (const auto stay = std::exchange(eventContinue, nullptr)) stay();
}

void UIPanel_StageClear::Leave(std::function<void()> way) {
  PlayButtonSound();
  Hide();
  // The callback came in as a copy, since this empties the members.
  ForgetWays();
  if (way) way();
}
