/*
 * Shows a text on the stage banner, either as a title that unfolds and fades by itself or as one
 * that stays. Both ways go through Put, and both first stop the job in _tweenDelay, so that an
 * older title still waiting for its delay can't replace the newer text.
 */
#include "ui/hud/widgets/UIHUD_StageInfo.h"

#include "data/tables/TableManager.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIHUD_StageInfo);
OPERATIONS(UIHUD_StageInfo, OnClick_DisabledGoToTown);

void UIHUD_StageInfo::Put(std::string message) {
  SceneObject& banner = _banner->object();
  // A title that was cut short leaves its scale and alpha halfway, so its tweens end here and both
  // values are reset. An empty message hides the banner.
  KillTweensOn(banner);
  banner.SetActive(!message.empty());
  banner.SetLocalScale({1, 1, 1});
  _banner->alpha = 1;
  _text_stage_info->SetText(std::move(message));
}

void UIHUD_StageInfo::ShowStageTitleText(std::string message, float /*duration*/, float delay) {
  _tweenDelay.Stop();
  _tweenDelay = Start(CoShowTitle(std::move(message), delay));
}

Task<> UIHUD_StageInfo::CoShowTitle(std::string message, float delay) {
  co_await engine::RealSeconds(delay);
  Put(std::move(message));
  ScaleYTo(_banner->object(), 1, 0.5f).From(0).With(Ease::OutBack);
  co_await FadeTo(*_banner, 1, 1.5f).From(0);
  // With 1.5 seconds to appear, 2 to stay and 1.5 to fade, a title is gone 5 seconds after its
  // delay.
  co_await FadeTo(*_banner, 0, 1.5f).Delay(2);
  _banner->object().SetActive(false);
}

void UIHUD_StageInfo::ShowText(std::string message) {
  _tweenDelay.Stop();
  Put(std::move(message));
}

void UIHUD_StageInfo::ShowNextStage() { ShowText(TableManager::GetString(677 /* Onward! */)); }

void UIHUD_StageInfo::OnClick_DisabledGoToTown() {
  PlayButtonSound();
  Tell(engine::Format("<color=#FF0000>{0}</color>", TableManager::GetString(676 /* You can't leave just yet. */)));
}
