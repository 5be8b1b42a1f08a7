#pragma once
#include "ui/framework/Widgets.h"

// One achievement: how far its counter has come, and the button that claims its next step.
class UIStatItem final : public Component {
 public:
  std::function<void()> _eventClick_reward;

  // A row whose button is on stands at the top of the list, and lights the HUD's badge.
  void ShowRewardButton(bool on);
  // Without a goal only the counter shows.
  void UpdateText(const std::string& current, const std::string& goal);
  // Marks it as having no step left.
  void ShowComplete(bool is_complete);
  void OnClick_Reward();

  void OnCreated() override;
  FIELDS(Component, _text_stat_value, _go_btn_reward, _go_effect_levelup, _go_complete)

 private:
  void EnableButton(bool on);
  Task<> StopEffect();

  Ref<Text> _text_stat_value;
  Ref<Button> _go_btn_reward;
  Ref<SceneObject> _go_effect_levelup, _go_complete;
};

// The achievements: fourteen things that the server counts through a hero's life, each with rewarded steps.
class UIPlayerStat final : public Component {
 public:
  // Fetches the counters anew and redraws the rows.
  void UpdateStat();

  void OnCreated() override { InitStat(); }
  FIELDS(Component, _go_loading, _stat_items)

 private:
  void InitStat();
  void SwitchButtonsOff();
  // `type` is the row's place, and the number by which the server knows its counter.
  void UpdateRow(int32_t type);
  void OnClick_Reward(int32_t type);

  Ref<SceneObject> _go_loading;
  std::vector<Ref<UIStatItem>> _stat_items;
};
