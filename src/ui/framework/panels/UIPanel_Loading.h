#pragma once
#include "ui/framework/UIPanel_Base.h"

// The screen between two scenes: how far the next one is, a tip, and a picture of where one is going.
class UIPanel_Loading final : public UIPanel_Base {
 public:
  UIPanel_Loading() { pTweenFade(false); }
  // While it is up most sounds are silent.
  static bool isShowing();
  // How many players an arena still waits for; the room client sets it.
  static int32_t& waiting_player();

  void Show() override;
  void Hide() override;

  // ---- Progress, by counted steps or as a part of 1. The bar follows within a second. ----
  void InitSteps(float total);
  void IncreaseProgress();
  void UpdateProgress(float progress, std::string message = {}, bool autoHide = true);
  void UpdateText(std::string message);

  // ---- Pictures; none shows at first ----
  void ShowTomb(bool show) { ShowPicture(_loading_tomb, show); }
  void ShowBossRush(bool show) { ShowPicture(_loading_bossRush, show); }
  void ShowPvpInfo(bool show) { ShowPicture(_pvp_info, show); }
  void ShowLogo(bool show) { ShowPicture(_loading_logo, show); }

  void OnCancel_PVP();

  void OnFrame() override;
  void OnDestroyed() override;
  FIELDS(UIPanel_Base, _slider_progress, _text_message, _text_tips, _text_waiting_player, _loading_logo, _loading_tomb,
         _loading_bossRush, _pvp_info)

 private:
  static void ShowPicture(const Ref<SceneObject>& picture, bool show);
  void SlideTo(float progress);

  Ref<Slider> _slider_progress;
  Ref<Text> _text_message, _text_tips, _text_waiting_player;
  Ref<SceneObject> _loading_logo, _loading_tomb, _loading_bossRush, _pvp_info;
  float _step = 0, _total = 1;
  int32_t _waiting_player = 0;
};
