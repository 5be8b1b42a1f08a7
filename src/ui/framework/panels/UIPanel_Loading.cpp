/*
 * Drives a progress bar, a message, a tip and optional pictures. Show puts the bar at 0 and hides
 * the pictures, so a picture has to be chosen after it. Progress then comes by counted steps or as
 * a fraction, and both slide the bar in real time. The showing flag and the count of awaited
 * players are kept with the engine, not in the panel, so static callers can reach them without an
 * instance.
 */
#include "ui/framework/panels/UIPanel_Loading.h"

#include "app/scenes/SceneController.h"
#include "data/lookups/Tutorial.h"
#include "data/tables/TableManager.h"
#include "game/party/NetPlayerClient.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_Loading);
OPERATIONS(UIPanel_Loading, OnCancel_PVP);

namespace {
struct Shared {
  bool is_showing = false;
  int32_t waiting_player = 0;
};
Shared& TheShared() { return engine::Engine::Current().Get<Shared>(); }
}  // namespace

bool UIPanel_Loading::isShowing() { return TheShared().is_showing; }
int32_t& UIPanel_Loading::waiting_player() { return TheShared().waiting_player; }

void UIPanel_Loading::ShowPicture(const Ref<SceneObject>& picture, bool show) {
  if (picture) picture->SetActive(show);
}

void UIPanel_Loading::Show() {
  UIPanel_Base::Show();
  for (const auto& picture : {_loading_tomb, _pvp_info, _loading_bossRush, _loading_logo}) ShowPicture(picture, false);
  _text_message->SetText(TableManager::GetString(604 /* Packing your lantern... */));
  // When no tip is drawn, the label keeps the text it had.
  if (const std::string tip = DrawTip(engine().random); !tip.empty()) _text_tips->SetText(tip);
  _slider_progress->SetValue(0);
  TheShared().is_showing = true;
}

void UIPanel_Loading::Hide() {
  // Only the first Hide after a Show reaches the base; further calls find the flag cleared and do
  // nothing.
  if (std::exchange(TheShared().is_showing, false)) UIPanel_Base::Hide();
}

// A scene change may take it away while it shows.
void UIPanel_Loading::OnDestroyed() { TheShared().is_showing = false; }

void UIPanel_Loading::InitSteps(float total) {
  _total = total;
  _step = 0;
}

// After InitSteps(4) the third call slides to 3 / 4 = 0.75. The total is the divisor, so it must
// not be 0.
void UIPanel_Loading::IncreaseProgress() { SlideTo(++_step / _total); }

void UIPanel_Loading::SlideTo(float progress) {
  // A slide still under way would compete with the new one for the slider's value.
  KillTweens(*_slider_progress);
  TweenTo(*_slider_progress, &Slider::Value, &Slider::SetValue, progress, 1).RealTime();
}

void UIPanel_Loading::UpdateProgress(float progress, std::string message, bool autoHide) {
  SlideTo(progress);
  // The text is set even when `message` is empty, so a call without one blanks the line.
  UpdateText(std::move(message));
  // Hides at once, without waiting for the bar to finish its slide.
  if (progress >= 1 && autoHide) Hide();
}

void UIPanel_Loading::UpdateText(std::string message) { _text_message->SetText(std::move(message)); }

void UIPanel_Loading::OnFrame() {
  if (_waiting_player == waiting_player()) return;
  _waiting_player = waiting_player();
  if (_text_waiting_player) _text_waiting_player->SetText(std::to_string(_waiting_player));
}

void UIPanel_Loading::OnCancel_PVP() {
  // Captures nothing, so the answer can be handled even if the panel is gone by then.
  const auto leave = [](bool confirmed) {
    if (!confirmed) return;
    PlayButtonSound();
    NetPlayerClient::Instance().PlayerEvent_Leave();
    SceneController::LoadScene("WorldRegion");
  };
  UIManager::PopupMessageBox(TableManager::GetString(605 /* Give up this match? */), EMessageBoxType::ConfirmCancel,
                             leave);
}
