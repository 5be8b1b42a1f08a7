#pragma once
#include "ui/framework/Widgets.h"

class DungeonClearManager;

// Says what the stage asks for and counts along. When that is done it tells everybody, once, and becomes the button
// that ends the stage.
class UIHUD_ClearInfo final : public Component {
 public:
  // Begins anew, for the stage being played.
  void Refresh();
  void OnBtnClear();

  void OnEnabled() override { RestartUpdates(); }
  FIELDS(Component, _clear_condition_container, _clear_effect_container, _clearCondition, _cur, _target, _perfectIcon,
         _stage_clear_ratio_progress, _stage_clear_ratio_text)

 private:
  // The stage's score; none where there is no goal to show.
  static const DungeonClearManager* Tracker();
  // Fills the bar of how often a field has been cleared, which the layout keeps hidden for now.
  void UpdateClearRoundInfo();
  void RestartUpdates();
  Task<> CoUpdateClearInfo();
  void ShowCounter(const DungeonClearManager& score);
  void ShowRate(int32_t kills, size_t monsters, float wanted);
  Task<> CoAnnounce();
  Task<> CoShowClearEffect();

  Ref<SceneObject> _clear_condition_container, _clear_effect_container, _perfectIcon;
  Ref<Text> _clearCondition, _cur, _target, _stage_clear_ratio_text;
  Ref<Image> _stage_clear_ratio_progress;
  bool _isClear = false, _isPerfect = false;
};
