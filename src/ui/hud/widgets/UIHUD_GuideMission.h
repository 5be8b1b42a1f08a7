#pragma once
#include "ui/framework/Widgets.h"

// The card of the next guide mission. A tap claims its reward, or leads to where it can be done.
class UIHUD_GuideMission final : public Component {
 public:
  // After the last mission the card is empty.
  void Refresh();
  void OnClick_GuideMission();
  void OnBtnMissionClear();

  void OnEnabled() override;
  FIELDS(Component, rewardButton, titleMission, missionPercent, _progress, rewardImg, noti)

 private:
  Task<> CoCheckGuideMission();
  void Claim();

  Ref<SceneObject> rewardButton, noti;
  Ref<Text> titleMission, missionPercent;
  Ref<Image> _progress, rewardImg;
  int32_t missionKey = 0;
  float processingValue = 0;
  bool _is_claiming = false;
};
